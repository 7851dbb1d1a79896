import { draftAuthor } from '../drafts/draft-store.ts';
import { lockPage, thisPage } from '../drafts/page-lock.ts';
import { isPublicPage } from '../session/session-check.ts';
import { FAILED_SAVES_KEY } from '../storage/company-copies.ts';
import { readForTab, writeForTab } from '../storage/storage.ts';
import { type FailedSave, isOvertaken, namedIn, pathOf, type Running } from './failed-saves.ts';
import { isFormer, type Kept, printsOf, readKept, recentIn, takeOver, writeKept } from './kept-list.ts';
import { isInDoubt, isStored, KEY_HEADER, type Write } from './write.ts';

/** What was added or sent. */
interface KeptWrite extends Kept {
  address: string;
  /** Of what only sends: the records that it names. */
  records?: string[] | undefined;
}

if (!isPublicPage()) {
  // An older release kept them in the tab, without an author.
  const former = recentIn(readForTab(FAILED_SAVES_KEY)).filter(({ author }) => !author);
  writeForTab(FAILED_SAVES_KEY, null);
  writeKept(FAILED_SAVES_KEY, [
    ...readKept(FAILED_SAVES_KEY),
    ...former.map((one) => ({ ...one, author: draftAuthor() })),
  ]);
}

const printed = new WeakMap<Write, string[]>();

const keyOf = ({ init }: Write) => init.headers[KEY_HEADER] ?? '';

/** Even the print of a short secret would give it away to whoever tries them all. */
const HOLDS_SECRET = /(?:password|pin|secret)\\*":/i;

/** Before `keep` can keep it. A page without encryption keeps nothing. */
export async function prepare(write: Write): Promise<void> {
  if (HOLDS_SECRET.test(write.content)) return;
  lockPage();
  printed.set(write, await printsOf([write.content, write.timeless], keyOf(write)).catch(() => []));
}

/** At once, since the page may go as soon as a save has ended. */
export function keep(failed: FailedSave[], running: Running[], made: Write[]): void {
  const isUndone = ({ address, records }: KeptWrite) => {
    const trace = { address, adds: !records, updates: false, records: records ?? [] };
    return made.some((later) => isStored(later) && isOvertaken(trace, later));
  };
  const others = readKept<KeptWrite>(FAILED_SAVES_KEY).filter(
    (one) => one.page !== thisPage && !(isFormer(one) && isUndone(one)),
  );
  const cutOff = running.filter((press) => press.made.some(isInDoubt));
  const saves = [...failed, ...cutOff.map((press) => ({ writes: press.made, at: Date.now() }))];
  const writes = saves.flatMap((save) => save.writes.map((write) => ({ write, at: save.at })));
  const kept = writes.flatMap(({ write, at }): KeptWrite[] => {
    const prints = printed.get(write) ?? [];
    if (prints.length === 0 || write.fate === 'refused') return [];
    const { address } = write;
    const records = write.adds ? undefined : namedIn(write);
    return [{ address, key: keyOf(write), prints, at, records, author: draftAuthor(), page: thisPage }];
  });
  writeKept(FAILED_SAVES_KEY, [...others, ...kept]);
}

/** The earlier try of `fresh`, with its key. */
export async function recall(fresh: Write): Promise<Write[]> {
  // After a long sending, there may be many.
  const isAlike = ({ address }: KeptWrite) => pathOf(address) === pathOf(fresh.address);
  const found = await takeOver(FAILED_SAVES_KEY, [fresh.content, fresh.timeless], isAlike);
  if (!found) return [];
  const headers = { ...fresh.init.headers, [KEY_HEADER]: found.key };
  const earlier = { ...fresh, init: { ...fresh.init, headers }, hasLeft: true };
  printed.set(earlier, found.prints);
  return [earlier];
}
