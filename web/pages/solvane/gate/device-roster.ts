import { MINUTE_MS } from '#contract/durations.ts';
import { formatCardNumber, type CardRead } from '#contract/solvane/card-number.ts';
import {
  type Admission,
  cardlessReport,
  type GateReport,
  gateReportOf,
  type RosterEntry,
} from '#contract/solvane/card.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { readStoredJson } from '#core/storage/storage.ts';
import { companyCopy, memberJson, tenantText } from '#core/storage/tenant-storage.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { eventData, signed } from '../event-data.ts';
import { inGateOrder } from './gate-entry.ts';
import { QUEUE_KEY, waitingKeys } from './kept-gate.ts';

type Counts = Partial<Record<string, number>>;

const storedRoster = (eventId: string) => companyCopy<RosterEntry[]>(`solvane.gate.roster:${eventId}:`);
const storedQueue = (eventId: string) => memberJson<Admission[]>(`${QUEUE_KEY}${eventId}:`);
/** Who went in here beyond the stored roster's counts. Kept apart, so that an admission does not rewrite the roster. */
const storedCounts = (eventId: string) => companyCopy<Counts>(`solvane.gate.counts:${eventId}:`);

export const deviceLabel = tenantText('solvane.gate.device:');

const inMemory = new Map<string, RosterEntry[]>();
const memoryKey = (eventId: string) => `${tenantId()}:${eventId}`;

export const queue = {
  list: (eventId: string) => storedQueue(eventId).read() ?? [],
  /** Answers whether the device could keep it. */
  add: (eventId: string, admission: Admission) => storedQueue(eventId).write([...queue.list(eventId), admission]),
  remove(eventId: string, clientIds: readonly string[]): void {
    const left = queue.list(eventId).filter(({ clientId }) => !clientIds.includes(clientId));
    storedQueue(eventId).write(left.length > 0 ? left : null);
  },
};

/** Those of colleagues too: they wait here until these sign in again, and a used card must not pass twice. */
function allWaiting(eventId: string): Admission[] {
  return waitingKeys(eventId).flatMap((key) => readStoredJson<Admission[]>(key) ?? []);
}

function entriesOf(eventId: string): RosterEntry[] | undefined {
  const entries = inMemory.get(memoryKey(eventId)) ?? storedRoster(eventId).read() ?? undefined;
  if (entries) inMemory.set(memoryKey(eventId), entries);
  return entries;
}

function withCounts(eventId: string, entries: readonly RosterEntry[]): RosterEntry[] {
  const counts = storedCounts(eventId).read() ?? {};
  return entries.map((entry) => ({ ...entry, admitted: (entry.admitted ?? 0) + (counts[entry.cardNumber] ?? 0) }));
}

/** The entries that `pick` keeps, with this device's admissions counted in. */
export function pickCards(
  eventId: string,
  pick: (entries: readonly RosterEntry[]) => readonly RosterEntry[],
): RosterEntry[] {
  return withCounts(eventId, pick(entriesOf(eventId) ?? []));
}

export const roster = {
  get: (eventId: string) => entriesOf(eventId) && { cards: pickCards(eventId, (all) => all) },

  /** The server has not heard of the admissions that still wait, so they are counted on top. */
  set(eventId: string, reply: { cards: RosterEntry[] }): void {
    const cards = inGateOrder(reply.cards);
    inMemory.set(memoryKey(eventId), cards);
    // Where there is no room for it, an older roster must not stay behind.
    if (!storedRoster(eventId).write(cards)) storedRoster(eventId).write(null);
    const counts: Counts = {};
    for (const { cardNumber, persons } of allWaiting(eventId)) counts[cardNumber] = (counts[cardNumber] ?? 0) + persons;
    storedCounts(eventId).write(counts);
  },

  find: (eventId: string, cardNumber: string) =>
    pickCards(eventId, (all) => all.filter((entry) => entry.cardNumber === cardNumber))[0],
  findShort: (eventId: string, shortNo: number) =>
    pickCards(eventId, (all) => all.filter((entry) => entry.shortNo === shortNo))[0],

  bump(eventId: string, cardNumber: string, persons: number): void {
    const counts = storedCounts(eventId).read() ?? {};
    storedCounts(eventId).write({ ...counts, [cardNumber]: (counts[cardNumber] ?? 0) + persons });
  },
};

export function offlineReport(eventId: string, { cardNumber, signature, source }: CardRead): GateReport {
  const report = entriesOf(eventId)
    ? gateReportOf(roster.find(eventId, cardNumber), signature)
    : cardlessReport('no_roster');
  return { ...report, offline: true, source };
}

export const entryNumber = ({ shortNo, cardNumber }: RosterEntry) =>
  shortNo ? `No ${shortNo}` : formatCardNumber(cardNumber);

async function sendQueue(eventId: string): Promise<boolean> {
  const items = queue.list(eventId);
  if (items.length === 0) return true;
  const reply = await eventData.call('POST /solvane/events/:eventId/cards/sync', {
    params: { eventId },
    body: signed({ items }),
    signal: AbortSignal.timeout(MINUTE_MS),
  });
  if (!reply.ok) return false;
  const { results = [] } = reply.data;
  queue.remove(
    eventId,
    results.filter(({ status }) => status !== 'rejected').map(({ clientId }) => clientId),
  );
  const twice = results.filter(({ status }) => status === 'conflict').length;
  if (twice > 0) {
    toast(
      lang(
        `${counted(twice, 'card was', 'cards were')} used twice while offline — recorded.`,
        `Kadi ${twice} zilitumika mara mbili ukiwa nje ya mtandao — zimeandikwa.`,
      ),
      'error',
    );
  }
  return true;
}

let lastSync = Promise.resolve();

/** Sends what waits and takes a fresh roster, one round at a time. A failure or a hung network is left to the next round. */
export function gateSync(eventId: string): Promise<void> {
  lastSync = lastSync
    .then(async () => {
      if (!navigator.onLine || !(await sendQueue(eventId))) return;
      const countsBefore = JSON.stringify(storedCounts(eventId).read());
      // A copy that the browser kept is older than the roster held here, and would open used cards again.
      const reply = await eventData.call('GET /solvane/events/:eventId/cards/roster', {
        params: { eventId },
        cache: 'reload',
        signal: AbortSignal.timeout(MINUTE_MS),
      });
      // A roster that was on its way while someone went in may not count them.
      if (reply.ok && JSON.stringify(storedCounts(eventId).read()) === countsBefore) roster.set(eventId, reply.data);
    })
    .catch(reportError);
  return lastSync;
}

/** Sends what waits for any event of this company, also after its gate was closed or another event was chosen. */
export function sendWaiting(): void {
  const events = new Set(waitingKeys().map((key) => key.slice(QUEUE_KEY.length).split(':')[0] ?? ''));
  for (const eventId of events) if (queue.list(eventId).length > 0) void gateSync(eventId);
}

addEventListener('online', sendWaiting);
