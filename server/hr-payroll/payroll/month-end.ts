/*
 * Prepares the draft payroll of a month once its last day is reached, if the company has switched
 * this on, and tells the employer. A stored month marks how far the work has got, so repeated
 * calls look at a month once until the settings are saved again.
 */
import { addDays, addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import type { PayrollSettings } from '#contract/hr-payroll/hr-settings.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { announceMonthEndRun } from './payroll-messages.ts';
import { createRun, employeesToPay, runOfMonth } from './payroll-runs.ts';

/** `nextMonth` is the first month that has not been looked at yet. */
const schedule = defineCompanyValue(
  'hr-payroll-settings',
  { monthEndAutoRun: false, nextMonth: '' },
  { module: 'hr_payroll' },
);

export function readPayrollSettings(context: TenantContext): PayrollSettings {
  return { monthEndAutoRun: schedule.read(context).monthEndAutoRun };
}

export function savePayrollSettings(context: TenantContext, { monthEndAutoRun }: PayrollSettings): PayrollSettings {
  // Starts at the current month, so turning the switch on does not prepare earlier months.
  schedule.merge(context, { monthEndAutoRun, nextMonth: today().slice(0, 7) });
  return { monthEndAutoRun };
}

/** From a month's last day on. A server that was off then catches up when it starts. */
export function prepareMonthEndRun(context: TenantContext): void {
  const { monthEndAutoRun, nextMonth } = schedule.read(context);
  // On 31 March this is 1 April and `month` is March; on 30 March it is 1 March and `month` is
  // February.
  const firstOpenDay = startOfMonth(addDays(today(), 1));
  const month = addMonths(firstOpenDay, -1).slice(0, 7);
  if (!monthEndAutoRun || month < nextMonth) return;

  // Moved on before the checks below, so a draft that is cancelled later is not prepared again.
  schedule.merge(context, { nextMonth: firstOpenDay.slice(0, 7) });
  if (runOfMonth(context, month) || !employeesToPay(context, month).some(({ baseSalary }) => baseSalary > 0)) return;
  announceMonthEndRun(context, createRun({ ...context, userId: undefined }, { month, adjustments: [] }));
}
