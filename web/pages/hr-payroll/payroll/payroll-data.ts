/*
 * Keeps the list of payroll runs and the statutory defaults, fetches single runs, and derives
 * names, gross pay and badges from a run. `formerRun` and `processedText` read the list as it is
 * in memory and don't load it, so until it is there they find nothing.
 */
import { LEGAL_DEFAULTS, type StatutoryDefaults } from '#contract/hr-payroll/pay-rules.ts';
import type { ServedDefaults } from '#contract/hr-payroll/payroll-requests.ts';
import type { ServedRun } from '#contract/hr-payroll/payroll-run.ts';
import { roundMoney, toAmount } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runStatuses } from '#features/hr/terms.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

/** Newest first. */
export const payrollRuns = hrData.list('GET /hr-payroll/payroll-runs', 'payrollRuns?');

export const statutoryDefaults = hrData.resource('GET /hr-payroll/statutory/defaults');

/** The rates that a run uses: the legal one where the company has left its own empty. */
export function ratesInForce(stored: ServedDefaults): StatutoryDefaults {
  // `??` lets a stored rate of 0 stand; only a missing one gives way to the legal rate.
  return {
    nssfEmployeeRate: stored.nssfEmployeeRate ?? LEGAL_DEFAULTS.nssfEmployeeRate,
    nssfEmployerRate: stored.nssfEmployerRate ?? LEGAL_DEFAULTS.nssfEmployerRate,
    sdlRate: stored.sdlRate ?? LEGAL_DEFAULTS.sdlRate,
    wcfRate: stored.wcfRate ?? LEGAL_DEFAULTS.wcfRate,
    nssfEmployeeShare: stored.nssfEmployeeShare === 'not_withheld' ? 'not_withheld' : 'withheld',
  };
}

export const loadRun = (payrollRunId: string) =>
  hrData.call('GET /hr-payroll/payroll-runs/:payrollRunId', { params: { payrollRunId }, bare: true });

/** The paid run that this one replaces. */
export const formerRun = ({ periodStart }: ServedRun) =>
  payrollRuns.data?.find((run) => run.status === 'cancelled' && run.payDate && run.periodStart === periodStart);

/** Says of days that are corrected late which months no longer follow them. Empty where none does. */
export function processedText(firstDay: string, lastDay = firstDay): string {
  const runs = payrollRuns.data?.filter(({ status, periodStart = '' }) => {
    // Months compare as text such as '2025-12', which sorts in order of time. A run without a
    // start gives '' and falls before the range.
    const month = periodStart.slice(0, 7);
    const isProcessed = status !== 'draft' && status !== 'cancelled';
    return isProcessed && month >= firstDay.slice(0, 7) && month <= lastDay.slice(0, 7);
  });
  if (!runs?.length) return '';
  // The list is newest first, so it is turned round to name the earliest month first.
  const months = runs.map(runName).toReversed().join(', ');
  return lang(
    `Payroll is already processed for ${months}. For this to count, cancel that run and prepare it again.`,
    `Mishahara ya ${months} imeshathibitishwa. Ili hili lihesabiwe, ghairi mzunguko huo na uuandae upya.`,
  );
}

/**
 * Net pay of 500,000 and deductions of 80,000 give 580,000.
 */
export const grossOf = ({ totalNetPay, totalDeductions }: ServedRun) =>
  roundMoney(toAmount(totalNetPay) + toAmount(totalDeductions));

export function runName({ periodStart, payrollRunNumber }: ServedRun): string {
  return formatMonth(periodStart ?? '') || payrollRunNumber || '—';
}

/**
 * A run is still 'processed' while it is paid in part, so its paid amount has to tell it from one
 * that is not paid at all.
 */
export function runLook({ status, paidAmount }: ServedRun): BadgeLook {
  return status === 'processed' && toAmount(paidAmount) > 0
    ? { label: lang('Partly paid', 'Imelipwa sehemu'), tone: 'info' }
    : runStatuses.look(status);
}
