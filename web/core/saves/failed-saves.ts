import { FAILED_SAVES_KEY } from '../storage/company-copies.ts';
import { readForTab, readStored } from '../storage/storage.ts';
import { isInDoubt, isSameRequest, isStored, SAME_SAVE_FOR_MS, type Write } from './write.ts';

export interface FailedSave {
  writes: Write[];
  at: number;
}

/** What tells whether a later write ends a failed one. */
interface Trace extends Pick<Write, 'address' | 'adds' | 'updates'> {
  /** Those that it names. */
  records: string[];
}

/** A press that goes on. */
export interface Running {
  made: Write[];
}

/**
 * Saves that failed, for whoever closes the form, or presses a row's button, and asks for the same again. So are those that
 * the screen calls done although a reply was lost, as a meeting is postponed without its notice.
 */
let failedSaves: FailedSave[] = [];

export function rememberFailed(writes: Write[]): void {
  failedSaves.push({ writes, at: Date.now() });
}

/** The writes of the failed save that begins as this one does, or that has it in doubt. */
export function takeFailed(fresh: Write): Write[] {
  failedSaves = failedSaves.filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS);
  for (const { writes } of failedSaves) {
    const place = writes.findIndex((write, index) => (index === 0 || isInDoubt(write)) && isSameRequest(write, fresh));
    if (place >= 0) return writes.slice(place);
  }
  return [];
}

export const pathOf = (address: string) => address.replace(/\?.*/, '');

/** The records that a request names, in its path and its body. */
export function namedIn(write: Write): string[] {
  const parts = pathOf(write.address).split('/').slice(3);
  const fields = write.content.matchAll(/(?:"i|(?<!tenant)I)d\\":\\"([^\\]+)/g);
  return [...parts.filter((part) => /[^a-z-]/.test(part)), ...Array.from(fields, ([, id = '']) => id)];
}

const placeOf = (path: string) => path.slice(0, path.lastIndexOf('/') + 1);

/** What a form has added stays the same save until one of its kind is changed or taken away. */
function isAnother(added: string, later: Write): boolean {
  const [path, laterPath] = [pathOf(added), pathOf(later.address)];
  const place = placeOf(path);
  const takesBack = later.updates && later.init.method === 'POST' && laterPath.startsWith(place);
  return !later.adds && (takesBack || laterPath.includes(`${path.slice(place.length - 1)}/`));
}

/** Anything else does until something is stored of the same records: pause, resume, pause must pause again. */
export function isOvertaken(failed: Trace, later: Write): boolean {
  if (failed.adds) return isAnother(failed.address, later);
  const [fewer = [], more = []] = [failed.records, namedIn(later)].sort((one, other) => one.length - other.length);
  if (fewer.length > 0) return fewer.every((id) => more.includes(id));
  // Who has clocked in and out may clock in again, but another message says nothing of the one before.
  const [path, laterPath] = [pathOf(failed.address), pathOf(later.address)];
  return more.length === 0 && laterPath.startsWith(placeOf(path)) && (failed.updates || path !== laterPath);
}

export function forgetOvertaken(made: Write[]): void {
  const stored = made.filter(isStored);
  const stands = (write: Write) => !stored.some((later) => isOvertaken({ ...write, records: namedIn(write) }, later));
  failedSaves = failedSaves
    .filter(({ writes }) => !writes.some((write) => made.includes(write)))
    .map(({ writes, at }) => ({ writes: writes.filter(stands), at }));
}

/** A page takes up what closed ones had left by then. */
export const pageBegan = Date.now();

const hasKept = () => Boolean(readForTab(FAILED_SAVES_KEY) ?? readStored(FAILED_SAVES_KEY));

let keeper: typeof import('./kept-saves.ts') | undefined;
export const loadKeeper = async () => (keeper ??= await import('./kept-saves.ts').catch(() => undefined));
if (hasKept()) void loadKeeper();

/** The earlier try of `fresh`, on a page that was reloaded or closed. */
export const recallKept = async (fresh: Write): Promise<Write[]> =>
  (hasKept() && (await (await loadKeeper())?.recall(fresh))) || [];

/** For the next page: what has failed, and what is `running` without an answer, which a reload cuts off. */
export const keepFailed = (running: Running[], made: Write[] = []) => keeper?.keep(failedSaves, running, made);

export async function keepUnderway(write: Write, running: Running[]): Promise<void> {
  await (await loadKeeper())?.prepare(write);
  keepFailed(running);
}
