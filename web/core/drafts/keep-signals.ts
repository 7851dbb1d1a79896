import { batch, effect, type Signal } from '@preact/signals';
import { draftKey, openDraft } from './draft-store.ts';

/**
 * Keeps what is filled in outside a form: gives these signals what they last held under this name, and stores them
 * until they are back at their first values. The answered function ends that, and drops the draft.
 */
export function keepSignals(name: string, parts: Record<string, Signal>): () => void {
  const store = openDraft<Record<string, unknown>>(draftKey(name));
  const first = new Map(Object.entries(parts).map(([part, { value }]) => [part, JSON.stringify(value)]));
  batch(() => {
    for (const [part, value] of Object.entries(store.read() ?? {})) if (parts[part]) parts[part].value = value;
  });
  const stop = effect(() => {
    const changed = Object.entries(parts).flatMap(([part, { value }]) =>
      JSON.stringify(value) === first.get(part) ? [] : [[part, value]],
    );
    store.write(changed.length > 0 ? Object.fromEntries(changed) : undefined);
  });
  return () => {
    stop();
    store.write(undefined);
  };
}
