import type { TenantContext } from '../context.ts';
import { refuse } from '../refuse.ts';
import { definedCollections } from '../store/collection.ts';

/**
 * Refuses a write that was worked out from an older state than the stored one. Its `x-record-version` holds the
 * `updatedAt` that the page has read, or `none` where nothing was stored.
 */
export function requireVersion(request: Request, stored: readonly (string | null | undefined)[]): void {
  const read = request.headers.get('x-record-version');
  if (!read || stored.length === 0 || stored.some((version) => (version || 'none') === read)) return;
  refuse(409, 'outdated', [
    'Somebody else has changed this meanwhile. Open it again to see what it says now.',
    'Mtu mwingine amebadilisha hii wakati huo huo. Ifungue tena uone ilivyo sasa.',
  ]);
}

/** The same for whichever record the address ends with: `/accounting/customers/:customerId`. */
export function requireRecordVersion({ db, tenantId }: Pick<TenantContext, 'db' | 'tenantId'>, request: Request): void {
  if (!request.headers.has('x-record-version')) return;
  const id = decodeURIComponent(new URL(request.url).pathname.split('/').at(-1) ?? '');
  const names = JSON.stringify(definedCollections().map(({ name }) => name));
  // Some ids stand in several collections, such as a customer's own prices.
  const records = db.all<{ updatedAt: string }>(
    `SELECT json_extract(data, '$.updatedAt') AS updatedAt FROM records
     WHERE collection IN (SELECT value FROM json_each(?)) AND tenant_id = ? AND id = ?`,
    names,
    tenantId,
    id,
  );
  const versions = records.map(({ updatedAt }) => updatedAt);
  requireVersion(request, versions);
}
