/*
 * Holds the state of the contact list: its filters and page, the selected ids, and the page of
 * contacts loaded for them. A change to the listing invalidates the contact page, which then reads
 * the listing again for its query. Bulk actions take their ids as an argument, so the selection is
 * not tied to the page on show.
 */
import { effect, signal } from '@preact/signals';
import { type ContactAction, MOST_IDS_AT_ONCE, PAGE_ALL } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { follow, writeInBulk } from '#core/requests/changes.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { bulkData, signed } from '../bulk-data.ts';
import { BULK_WORDS } from '../words.ts';

const PAGE_SIZE_KEY = 'bulksms.pageSize';

/**
 * A missing or non-numeric stored size falls back to 20, "50" gives 50, and "all" is translated to
 * the contract's own value.
 */
const storedSize = readStored(PAGE_SIZE_KEY);

export const listing = signal({
  limit: storedSize === 'all' ? PAGE_ALL : Number(storedSize) || 20,
  offset: 0,
  q: '',
  groupId: '',
  status: '',
});

/** It may hold contacts of other pages. */
export const selected = signal<ReadonlySet<string>>(new Set());

/**
 * Peeking reads the listing without subscribing; reloading on a change is left to the effect
 * below.
 */
export const contactPage = follow(
  createResource(() => bulkData.call('GET /solvane/bulk/contacts', { query: listing.peek() })),
  '/solvane/bulk/contacts',
);

effect(() => listing.value && contactPage.invalidate());

export function select(ids: readonly string[], isSelected: boolean): void {
  // A new set is needed because a signal does not notice changes made inside the same object.
  const next = new Set(selected.value);
  for (const id of ids) next[isSelected ? 'add' : 'delete'](id);
  selected.value = next;
}

/** Any change but of the page goes back to the first page. */
export function relist(changes: Partial<typeof listing.value>): void {
  if (changes.groupId !== undefined) selected.value = new Set();
  if (changes.limit) writeStored(PAGE_SIZE_KEY, changes.limit === PAGE_ALL ? 'all' : String(changes.limit));
  // The spread order matters: a given offset of 40 replaces the 0, while a change of search text
  // alone keeps it.
  listing.value = { ...listing.value, offset: 0, ...changes };
}

/** One chunk after another; the first that fails ends the run. */
export function actOnContacts(
  action: ContactAction,
  ids: readonly string[],
  groupIds: string[] = [],
): Promise<Result<string>> {
  return writeInBulk(async () => {
    let affected = 0;
    // An empty id list sends no request and reports 0 affected.
    for (let start = 0; start < ids.length; start += MOST_IDS_AT_ONCE) {
      const reply = await bulkData.call('POST /solvane/bulk/contacts/bulk', {
        body: signed({ action, ids: ids.slice(start, start + MOST_IDS_AT_ONCE), groupIds }),
      });
      if (!reply.ok) return reply;
      affected += reply.data.affected ?? 0;
    }
    return succeed(`${affected} · ${action === 'delete' ? BULK_WORDS.deleted() : lang('Updated', 'Imesasishwa')}`);
  });
}
