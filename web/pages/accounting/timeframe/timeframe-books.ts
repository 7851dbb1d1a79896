import { computed, effect, untracked, type ReadonlySignal } from '@preact/signals';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import type { Result } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { snapshotResult, loadDataForRange } from '#features/financial-data/snapshot.ts';
import { booksVersion } from '../accounting-api.ts';
import { activeRange } from './timeframe.ts';

/** Each timeframe gets a resource of its own, so that one period's figures never stand under another's name. */
export function timeframeResource<Data>(
  read: (range: Period | undefined) => Promise<Result<Data>>,
): ReadonlySignal<Resource<Data>> {
  const current = computed(() => {
    const range = activeRange.value;
    return createResource(() => read(range));
  });
  effect(() => {
    if (booksVersion.value > 0) untracked(() => current.value.invalidate());
  });
  return current;
}

/** The statements of the timeframe. All time has no year before it to compare with. */
export const timeframeBooks = timeframeResource(async (range) => {
  const snapshot = await loadDataForRange(range ?? ALL_TIME);
  return snapshotResult(range ? snapshot : { ...snapshot, profitLossPrior: null, balanceSheetPrior: null });
});
