import type { TenantContext } from '#server/platform/context.ts';

/** Shillings for one unit of a currency, for postings that bring no rate of their own. */
export function shillingsPerUnit(_context: TenantContext, currencyCode: string): number {
  return currencyCode === 'USD' ? 2850 : 1;
}
