import { useFresh } from '#core/requests/resource.ts';
import { fetchTrialBalance } from '#features/financial-data/statement-requests.ts';
import { booksResource } from '../accounting-api.ts';

const FRESH_FOR_MS = 15_000;

const balances = booksResource(() => fetchTrialBalance());

/** The rows of today's trial balance; none while it loads, and for whoever may not read it. */
export function useBalances(maxAgeMs = FRESH_FOR_MS) {
  useFresh(balances, maxAgeMs);
  return balances.data?.rows ?? [];
}
