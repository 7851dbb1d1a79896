/*
 * Draws sections of choices and narrows them as the user types. The typed text lives in one
 * signal; each render filters the sections by it, and both the drawn list and the Enter key use
 * that same filtered result. What a choice does is left to the choose function that the caller
 * puts on its row.
 */
import { useSignal } from '@preact/signals';
import { Check, Lock } from 'lucide-preact';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { SearchBox } from '#ui/screen/search-box.tsx';
import './choice-panel.css';

export interface ChoiceRow {
  label: string;
  hint?: string | undefined;
  current: boolean;
  /** Absent on a row that is shown but cannot be chosen. */
  choose?: (() => unknown) | undefined;
}

export interface ChoiceSection {
  heading: string;
  rows: ChoiceRow[];
  /** A line under the rows, or in their place. */
  note?: string | undefined;
}

function Row({ label, hint, current, choose }: ChoiceRow) {
  // The mark is drawn on the current row alone: a tick where the row is a button, a lock where it
  // has no choose function and is plain text.
  const Mark = choose ? Check : Lock;
  // Undefined leaves aria-current off the element, where false would be written out as a value.
  const look = { class: classNames('nav-item', current && 'active'), 'aria-current': current || undefined };
  const content = (
    <>
      <span class="nav-label">{label}</span>
      {hint && <small class="truncate muted">{hint}</small>}
      {current && <Mark size={15} aria-hidden="true" />}
    </>
  );
  return (
    <li>
      {choose ? (
        <button type="button" {...look} onClick={choose}>
          {content}
        </button>
      ) : (
        <div {...look}>{content}</div>
      )}
    </li>
  );
}

function matching(sections: ChoiceSection[], text: string): ChoiceSection[] {
  // Case and spacing are evened out first, so '  Main   SHOP ' searches for 'main shop'. Text of
  // nothing but spaces counts as no search and returns the sections untouched, including those
  // that have a note and no rows.
  const query = text.toLowerCase().replaceAll(/\s+/g, ' ').trim();
  if (!query) return sections;
  const matches = ({ label, hint = '' }: ChoiceRow) => holdsTyped(`${label} ${hint}`, query);
  // The sections are rebuilt without their notes, and those left with no rows drop out. An empty
  // result is what brings up the 'No matches' line.
  return sections
    .map(({ heading, rows }) => ({ heading, rows: rows.filter(matches) }))
    .filter(({ rows }) => rows.length > 0);
}

/** Headed lists of choices, with a search field when `searchLabel` is given. */
export function ChoicePanel({ sections, searchLabel }: { sections: ChoiceSection[]; searchLabel: string | false }) {
  const text = useSignal('');
  const shown = matching(sections, text.value);

  function handleKey(event: KeyboardEvent) {
    if (event.key === 'Enter') {
      event.preventDefault();
      // Enter takes the first row in drawn order, across sections, that is not current already. If
      // that row cannot be chosen, nothing happens.
      const first = shown.flatMap(({ rows }) => rows).find((row) => !row.current);
      first?.choose?.();
    } else if (event.key === 'Escape' && text.value) {
      // The first Escape only empties the field. With no text in it the key is left alone, for
      // whatever surrounds the panel to handle.
      event.preventDefault();
      text.value = '';
    }
  }

  return (
    <>
      {searchLabel && (
        <div class="topbar-panel-part choice-panel-search" onKeyDown={handleKey}>
          <SearchBox value={text.value} placeholder={searchLabel} onInput={(typed) => (text.value = typed)} />
        </div>
      )}
      <div class="topbar-panel-part choice-panel-rows">
        {shown.map(({ heading, rows, note }) => (
          <div key={heading} class="nav-group">
            <p class="nav-heading">{heading}</p>
            <ul class="nav-list plain-list" aria-label={heading}>
              {rows.map((row) => (
                <Row {...row} />
              ))}
            </ul>
            {note && (
              <p class="nav-item">
                <small class="muted">{note}</small>
              </p>
            )}
          </div>
        ))}
        {shown.length === 0 && <p class="nav-item">{lang('No matches', 'Hakuna kinacholingana')}</p>}
      </div>
    </>
  );
}
