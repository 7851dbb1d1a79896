/*
 * Draws the board's filters three ways: a side panel, a dialog for small screens and a row of
 * removable chips. None of them keeps its own copy of what is chosen: they read `state` and
 * `results` from the store and send changes back through `toggleValue`, `changeBoard` and
 * `clearFilters`. A tick in one therefore shows in the others at once.
 */
import { ChevronDown, SlidersHorizontal, X } from 'lucide-preact';
import { useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { companyLabel, empTypeLabel, fmtNumber, workTypeLabel } from '../site/job-formats.ts';
import type { Facet } from './board-address.ts';
import type { FacetChoice } from './board-rules.ts';
import { changeBoard, clearFilters, filterCount, results, state, toggleValue } from './board-store.ts';
import './filters.css';

/**
 * Longer groups start with this many choices, plus any chosen ones further down.
 */
const CHOICES_IN_SIGHT = 8;
/**
 * Sets the order of the chips only; the panel and the dialog follow the order of
 * `results.value.facets`.
 */
const CHIP_ORDER: Facet[] = ['department', 'company', 'location', 'work', 'type'];

/**
 * Titles are functions, so the language is read when the filter is drawn and not once when the
 * module loads. The Record type makes a new facet without a title fail to compile.
 */
const FACET_WORDS: Record<Facet, { title: () => string; valueLabel?: (value: string) => string }> = {
  department: { title: WORDS.department },
  location: { title: () => lang('Location', 'Mahali') },
  company: { title: () => lang('Company', 'Kampuni'), valueLabel: companyLabel },
  work: { title: () => lang('Work type', 'Mfumo wa kazi'), valueLabel: workTypeLabel },
  type: { title: () => lang('Employment type', 'Aina ya ajira'), valueLabel: empTypeLabel },
};

/**
 * Departments and locations have no `valueLabel`, so their values are shown as they are.
 */
const shownValue = (facet: Facet, value: string) => FACET_WORDS[facet].valueLabel?.(value) ?? value;
const filtersLabel = () => lang('Filters', 'Vichujio');
const clearAllLabel = () => lang('Clear all', 'Ondoa vyote');

function FacetGroup({ facet, choices }: { facet: Facet; choices: FacetChoice[] }) {
  // Belongs to one group on the page, so opening the full list in the panel does not open it in
  // the dialog.
  const [showsAll, setShowsAll] = useState(false);
  const chosen = state.value[facet];
  // A chosen value stays in sight wherever it stands, or it could not be unticked here. With 12
  // choices and the one at index 10 chosen, 9 are shown, and the button offers all 12 because 9 is
  // less than 12.
  const shown = choices.filter(({ value }, index) => showsAll || index < CHOICES_IN_SIGHT || chosen.includes(value));
  return (
    <details class="facet" open>
      <summary>
        {FACET_WORDS[facet].title()}
        <ChevronDown size={16} aria-hidden="true" />
      </summary>
      {shown.map(({ value, count }) => (
        <label key={value}>
          <input type="checkbox" checked={chosen.includes(value)} onChange={() => toggleValue(facet, value)} />
          <span class="truncate">{shownValue(facet, value)}</span>
          <small class="muted figure">{fmtNumber(count)}</small>
        </label>
      ))}
      {shown.length < choices.length && (
        <Button variant="link" size="small" onClick={() => setShowsAll(true)}>
          {lang(`Show all ${choices.length}`, `Onyesha zote ${choices.length}`)}
        </Button>
      )}
    </details>
  );
}

/**
 * Used by both the panel and the dialog, which can be on the page together, so each passes its own
 * id.
 */
function Facets({ id }: { id: string }) {
  return (
    <div id={id} class="facets">
      {results.value.facets.map((group) => (
        <FacetGroup key={group.facet} {...group} />
      ))}
    </div>
  );
}

export function FacetPanel() {
  return (
    <aside class="facet-panel careers-panel" aria-label={filtersLabel()}>
      <div class="facet-heading">
        <h2>{filtersLabel()}</h2>
        {filterCount.value > 0 && (
          <Button id="clearAllBtn" variant="link" size="small" onClick={clearFilters}>
            {clearAllLabel()}
          </Button>
        )}
      </div>
      <Facets id="facets" />
    </aside>
  );
}

/** The facets on a small screen. The browser's own dialog gives it focus, Escape and a backdrop. */
export function FilterSheet() {
  const sheet = useRef<HTMLDialogElement>(null);
  // The facets in the dialog exist only while it is open. Closing removes them, so a group that
  // was expanded is short again next time.
  const [isOpen, setOpen] = useState(false);
  // Only asks the dialog to close. Its close event then resets `isOpen`, and Escape ends in the
  // same event, so every way out leaves the two in agreement.
  const close = () => sheet.current?.close();
  // Choices apply as they are ticked, so this number is already current and the button that shows
  // it only has to close the dialog.
  const count = fmtNumber(results.value.matching.length);

  function open() {
    setOpen(true);
    // The dialog element is always drawn, even when closed, so the ref is filled by the time of a
    // click.
    sheet.current?.showModal();
  }

  // A click on the backdrop has the dialog itself as its target, while a click on something inside
  // has that element, which is how the click handler tells them apart.
  return (
    <>
      <Button id="filterFab" class="filter-button" variant="primary" icon={SlidersHorizontal} onClick={open}>
        {filtersLabel()}
        {filterCount.value > 0 && ` · ${filterCount.value}`}
      </Button>
      <dialog
        ref={sheet}
        id="sheet"
        class="filter-sheet"
        aria-label={filtersLabel()}
        onClose={() => setOpen(false)}
        onClick={(event) => event.target === event.currentTarget && close()}
      >
        <div class="facet-heading">
          <h2>{filtersLabel()}</h2>
          <IconButton id="sheetClose" icon={X} label={WORDS.close()} onClick={close} />
        </div>
        {isOpen && <Facets id="sheetFacets" />}
        <div class="facet-heading">
          <Button id="sheetApply" variant="primary" fullWidth onClick={close}>
            {lang(`Show results (${count})`, `Onyesha matokeo (${count})`)}
          </Button>
        </div>
      </dialog>
    </>
  );
}

export function FilterChips() {
  const filters = state.value;
  // The search text comes first, then the facets. Each text starts with the facet's title, which
  // keeps the keys apart when a department and a location share a value.
  const chips = [
    ...(filters.q ? [{ text: `“${filters.q}”`, remove: () => changeBoard({ q: '' }) }] : []),
    ...CHIP_ORDER.flatMap((facet) =>
      filters[facet].map((value) => ({
        text: `${FACET_WORDS[facet].title()}: ${shownValue(facet, value)}`,
        // The value is known to be chosen here, so toggling takes it out.
        remove: () => toggleValue(facet, value),
      })),
    ),
  ];
  // "Clear all" needs at least two chips, since a single one has its own remove button.
  return (
    <div id="chips" class="filter-chips">
      {chips.map(({ text, remove }) => (
        <span key={text} class="board-chip is-chosen">
          <span class="truncate">{text}</span>
          <button type="button" aria-label={WORDS.remove()} aria-description={text} onClick={remove}>
            <X size={14} aria-hidden="true" />
          </button>
        </span>
      ))}
      {chips.length > 1 && (
        <button type="button" class="board-chip" onClick={clearFilters}>
          {clearAllLabel()}
        </button>
      )}
    </div>
  );
}
