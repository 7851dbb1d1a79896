/*
 * Keeps the ticked rows' keys in a shared signal, and draws the box that reads and changes them
 * for one row or many.
 */
import type { Signal } from '@preact/signals';

/** The keys of the ticked rows. */
export type Selection = Signal<ReadonlySet<string>>;

interface TickBoxProps {
  selection: Selection;
  /** One row's key, or those of every row on the page. */
  keys: string[];
  label: string;
}

export function TickBox({ selection, keys, label }: TickBoxProps) {
  const chosen = selection.value;
  // With 2 of 3 keys chosen the box is half ticked.
  const ticked = chosen.size === 0 ? 0 : keys.filter((key) => chosen.has(key)).length;

  function setTicked(on: boolean) {
    // A copy, because a signal tells its readers only of a different object. Ticks outside `keys`
    // stay.
    const next = new Set(selection.value);
    for (const key of keys) {
      if (on) next.add(key);
      else next.delete(key);
    }
    selection.value = next;
  }

  return (
    <label class="tick-box">
      <input
        type="checkbox"
        aria-label={label}
        title={label}
        disabled={keys.length === 0}
        checked={ticked > 0 && ticked === keys.length}
        indeterminate={ticked > 0 && ticked < keys.length}
        onChange={(event) => setTicked(event.currentTarget.checked)}
      />
    </label>
  );
}
