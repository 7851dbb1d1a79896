import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { sumBy } from '#contract/money.ts';
import { mapResult } from '../requests/request.ts';
import { serverData } from '../requests/server-data.ts';
import { actingUserId, noteBeforeSessionEnds, tenantId } from '../session/session-store.ts';
import { OLDER_MARK_PREFIX, VexlaBlobSync } from '../storage/blob-sync.ts';
import { readStoredJson, storedKeys } from '../storage/storage.ts';
import { companyCopy, tenantText } from '../storage/tenant-storage.ts';
import { CHANGES_PREFIX, unsentChanges } from '../storage/unsent-changes.ts';
import { pause } from '../time/pause.ts';
import { listWrites } from './queue-store.ts';
import { currentAuthor, drainQueue } from './replay.ts';

const PATIENCE_MS = 10_000;

const farmCopy = companyCopy<Partial<FarmBlob>>('vexla-fm-store:');
const plantLocations = companyCopy<unknown[]>('vexla-mfg-locations:');

/** It has a path of its own. Where the server holds nothing yet, the changes are put on this device's whole copy. */
function farmSync(farmBlobFrom: (stored: Partial<FarmBlob>) => FarmBlob) {
  const source = { loadLocal: () => farmBlobFrom(farmCopy.read() ?? {}), applyRemote() {} };
  return VexlaBlobSync<Partial<FarmBlob>>('fm-blob', source, {
    read: async (options) =>
      mapResult(
        await serverData.call('GET /contract-farming/fm-blob', options),
        ({ data = null, updatedAt = null }) => ({ data, updatedAt }),
      ),
    write: (data, options) => serverData.call('PUT /contract-farming/fm-blob', { body: { data }, ...options }),
  });
}

function otherSync(document: string) {
  const loadLocal = () => (document === 'mfg-locations' ? { locations: plantLocations.read() ?? [] } : undefined);
  return VexlaBlobSync<unknown>(document, { loadLocal, applyRemote() {} });
}

/** What follows `prefix` in the keys under which the signed-in person's work in this company is kept. */
function ownKeys(prefix: string): string[] {
  const end = `:${actingUserId()}:${tenantId()}`;
  return storedKeys()
    .filter((key) => key.startsWith(prefix) && key.endsWith(end))
    .map((key) => key.slice(prefix.length, -end.length));
}

/** How many changes each of the company's documents waits with, on whichever page they were made. */
function changedDocuments(): Map<string, number> {
  const noted = ownKeys(CHANGES_PREFIX);
  // Older releases told only that there are some.
  const marked = ['fm-blob', 'mfg-locations'].filter((document) =>
    tenantText(`${OLDER_MARK_PREFIX}${document}:`).read(),
  );
  const counts = [...new Set([...noted, ...marked])].map((document) => {
    const changes = Object.keys(unsentChanges(document).all()).length;
    return [document, changes + (marked.includes(document) ? 1 : 0)] as const;
  });
  return new Map(counts.filter(([, changes]) => changes > 0));
}

/** People let in at an event's gate without a network. They leave from the events' own pages. */
function waitingAdmissions(): number {
  const prefix = 'solvane.gate.queue:';
  const end = `:${actingUserId()}:${tenantId()}`;
  return sumBy(ownKeys(prefix), (eventId) => readStoredJson<unknown[]>(prefix + eventId + end)?.length ?? 0);
}

/** What was changed is on record, so it can be sent without the page that shows it. */
async function sendDocument(document: string): Promise<void> {
  const farms = document === 'fm-blob' ? await import('#contract/farming/manage/farm-blob.ts') : undefined;
  const sync = farms ? farmSync(farms.farmBlobFrom) : otherSync(document);
  // In the same moment, before it pulls by itself.
  await sync.pull();
  sync.destroy();
}

/** How many changes of the signed-in person are on this device only. */
export async function countWaitingChanges(): Promise<number> {
  noteBeforeSessionEnds();
  const queued = await listWrites(currentAuthor());
  const inDocuments = sumBy([...changedDocuments().values()], (changes) => changes);
  return queued.length + inDocuments + waitingAdmissions();
}

/** Sends them, and answers how many are left. */
export async function sendWaitingChanges(): Promise<number> {
  const sending = Promise.allSettled([drainQueue(), ...[...changedDocuments().keys()].map(sendDocument)]);
  await Promise.race([sending, pause(PATIENCE_MS)]);
  return countWaitingChanges();
}
