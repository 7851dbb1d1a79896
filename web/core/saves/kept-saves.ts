import { draftAuthor } from '../drafts/draft-store.ts';
import { isPageOpen, lockPage, thisPage } from '../drafts/page-lock.ts';
import { isPublicPage } from '../session/session-check.ts';
import { FAILED_SAVES_KEY } from '../storage/company-copies.ts';
import { readForTab, readStored, writeForTab, writeStored } from '../storage/storage.ts';
import { type FailedSave, isOvertaken, namedIn, pageBegan, pathOf, type Running } from './failed-saves.ts';
import { isInDoubt, isStored, KEY_HEADER, SAME_SAVE_FOR_MS, type Write } from './write.ts';

/** What was added or sent without an answer. Its draft outlasts the page, and is still the same save then. */
interface KeptWrite {
  address: string;
  key: string;
  prints: string[];
  at: number;
  /** Of what only sends: the records that it names. */
  records?: string[] | undefined;
  author: string;
  /** The page that is at it. */
  page?: string;
}

const recentIn = (text: string | null): KeptWrite[] =>
  JSON.parse(text ?? '[]').filter(({ at }: KeptWrite) => Date.now() - at < SAME_SAVE_FOR_MS);

/** They lie where the drafts do: on the device for their author, or, on a page for everybody, in this tab alone. */
const [readText, writeText] = isPublicPage() ? [readForTab, writeForTab] : [readStored, writeStored];
const readKept = () => recentIn(readText(FAILED_SAVES_KEY));
const writeKept = (all: KeptWrite[]) => writeText(FAILED_SAVES_KEY, all.length > 0 ? JSON.stringify(all) : null);

if (!isPublicPage()) {
  // An older release kept them in the tab, without an author.
  const former = recentIn(readForTab(FAILED_SAVES_KEY)).filter(({ author }) => !author);
  writeForTab(FAILED_SAVES_KEY, null);
  writeKept([...readKept(), ...former.map((one) => ({ ...one, author: draftAuthor() }))]);
}

/** By a page that was there before this one. */
const isFormer = ({ author, page, at }: KeptWrite) => author === draftAuthor() && page !== thisPage && at <= pageBegan;

/** What another open tab is at may be equal, and is another save all the same. */
const isClosed = async (page?: string) => !page || !(await isPageOpen(page));

const printed = new WeakMap<Write, string[]>();

/** Salted with the key, so that equal contents leave different prints. */
function printsOf({ content, timeless }: Write, key: string): Promise<string[]> {
  const print = async (text: string) =>
    new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(key + text))).join();
  return Promise.all([content, timeless].map(print));
}

const keyOf = ({ init }: Write) => init.headers[KEY_HEADER] ?? '';

/** Even the print of a short secret would give it away to whoever tries them all. */
const HOLDS_SECRET = /(?:password|pin|secret)\\*":/i;

/** Before `keep` can keep it. A page without encryption keeps nothing. */
export async function prepare(write: Write): Promise<void> {
  if (HOLDS_SECRET.test(write.content)) return;
  lockPage();
  printed.set(write, await printsOf(write, keyOf(write)).catch(() => []));
}

/** At once, since the page may go as soon as a save has ended. */
export function keep(failed: FailedSave[], running: Running[], made: Write[]): void {
  const isUndone = ({ address, records }: KeptWrite) => {
    const trace = { address, adds: !records, updates: false, records: records ?? [] };
    return made.some((later) => isStored(later) && isOvertaken(trace, later));
  };
  const others = readKept().filter((one) => one.page !== thisPage && !(isFormer(one) && isUndone(one)));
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
  writeKept([...others, ...kept]);
}

/** The earlier try of `fresh`, with its key. */
export async function recall(fresh: Write): Promise<Write[]> {
  // After a long sending, there may be many.
  const isAlike = (one: KeptWrite) => pathOf(one.address) === pathOf(fresh.address) && isFormer(one);
  for (const one of readKept().filter(isAlike)) {
    const prints = await printsOf(fresh, one.key);
    if (!prints.some((print) => one.prints.includes(print)) || !(await isClosed(one.page))) continue;
    const all = readKept();
    const found = all.find(({ key, page }) => key === one.key && page === one.page);
    if (!found) continue;
    found.page = thisPage;
    lockPage();
    writeKept(all);
    const headers = { ...fresh.init.headers, [KEY_HEADER]: one.key };
    const earlier = { ...fresh, init: { ...fresh.init, headers }, hasLeft: true };
    printed.set(earlier, prints);
    return [earlier];
  }
  return [];
}
