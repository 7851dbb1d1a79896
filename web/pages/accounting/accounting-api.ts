import { type ReadonlySignal, signal } from '@preact/signals';
import { announceChanges, follow, onChanges } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import type { Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { invalidateCache } from '#features/financial-data/cached-since.ts';

const BOOKS = '/accounting';
const writes = signal(0);

onChanges([BOOKS], () => {
  invalidateCache();
  writes.value += 1;
});

/** Goes up after every write to the books. */
export const booksVersion: ReadonlySignal<number> = writes;

/** For a write that changes the books from outside `/accounting/`, as receiving a purchase order does. */
export function announceBooksChanged(): void {
  announceChanges(BOOKS);
}

const usual = { supplies: () => ({ tenantId: tenantId() }), retryReadsAfterMs: 1500, mayBeEmpty: true };

/** The page's requests. A read that fails while the server restarts is tried once more; a write never is. */
export const accountingData = createModuleData({
  ...usual,
  // A quote changes nothing.
  changes: { '/accounting/contract-sales/quote': [] },
});

/** For the requests that name the company in the query of a write, too. */
export const accountingInQuery = createModuleData({ ...usual, alwaysInQuery: true });

/** A page-wide resource that follows the books. */
export function booksResource<Data>(read: () => Promise<Result<Data>>): Resource<Data> {
  return follow(createResource(read), BOOKS);
}
