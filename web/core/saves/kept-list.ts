import { draftAuthor } from '../drafts/draft-store.ts';
import { isPageOpen, lockPage, thisPage } from '../drafts/page-lock.ts';
import { isPublicPage } from '../session/session-check.ts';
import { readForTab, readStored, writeForTab, writeStored } from '../storage/storage.ts';
import { pageBegan } from './failed-saves.ts';
import { SAME_SAVE_FOR_MS } from './write.ts';

/** What got no answer. Its draft outlasts the page, and is still the same then. */
export interface Kept {
  key: string;
  /** Of its content. */
  prints: string[];
  at: number;
  author: string;
  /** The page that is at it. */
  page?: string;
}

export const recentIn = <One extends Kept>(text: string | null): One[] =>
  JSON.parse(text ?? '[]').filter(({ at }: One) => Date.now() - at < SAME_SAVE_FOR_MS);

/** They lie where the drafts do: on the device for their author, or, on a page for everybody, in this tab alone. */
export const readKept = <One extends Kept>(list: string) =>
  recentIn<One>(isPublicPage() ? readForTab(list) : readStored(list));

export function writeKept(list: string, all: Kept[]): void {
  const write = isPublicPage() ? writeForTab : writeStored;
  write(list, all.length > 0 ? JSON.stringify(all) : null);
}

/** Salted with the key, so that equal contents leave different prints. */
export function printsOf(contents: string[], key: string): Promise<string[]> {
  const print = async (text: string) =>
    new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(key + text))).join();
  return Promise.all(contents.map(print));
}

/** By a page that was there before this one. */
export const isFormer = ({ author, page, at }: Kept) =>
  author === draftAuthor() && page !== thisPage && at <= pageBegan;

/** What another open tab is at may be equal, and is another one all the same. */
const isClosed = async (page?: string) => !page || !(await isPageOpen(page));

/** What a closed page has left of the same content. It is this page's from now on. */
export async function takeOver<One extends Kept>(
  list: string,
  contents: string[],
  isAlike: (one: One) => boolean = () => true,
): Promise<One | undefined> {
  for (const one of readKept<One>(list).filter((former) => isAlike(former) && isFormer(former))) {
    const prints = await printsOf(contents, one.key);
    if (!prints.some((print) => one.prints.includes(print)) || !(await isClosed(one.page))) continue;
    const all = readKept<One>(list);
    const found = all.find(({ key, page }) => key === one.key && page === one.page);
    if (!found) continue;
    Object.assign(found, { page: thisPage, prints });
    lockPage();
    writeKept(list, all);
    return found;
  }
  return undefined;
}
