import { sumBy } from '#contract/money.ts';
import { afterFirstReads } from '../requests/page-reads.ts';
import { actingUserId, noteBeforeSessionEnds, tenantId } from '../session/session-store.ts';
import { readStoredJson, storedKeys } from '../storage/storage.ts';
import { tenantText } from '../storage/tenant-storage.ts';
import { CHANGES_PREFIX, OLDER_MARK_PREFIX, unsentChanges } from '../storage/unsent-changes.ts';
import { pause } from '../time/pause.ts';
import { listWrites } from './queue-store.ts';
import { currentAuthor, drainQueue } from './replay.ts';

const PATIENCE_MS = 10_000;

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

const sender = () => import('./send-document.ts');
const sendDocument = async (document: string) => (await sender()).sendDocument(document);
// Ahead of its use, since a browser remembers an import that failed without a connection until the page reloads.
void afterFirstReads()
  .then(sender)
  .catch(() => {});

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
