import { signal } from '@preact/signals';
import { now } from '#contract/clock.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { readStoredJson, writeStoredJson } from '#core/storage/storage.ts';
import { draftsIn, type LogDraft, withDraft } from './draft-rules.ts';

const storageKey = () => `vexla-att-field-drafts:${actingUserId()}:${tenantId()}`;

// Read afresh for each change, since another tab shares the store.
const readDrafts = () => draftsIn(readStoredJson(storageKey()));

export const drafts = signal(readDrafts());

function write(next: LogDraft[]): boolean {
  const isStored = writeStoredJson(storageKey(), { drafts: next });
  drafts.value = readDrafts();
  return isStored;
}

export function keepDraft(draft: LogDraft): void {
  const stored = readDrafts();
  const next = withDraft(stored, { ...draft, savedAt: now().toISOString() });
  if (next.length + stored.length > 0) write(next);
}

export const clearDraft = (draftId: string) => write(readDrafts().filter((draft) => draft.draftId !== draftId));
