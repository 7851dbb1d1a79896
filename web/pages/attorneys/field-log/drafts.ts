/*
 * Keeps the drafts of the activity log in the device's store and mirrors them in the drafts
 * signal. Changes read the store, alter the list and go through write, which reads the store back
 * so that the signal shows what it now holds. On load, drafts under the former key are moved over
 * before the signal is first filled.
 */
import { signal } from '@preact/signals';
import { now } from '#contract/clock.ts';
import { draftKey, storeDrafts, storedDrafts } from '#core/drafts/draft-store.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { readStoredJson, writeStored } from '#core/storage/storage.ts';
import { draftsIn, type LogDraft, withDraft } from './draft-rules.ts';

const storageKey = () => draftKey('att-field-log');

// Read afresh for each change, since another tab shares the store.
const readDrafts = () => draftsIn({ drafts: storedDrafts(storageKey()).map(({ value }) => JSON.parse(value)) });

export const drafts = signal<LogDraft[]>([]);

function write(next: LogDraft[]): void {
  storeDrafts(
    storageKey(),
    next.map((draft) => ({ id: draft.draftId, value: JSON.stringify(draft) })),
  );
  drafts.value = readDrafts();
}

/** They once lay under a key of their own. */
function takeFormerDrafts(): void {
  const formerKey = `vexla-att-field-drafts:${actingUserId()}:${tenantId()}`;
  const former = draftsIn(readStoredJson(formerKey));
  if (former.length > 0) write([...readDrafts(), ...former]);
  writeStored(formerKey, null);
}

takeFormerDrafts();
drafts.value = readDrafts();

export function keepDraft(draft: LogDraft): void {
  const stored = readDrafts();
  const next = withDraft(stored, { ...draft, savedAt: now().toISOString() });
  // Skips the write when nothing is stored and this draft has no work yet, as in a drawer just
  // opened.
  if (next.length + stored.length > 0) write(next);
}

export const clearDraft = (draftId: string) => write(readDrafts().filter((draft) => draft.draftId !== draftId));
