import { computed, signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { createResource } from '#core/requests/resource.ts';
import { currentFiscalYear, previousFiscalYear } from '#core/time/fiscal-year.ts';
import { snapshotResult, loadDataForRange } from '#features/financial-data/snapshot.ts';
import { fetchExecutiveDashboard } from '#features/financial-data/statement-requests.ts';

export const chosenYear = signal<'current' | 'previous'>('current');

export function fiscalYear() {
  return chosenYear.value === 'current' ? currentFiscalYear() : previousFiscalYear();
}

/** The current year runs only to today. */
export function reportingPeriod(): Period {
  const { start, end } = fiscalYear();
  return { start, end: chosenYear.value === 'current' ? today() : end };
}

function resourcesOf(_year: ReturnType<typeof fiscalYear>) {
  return {
    books: createResource(() => loadDataForRange(reportingPeriod()).then(snapshotResult)),
    executive: createResource(() => fetchExecutiveDashboard(reportingPeriod())),
  };
}

/**
 * Fresh resources for each choice, and once the company's own year is known, so that one year's figures never stand
 * under another's name.
 */
export const yearFigures = computed(() => resourcesOf(fiscalYear()));
