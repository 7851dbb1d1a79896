import { SANDBOX_RATES } from '#server/outside/central-bank.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** Shillings for one unit of a currency, for postings that bring no rate of their own. */
export function shillingsPerUnit(_context: TenantContext, currencyCode: string): number {
  return SANDBOX_RATES[currencyCode] ?? 1;
}
