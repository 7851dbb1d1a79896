/*
 * Shows the search box over the page and hands the chosen row back to `openSearchModal`, which
 * runs it after the dialog has closed. The typed text, trimmed and lower-cased, ranks the local
 * targets at once and asks the record lists through `useRecordHits`. `resultGroups` joins both,
 * and the groups are flattened into `rows`, the one order that the arrow keys, the highlight and
 * the element ids share. Records arrive list by list, so the highlight and a waiting Enter have to
 * outlast rows that are added meanwhile.
 */
import { useSignal } from '@preact/signals';
import { CornerDownLeft, Search, Store, X } from 'lucide-preact';
import { useEffect, useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { pause } from '#core/time/pause.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { closeDrawer } from '../frame/sidebar-state.ts';
import { IconTile } from '../icon-tile.tsx';
import { runSafely } from '../links/page-actions.ts';
import { applyBranchChange, knownBranches } from '../switchers/scope-change.ts';
import { createRecordSearch, type RecordHits } from './record-search.ts';
import { isNameOf } from './search-list.ts';
import { rankCandidates } from './search-ranking.ts';
import { type SearchRow, searchTargets } from './search-targets.ts';
import './search-dialog.css';

const RECORDS_FROM_LENGTH = 2;
const TYPING_PAUSE_MS = 150;

/** Before anything is typed, the first few of each kind are offered. */
function resultGroups(query: string, records: SearchRow[]) {
  const targets = query ? rankCandidates(searchTargets(), query) : searchTargets();
  // `targets` is already in rank order, so the first of a kind are its best. With no query they
  // come in the order of `searchTargets`.
  const best = (kind: string, most: number) =>
    targets.filter((target) => target.kind === kind).slice(0, query ? most : 4);
  const recordGroup = { heading: lang('Records', 'Rekodi'), rows: records.slice(0, 10) };
  // Whoever typed a record's whole number wants that record, and presses Enter.
  const isNumbered = /\d/.test(query) && records.some(({ label }) => isNameOf(label, query));
  // For 'inv-7' with a record labelled 'INV-7' the records lead, and that row becomes `rows[0]`,
  // where `SearchDialog` looks for a full match. Empty groups are dropped, so no groups means no
  // rows.
  return [
    ...(isNumbered ? [recordGroup] : []),
    { heading: lang('Pages', 'Kurasa'), rows: best('page', 6) },
    { heading: lang('Modules', 'Moduli'), rows: best('module', 5) },
    { heading: lang('Actions', 'Vitendo'), rows: best('action', 8) },
    ...(isNumbered ? [] : [recordGroup]),
  ].filter((group) => group.rows.length > 0);
}

/** Undefined until a list has answered this very query. */
function useRecordHits(query: string): RecordHits | undefined {
  // Made once for each opening, as its searches remember between texts whether a list failed and
  // must be asked for again.
  const search = useMemo(createRecordSearch, []);
  // Hits are kept with their query, so that those for 'as' are not shown under 'ash'.
  const answer = useSignal<{ query: string; hits: RecordHits }>();
  const isAsked = query.length >= RECORDS_FROM_LENGTH;

  useEffect(() => {
    if (!isAsked) return undefined;
    let isLatest = true;
    const tell = (hits: RecordHits) => {
      if (isLatest) answer.value = { query, hits };
    };
    // If the query changes within the pause, the cleanup has cleared `isLatest`, and the searches
    // that ask for each text send nothing. The same flag keeps a late answer from replacing a
    // newer one.
    const isTyped = pause(TYPING_PAUSE_MS).then(() => isLatest);
    search(query, isTyped, tell);
    return () => {
      isLatest = false;
    };
  }, [query]);

  if (!isAsked) return { rows: [], isComplete: true, isWaiting: false };
  return answer.value?.query === query ? answer.value.hits : undefined;
}

/** Two customers may look the same in every word. */
function keysOf(rows: readonly SearchRow[]): string[] {
  // Equal rows are told apart by how many equal ones stand before them: the keys of two alike end
  // in 0 and 1.
  const texts = rows.map(({ badge, label, sub }) => JSON.stringify([badge, label, sub]));
  return texts.map((text, index) => `${text} ${texts.slice(0, index).filter((other) => other === text).length}`);
}

interface ResultProps {
  row: SearchRow;
  id: string;
  isActive: boolean;
  onPoint: () => void;
  onChoose: () => void;
}

function Result({ row, id, isActive, onPoint, onChoose }: ResultProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (isActive) element.current?.scrollIntoView({ block: 'nearest' });
  }, [isActive]);

  return (
    <div
      id={id}
      ref={element}
      role="option"
      class={classNames('vxs-result', isActive && 'active')}
      aria-selected={isActive}
      onPointerMove={onPoint}
      onClick={onChoose}
    >
      <IconTile icon={row.icon} accent={row.accent} />
      <span class="nav-label truncate">
        {row.label}
        {row.sub && <small class="truncate">{row.sub}</small>}
      </span>
      <small class="muted">{row.badge}</small>
      <CornerDownLeft class="vxs-enter" size={14} aria-hidden="true" />
    </div>
  );
}

/** Lists follow the branch that is chosen at the top, so the search can only leave it by changing that. */
const everywhere = (branchName: string, typed: string): SearchRow => ({
  label: lang('Show all branches and search again', 'Onyesha matawi yote na utafute tena'),
  sub: lang(`Only ${branchName} was searched.`, `Imetafutwa kwenye tawi la ${branchName} tu.`),
  badge: '',
  icon: Store,
  // Relies on `openSearchModal` having cleared `isOpen` before it runs a chosen row. Otherwise
  // this second opening would return at once.
  open() {
    applyBranchChange('all');
    void openSearchModal(typed);
  },
});

function SearchDialog({ initialQuery, close }: { initialQuery: string; close: (chosen?: SearchRow) => void }) {
  const text = useSignal(initialQuery);
  // By what it is: more rows may come in above it.
  const highlight = useSignal<string>();
  const isEntered = useSignal(false);
  const query = text.value.trim().toLowerCase();
  const records = useRecordHits(query);
  const isDone = records?.isWaiting === false;
  const groups = resultGroups(query, records?.rows ?? []);
  // Taken before the branch row is added, so that 'No results for' is still shown beside that
  // offer.
  const isEmpty = groups.length === 0;
  const branch = knownBranches.value.find(({ branchId }) => branchId === getActiveBranchId());
  // Waits until the lists have answered without a record. A word that found a page gets no offer,
  // but a query with a digit does even then, as it may be a record's number.
  if (query && branch && isDone && records.rows.length === 0 && (isEmpty || /\d/.test(query)))
    groups.push({ heading: lang('Other branches', 'Matawi mengine'), rows: [everywhere(branch.name, text.value)] });
  const rows = groups.flatMap((group): SearchRow[] => group.rows);
  const keys = keysOf(rows);
  // With no highlight, or when its row is gone, `indexOf` gives -1 and the first row is active.
  const active = Math.max(keys.indexOf(highlight.value ?? ''), 0);
  const label = lang('Search pages, actions and records', 'Tafuta kurasa, vitendo na rekodi');

  // Whoever knows a record's number presses Enter before the lists have answered. It opens as soon as it is found.
  const isFound = Boolean(rows[0] && isNameOf(rows[0].label, query));
  // Enter waits only while no row was picked, and the query has no rows yet or holds a digit. For
  // 'sales' with a page on show, it takes the active row at once.
  const mayStillBeFound = !isDone && !isFound && !highlight.value && (rows.length === 0 || /\d/.test(query));
  // Has no dependency list, as it must look again whenever a list's answer brings new rows. If the
  // last list answers without a match, the wait ends and Enter has to be pressed again.
  useEffect(() => {
    if (!isEntered.value) return;
    if (isFound) close(rows[0]);
    else if (isDone) isEntered.value = false;
  });

  function handleKey(event: KeyboardEvent) {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    // An Enter that confirms an input method's composition must not choose a row. Other keys go on
    // to the field.
    if (event.isComposing || (!step && event.key !== 'Enter')) return;
    event.preventDefault();
    // An arrow key makes this false, and so calls off an Enter that was waiting.
    isEntered.value = !step && mayStillBeFound;
    if (rows.length === 0 || isEntered.value) return;
    // Adding the length keeps the remainder from going negative: from row 0 of 5, up gives (0 - 1
    // + 5) % 5 = 4, the last row.
    if (step) highlight.value = keys[(active + step + rows.length) % rows.length];
    else close(rows[active]);
  }

  function type(typed: string) {
    text.value = typed;
    highlight.value = undefined;
    isEntered.value = false;
  }

  function result(row: SearchRow) {
    // The place among all groups, not within one, since `aria-activedescendant` names the active
    // row by this number.
    const index = rows.indexOf(row);
    const point = () => (highlight.value = keys[index]);
    return (
      <Result row={row} id={`vxs-${index}`} isActive={index === active} onPoint={point} onChoose={() => close(row)} />
    );
  }

  return (
    <div class="vxs-frame">
      <div class="vxs-backdrop" aria-hidden="true" onClick={() => close()} />
      <div
        id="vexla-search-modal"
        class="vxs-box"
        role="dialog"
        aria-modal="true"
        aria-label={WORDS.search()}
        tabIndex={-1}
      >
        <div class="vxs-field">
          {isDone ? <Search size={18} aria-hidden="true" /> : <Spinner />}
          <input
            autofocus
            role="combobox"
            autocomplete="off"
            spellcheck={false}
            enterkeyhint="go"
            aria-label={label}
            placeholder={label}
            aria-expanded={rows.length > 0}
            aria-controls="vexla-search-results"
            aria-activedescendant={rows.length > 0 ? `vxs-${active}` : undefined}
            value={text.value}
            onInput={(event) => type(event.currentTarget.value)}
            onKeyDown={handleKey}
          />
          <IconButton icon={X} size="small" label={WORDS.close()} onClick={() => close()} />
        </div>
        <div
          id="vexla-search-results"
          role="listbox"
          aria-label={lang('Search results', 'Matokeo ya utafutaji')}
          hidden={rows.length === 0}
        >
          {groups.map(({ heading, rows: groupRows }) => (
            <div key={heading} role="group" aria-label={heading}>
              <p class="nav-heading" aria-hidden="true">
                {heading}
              </p>
              {groupRows.map(result)}
            </div>
          ))}
        </div>
        <div role="status">
          {isDone && query && isEmpty && (
            <p class="vxs-empty">
              {lang('No results for', 'Hakuna matokeo ya')} “{text.value.trim()}”
            </p>
          )}
          {records?.isComplete === false && (
            <p class="vxs-note">
              {lang('Some records could not be searched.', 'Baadhi ya rekodi hazikuweza kutafutwa.')}
            </p>
          )}
        </div>
        <p class="vxs-note vxs-keys" aria-hidden="true">
          <kbd>↑</kbd> <kbd>↓</kbd> {lang('Move', 'Sogea')} <kbd>Enter</kbd> {WORDS.open()} <kbd>Esc</kbd>{' '}
          {WORDS.close()}
        </p>
      </div>
    </div>
  );
}

/**
 * Shared by all callers, so that Ctrl K pressed again while the dialog is open does nothing.
 */
let isOpen = false;

export async function openSearchModal(initialQuery = ''): Promise<void> {
  if (isOpen) return;
  isOpen = true;
  const chosen = await openDialog<SearchRow>((close) => <SearchDialog initialQuery={initialQuery} close={close} />);
  isOpen = false;
  if (!chosen) return;
  closeDrawer();
  runSafely(chosen.open);
}
