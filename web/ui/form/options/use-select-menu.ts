/*
 * Holds the state of a select's menu and turns key presses into changes of it. The rows are worked
 * out anew from `query` at each render, and `active` is an index into them, so whatever changes
 * the query must also set `active`. Letters filter the rows or jump to a label, depending on
 * `searchable`; a choice closes the menu before it is reported.
 */
import { useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import { stepRow } from './option-list.tsx';
import { matchOptions, type Option, type OptionValue } from './options.ts';

const MOST_ROWS = 300;
const TYPE_AHEAD_MS = 700;
const ARROW_STEPS: Partial<Record<string, 1 | -1>> = { ArrowDown: 1, ArrowUp: -1 };

interface SelectMenuOptions<Value extends OptionValue> {
  options: Option<Value>[];
  chosen: Option<Value> | undefined;
  searchable: boolean;
  onChoose: (value: Value) => void;
  /** What Shift+Enter does with the highlighted row, in place of choosing it. */
  onRowAction?: ((value: Value) => void) | undefined;
}

/** A select's menu: whether it is open, its rows, the highlighted one, and what each key does. */
export function useSelectMenu<Value extends OptionValue>(select: SelectMenuOptions<Value>) {
  const { options, chosen, searchable } = select;
  const trigger = useRef<HTMLButtonElement>(null);
  const typeAhead = useRef({ text: '', at: 0 });
  const isOpen = useSignal(false);
  const query = useSignal('');
  const active = useSignal(-1);

  // Handlers call this for a new text, since `rows` still belongs to the last render.
  const rowsFor = (text: string) => matchOptions(options, text, searchable ? MOST_ROWS : Infinity);
  const rows = isOpen.value ? rowsFor(query.value) : [];

  function open() {
    query.value = '';
    // Compared by identity, so `chosen` must be an object out of `options`; otherwise it is -1 and
    // no row is highlighted.
    active.value = rowsFor('').findIndex((option) => option === chosen);
    isOpen.value = true;
  }

  function close() {
    isOpen.value = false;
    trigger.current?.focus({ preventScroll: true });
  }

  function choose(option: Option<Value>) {
    close();
    // Choosing the same value again only closes the menu.
    if (option.value !== chosen?.value) select.onChoose(option.value);
  }

  function filter(text: string) {
    query.value = text;
    active.value = stepRow(rowsFor(text), -1, 1);
  }

  function jumpTo({ key, timeStamp }: KeyboardEvent) {
    // The pause is counted from the last letter, not the first: "c", then "r" 500 ms later, looks
    // for "cr", and a third letter has another 700 ms.
    const earlier = timeStamp - typeAhead.current.at < TYPE_AHEAD_MS ? typeAhead.current.text : '';
    const text = earlier + key.toLowerCase();
    typeAhead.current = { text, at: timeStamp };
    const index = rowsFor(query.value).findIndex((row) => row.label.toLowerCase().startsWith(text));
    if (index >= 0) active.value = index;
  }

  function typeLetter(event: KeyboardEvent) {
    // Opening empties the query, so it must come before the letter is added.
    if (!isOpen.value) open();
    if (searchable) filter(query.value + event.key);
    else jumpTo(event);
  }

  function takeActiveRow({ shiftKey }: KeyboardEvent) {
    const row = rows[active.value];
    // The row action leaves the menu open and does not look at `disabled`.
    if (row && shiftKey && select.onRowAction) select.onRowAction(row.value);
    else if (row && !row.disabled) choose(row);
  }

  // Letters come first because they also open a closed menu. Space is no letter here, so on the
  // trigger it takes the row, while in a search box Space, Home and End keep their usual effect.
  function onKeyDown(event: KeyboardEvent) {
    const { key } = event;
    const onTrigger = event.target === trigger.current;
    const step = ARROW_STEPS[key];
    if (onTrigger && /^\S$/.test(key) && !event.ctrlKey && !event.metaKey) typeLetter(event);
    else if (!isOpen.value) {
      if (!step) return;
      open();
    } else if (key === 'Tab') return close();
    else if (step) active.value = stepRow(rows, active.value, step);
    else if (key === 'Enter' || (key === ' ' && onTrigger)) takeActiveRow(event);
    else if (key === 'Home' && onTrigger) active.value = stepRow(rows, -1, 1);
    else if (key === 'End' && onTrigger) active.value = stepRow(rows, 0, -1);
    else return;
    // Tab returns earlier, so the browser still moves the focus on, starting from the trigger that
    // `close` has just focused.
    event.preventDefault();
  }

  return { trigger, isOpen, query, rows, active, open, close, choose, filter, onKeyDown };
}
