import { effect, type ReadonlySignal, signal, untracked } from '@preact/signals';
import { createApi, type Result } from '#core/request.ts';
import { createResource, type Resource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { invalidateCache } from '#features/financial-data/snapshot.ts';

const writes = signal(0);
let bulkRuns = 0;

/** Goes up after every write to the books. */
export const booksVersion: ReadonlySignal<number> = writes;

/** For a write that changes the books from outside `/accounting/`, as receiving a purchase order does. */
export function announceBooksChanged(): void {
  invalidateCache();
  if (bulkRuns === 0) writes.value += 1;
}

/** The page's requests. A read that fails while the server restarts is tried once more; a write never is. */
export const accountingApi = createApi({
  query: () => ({ tenantId: tenantId() }),
  retryReadsAfterMs: 1500,
  afterWrite: (path) => path.startsWith('/accounting/') && announceBooksChanged(),
});

/** Lets any write to the books outdate a resource, so that no action has to name what it must reload. */
export function followBooks<Data>(resource: Resource<Data>): Resource<Data> {
  effect(() => {
    if (writes.value > 0) untracked(resource.invalidate);
  });
  return resource;
}

/** A page-wide resource that follows the books. */
export function booksResource<Data>(read: () => Promise<Result<Data>>): Resource<Data> {
  return followBooks(createResource(read));
}

/** Reloads the lists once, after all the writes of a bulk action. */
export async function writeInBulk<Outcome>(run: () => Promise<Outcome>): Promise<Outcome> {
  bulkRuns += 1;
  try {
    return await run();
  } finally {
    bulkRuns -= 1;
    announceBooksChanged();
  }
}
