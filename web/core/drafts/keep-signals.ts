import { batch, effect } from '@preact/signals';
import { draftKey, openDraft } from './draft-store.ts';

interface KeepingOptions {
  /** Tells whether there is anything to keep, where the page fills in some of it by itself. */
  holdsWork?: () => boolean;
  /** All tabs fill in the same, as of one place's stock count. */
  isShared?: boolean;
  /** Shared, and no two tabs have one each, as of a running timer. */
  isOnlyOne?: boolean;
}

/**
 * Keeps what is filled in outside a form: gives these signals what they last held under this name, and stores them
 * until they are back at their first values. What another open tab is still writing stays there, and this one begins
 * empty: `settled` tells when that is known. Once another tab has gone on with what waited here, or sent it, it is gone
 * from here, so that nothing is sold or sent from both. `drop` ends that, and forgets the draft.
 */
export function keepSignals(
  name: string,
  parts: Record<string, { value: unknown }>,
  { holdsWork = () => true, isOnlyOne, isShared = isOnlyOne }: KeepingOptions = {},
) {
  const store = openDraft<Record<string, unknown>>(draftKey(name));
  const first = new Map(Object.entries(parts).map(([part, { value }]) => [part, value]));
  const show = (kept: Record<string, unknown> = {}) =>
    batch(() => {
      for (const [part, shown] of Object.entries(parts)) shown.value = part in kept ? kept[part] : first.get(part);
    });
  const kept = store.read();
  if (kept) show(kept);
  const stop = effect(() => {
    const changed = Object.entries(parts).flatMap(([part, { value }]) =>
      JSON.stringify(value) === JSON.stringify(first.get(part)) ? [] : [[part, value]],
    );
    store.write(changed.length > 0 && holdsWork() ? Object.fromEntries(changed) : undefined);
  });
  store.onTaken(() => show(isShared ? store.read() : undefined), isOnlyOne);
  function drop() {
    stop();
    store.write(undefined);
  }

  async function settle() {
    const isElsewhere = !isShared && (await store.leaveToWriter());
    if (isElsewhere) show();
    return { isRestored: kept !== undefined && !isElsewhere, drop };
  }
  return { isRestored: kept !== undefined, drop, settled: settle() };
}
