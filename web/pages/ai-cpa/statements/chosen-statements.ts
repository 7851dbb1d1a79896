/*
 * Keeps the chosen year and periods in one signal and derives from it the server reads behind the
 * statements and headline figures. A panel's period is settled in steps: the year, the periods
 * which that year offers, then the one whose value was chosen. Writing a new object to choices is
 * what makes new resources; changing the old one in place would go unnoticed.
 */
import { computed, signal } from '@preact/signals';
import { addDays, today } from '#contract/calendar-day.ts';
import { createResource } from '#core/requests/resource.ts';
import { currentFiscalYear, previousFiscalYear } from '#core/time/fiscal-year.ts';
import {
  fetchBalanceSheet,
  fetchCashFlow,
  fetchExecutiveDashboard,
  fetchProfitAndLoss,
  fetchTrialBalance,
  readEveryBranch,
} from '#features/financial-data/statement-requests.ts';
import { fetchYearTrialBalance, upTo } from '#features/financial-data/year-trial-balance.ts';
import { asAtChoices, rangeChoices, type PeriodChoice } from './period-choices.ts';

readEveryBranch();

export type Panel = 'pl' | 'bs' | 'cf' | 'tb';

type Choices = { year: 'current' | 'previous' } & Partial<Record<Panel, string>>;

/** A panel without a choice shows its default period. */
export const choices = signal<Choices>({ year: 'current' });

export function fiscalYear({ year } = choices.value) {
  return year === 'current' ? currentFiscalYear() : previousFiscalYear();
}

export function periodChoices(panel: Panel, chosen = choices.value) {
  return (panel === 'pl' || panel === 'cf' ? rangeChoices : asAtChoices)(fiscalYear(chosen), today());
}

export function periodOf(panel: Panel, chosen = choices.value): PeriodChoice {
  const offered = periodChoices(panel, chosen);
  // A stored value that the year does not offer also falls back to the default: 'ytd' under a year
  // that has ended gives the full year.
  return offered.find(({ value }) => value === chosen[panel]) ?? offered[0];
}

/**
 * The year is not read in the body: passing it makes the computed below depend on it. The loaders
 * keep hold of chosen, so one that runs late still asks for the periods its resources were made
 * for.
 */
function resourcesOf(chosen: Choices, _year: ReturnType<typeof fiscalYear>) {
  const query = (panel: Panel) => {
    const { start, end } = periodOf(panel, chosen);
    return { periodStart: start, periodEnd: end };
  };
  return {
    profitLoss: createResource(() => fetchProfitAndLoss(undefined, query('pl'))),
    balanceSheet: createResource(() => fetchBalanceSheet(undefined, query('bs'))),
    cashFlow: createResource(() => fetchCashFlow(undefined, query('cf'))),
    trialBalance: createResource(() => fetchYearTrialBalance(periodOf('tb', chosen).end)),
    /** What the books held before the year. */
    eve: createResource(() => fetchTrialBalance(upTo(addDays(fiscalYear(chosen).start, -1)))),
    trend: createResource(() => fetchExecutiveDashboard(periodOf('bs', chosen))),
  };
}

/**
 * Fresh resources for each choice, and once the company's own year is known, so that a late reply can never stand
 * under another period's name.
 */
export const statements = computed(() => resourcesOf(choices.value, fiscalYear()));
