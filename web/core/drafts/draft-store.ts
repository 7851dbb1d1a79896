import { isPublicPage } from '../session/session-check.ts';
import { actor, tenantId } from '../session/session-store.ts';
import { readForTab, readStored, writeForTab, writeStored } from '../storage/storage.ts';
import { keptOnPage } from '../unsaved-work.ts';
import { randomUuid } from '../uuid.ts';
import { isPageOpen, lockPage, thisPage } from './page-lock.ts';

/** Followed by the author and the draft's name. */
const KEY_PREFIX = 'vexla-draft:';

/** A draft in storage, with its value as JSON. */
export interface StoredDraft {
  id: string;
  value: string;
  /** The page that writes it, as in `page-lock.ts`. Absent once its form was closed. */
  page?: string | undefined;
}

export interface DraftStore<Value> {
  /** What this tab wrote last, else what another tab or an earlier visit has left. */
  read(): Value | undefined;
  /** Takes the place of what was read or written before. Nothing removes that. What other tabs wrote stays. */
  write(value: Value | undefined): void;
  /** Leaves what was read to the tab that is still writing it. Answers whether there is one. */
  leaveToWriter(): Promise<boolean>;
  /** The form is closed: its draft waits for the next one, in whichever tab. */
  close(): void;
  /**
   * Calls back once another tab has gone on with this draft, or sent it. With `isOnlyOne`, also once another tab has
   * begun one while this one has none.
   */
  onTaken(callback: () => void, isOnlyOne?: boolean): void;
}

let lastMember = '';

/** A session that ends in the middle of a sentence does not change whose sentence it is. */
export function draftAuthor(): string {
  const userId = actor.peek()?.userId;
  if (userId) lastMember = `${tenantId()}:${userId}`;
  return lastMember;
}

/** Where a draft lies: on the device for its author in this company, or, on a page for everybody, in this tab alone. */
export function draftKey(name: string, author = isPublicPage() ? '' : draftAuthor()): string {
  return `${KEY_PREFIX}${author}:${name}`;
}

/** Storage is full or blocked, so the page must ask before it goes. */
const unkept = new Set<string>();
keptOnPage.add(() => unkept.size > 0);

const isForTab = (key: string) => key.startsWith(`${KEY_PREFIX}:`);

function draftsIn(stored: string | null): StoredDraft[] {
  try {
    const drafts: unknown = JSON.parse(stored ?? '[]');
    return Array.isArray(drafts) ? drafts : [];
  } catch {
    return [];
  }
}

/** All that tabs and visits have left under one key. Read it afresh for each change, since other tabs write there too. */
export const storedDrafts = (key: string) => draftsIn(isForTab(key) ? readForTab(key) : readStored(key));

export function storeDrafts(key: string, drafts: StoredDraft[]): void {
  const write = isForTab(key) ? writeForTab : writeStored;
  if (write(key, drafts.length > 0 ? JSON.stringify(drafts) : null)) unkept.delete(key);
  else unkept.add(key);
}

/** Brings what was kept under a name of before to the one that it now has. */
export function renameDraft(former: string, name: string): void {
  const drafts = former === name ? [] : storedDrafts(draftKey(former));
  if (drafts.length === 0) return;
  storeDrafts(draftKey(name), [...storedDrafts(draftKey(name)), ...drafts]);
  storeDrafts(draftKey(former), []);
}

export function openDraft<Value>(key: string): DraftStore<Value> {
  const tabKey = `${key}:last`;
  /** What lies in this tab alone is nobody else's. */
  const writer = isForTab(key) ? undefined : thisPage;
  /** Each write has a new id, so a draft that another tab has gone on with is never taken for this one. */
  let own: StoredDraft | undefined;
  /** What came to be written while another tab was asked for. */
  let held: { value: Value | undefined } | undefined;
  let isAsking = false;

  function markWriter(page?: string) {
    const drafts = storedDrafts(key);
    const stored = drafts.find(({ id }) => id === own?.id);
    if (!own || !stored || stored.page === page) return;
    own.page = stored.page = page;
    storeDrafts(key, drafts);
  }

  const store: DraftStore<Value> = {
    read() {
      const drafts = storedDrafts(key);
      const lastOfTab = readForTab(tabKey);
      own = drafts.find(({ id }) => id === lastOfTab) ?? drafts.at(-1);
      return own && JSON.parse(own.value);
    },
    write(value) {
      if (isAsking) return void (held = { value });
      const text = JSON.stringify(value);
      if (text === own?.value) return;
      const others = storedDrafts(key).filter(({ id }) => id !== own?.id);
      own = text === undefined ? undefined : { id: randomUuid(), value: text, page: writer };
      if (own && writer) lockPage();
      storeDrafts(key, own ? [...others, own] : others);
      writeForTab(tabKey, own?.id ?? null);
    },
    async leaveToWriter() {
      if (!own || !writer || own.page === writer) return false;
      isAsking = true;
      const hasWriter = own.page !== undefined && (await isPageOpen(own.page));
      isAsking = false;
      if (hasWriter) own = undefined;
      else if (held) store.write(held.value);
      else if (own.id === readForTab(tabKey)) {
        // It was written here before the page was loaded again.
        markWriter(writer);
        lockPage();
      }
      held = undefined;
      return hasWriter;
    },
    close() {
      if (own?.page === thisPage) markWriter();
    },
    onTaken(callback, isOnlyOne) {
      globalThis.addEventListener?.('storage', (event) => {
        if (event.key !== key) return;
        const drafts = draftsIn(event.newValue);
        if (own ? !drafts.some(({ id }) => id === own?.id) : isOnlyOne && drafts.length > 0) callback();
      });
    },
  };
  return store;
}
