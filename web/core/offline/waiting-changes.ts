import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { sumBy } from '#contract/money.ts';
import { mapResult } from '../requests/request.ts';
import { serverData } from '../requests/server-data.ts';
import { actingUserId, noteBeforeSessionEnds, tenantId } from '../session/session-store.ts';
import { VexlaBlobSync } from '../storage/blob-sync.ts';
import { CHANGES_PREFIX, unsentChanges } from '../storage/unsent-changes.ts';
import { pause } from '../time/pause.ts';
import { listWrites } from './queue-store.ts';
import { currentAuthor, drainQueue } from './replay.ts';

const PATIENCE_MS = 10_000;

const NOT_SHOWN = { loadLocal: () => undefined, applyRemote() {} };

/** It has a path of its own. */
const farmSync = () =>
  VexlaBlobSync<Partial<FarmBlob>>('fm-blob', NOT_SHOWN, {
    read: async (options) =>
      mapResult(
        await serverData.call('GET /contract-farming/fm-blob', options),
        ({ data = null, updatedAt = null }) => ({ data, updatedAt }),
      ),
    write: (data, options) => serverData.call('PUT /contract-farming/fm-blob', { body: { data }, ...options }),
  });

/** The company's documents that were changed here, on whichever page that was. */
function changedDocuments(): string[] {
  const end = `:${actingUserId()}:${tenantId()}`;
  return Object.keys(localStorage)
    .filter((key) => key.startsWith(CHANGES_PREFIX) && key.endsWith(end))
    .map((key) => key.slice(CHANGES_PREFIX.length, -end.length))
    .filter((document) => Object.keys(unsentChanges(document).all()).length > 0);
}

/** What was changed is on record, so it can be sent without the page that shows it. */
async function sendDocument(document: string): Promise<void> {
  const sync = document === 'fm-blob' ? farmSync() : VexlaBlobSync<unknown>(document, NOT_SHOWN);
  await sync.pull();
  sync.destroy();
}

/** How many changes of the signed-in person are on this device only. */
export async function countWaitingChanges(): Promise<number> {
  noteBeforeSessionEnds();
  const queued = await listWrites(currentAuthor());
  return queued.length + sumBy(changedDocuments(), (document) => Object.keys(unsentChanges(document).all()).length);
}

/** Sends them, and answers how many are left. */
export async function sendWaitingChanges(): Promise<number> {
  const sending = Promise.allSettled([drainQueue(), ...changedDocuments().map(sendDocument)]);
  await Promise.race([sending, pause(PATIENCE_MS)]);
  return countWaitingChanges();
}
