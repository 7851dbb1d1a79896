/*
 * An address line that stays plain text, with a list of suggestions under it. The field's value is
 * the only record of the recipients: each render splits it into finished addresses and the piece
 * being typed, and matches the known people against that piece. Choosing a row writes the text
 * back with the piece replaced. The active row doubles as the open state, since undefined closes
 * the list.
 */
import { useComputed } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { sameMailbox } from '#contract/mail/account.ts';
import { formatMailboxAddress, splitAddressField } from '#contract/mail/addresses.ts';
import { addressesIn } from '#contract/mail/outgoing-letter.ts';
import { holdsTyped } from '#contract/search-text.ts';
import type { Field } from '#ui/form/field.ts';
import { OptionList, rowId, stepRow } from '#ui/form/options/option-list.tsx';
import { namedFirst } from '#ui/form/options/options.ts';
import { Popover } from '#ui/overlay/popover.tsx';
import { recipientSuggestIndex } from './recipient-index.ts';

const MOST_SUGGESTIONS = 6;

interface RecipientLineProps {
  id: string;
  label: string;
  field: Field<string>;
  autoFocus?: boolean;
  children?: ComponentChildren;
}

/** A list of addresses as free text, with suggestions for the one being typed. */
export function RecipientLine({ id, label, field, autoFocus, children }: RecipientLineProps) {
  const input = useRef<HTMLInputElement>(null);
  const [active, setActive] = useState<number>();
  const people = useComputed(recipientSuggestIndex);
  const finished = splitAddressField(field.value);
  const typed = /[,;]\s*$/.test(field.value) ? '' : (finished.pop() ?? '').toLowerCase();
  const listed = addressesIn(finished.join(','));
  // A computed does no work until it is read, so the index is not built while the list is closed.
  // People already on the line are left out, and so is an address that has been typed in full.
  const matches = (active === undefined || !typed ? [] : people.value)
    .filter(({ name, email }) => holdsTyped(`${name} ${email}`, typed))
    .filter(({ email }) => email.toLowerCase() !== typed && !listed.some((address) => sameMailbox(address, email)))
    .map(({ name, email }) => ({ value: formatMailboxAddress(name, email), label: name || email, sub: name && email }));
  // Cut only after ordering, so that a better match from further down can still be among the six.
  const rows = namedFirst(matches, typed).slice(0, MOST_SUGGESTIONS);
  const [listId, isOpen, at] = [`${id}-list`, rows.length > 0, active ?? 0];
  const close = () => setActive(undefined);

  function choose({ value }: { value: string }) {
    field.value = `${[...finished, value].join(', ')}, `;
    close();
  }

  function handleKey(event: KeyboardEvent) {
    const row = rows[at];
    // Without a row to act on, the event passes untouched, and arrows and Enter do what they do in
    // any text input.
    if (!row || !['ArrowDown', 'ArrowUp', 'Enter'].includes(event.key)) return;
    event.preventDefault();
    if (event.key === 'Enter') choose(row);
    else setActive(stepRow(rows, at, event.key === 'ArrowDown' ? 1 : -1));
  }

  return (
    <div class="compose-line">
      <label for={id}>{label}</label>
      <input
        ref={input}
        id={id}
        type="text"
        role="combobox"
        inputMode="email"
        autocomplete="off"
        autocapitalize="none"
        spellcheck={false}
        autofocus={autoFocus}
        aria-autocomplete="list"
        aria-expanded={isOpen}
        aria-controls={isOpen ? listId : undefined}
        aria-activedescendant={isOpen ? rowId(listId, at) : undefined}
        value={field.value}
        onInput={({ currentTarget }) => {
          // Typing opens the list again and returns the highlight to the first row, as the old
          // position could lie past the end of the new matches.
          field.value = currentTarget.value;
          setActive(0);
        }}
        onKeyDown={handleKey}
        onBlur={close}
      />
      {children}
      {isOpen && (
        <Popover anchor={input} matchWidth onClose={close}>
          <OptionList id={listId} label={label} rows={rows} active={at} onChoose={choose} />
        </Popover>
      )}
    </div>
  );
}
