import { batch, effect, type Signal } from '@preact/signals';
import { draftKey, openDraft } from './draft-store.ts';

/**
 * Keeps what is filled in outside a form: gives these signals what they last held under this name, and stores them
 * until they are back at their first values. `drop` ends that, and forgets the draft.
 */
export function keepSignals(name: string, parts: Record<string, Signal>) {
  const store = openDraft<Record<string, unknown>>(draftKey(name));
  const first = new Map(Object.entries(parts).map(([part, { value }]) => [part, JSON.stringify(value)]));
  const kept = store.read();
  batch(() => {
    for (const [part, value] of Object.entries(kept ?? {})) if (parts[part]) parts[part].value = value;
  });
  const stop = effect(() => {
    const changed = Object.entries(parts).flatMap(([part, { value }]) =>
      JSON.stringify(value) === first.get(part) ? [] : [[part, value]],
    );
    store.write(changed.length > 0 ? Object.fromEntries(changed) : undefined);
  });
  function drop() {
    stop();
    store.write(undefined);
  }
  return { isRestored: kept !== undefined, drop };
}
