/*
 * Turns the employee, leave and payroll run lists into labelled figures, already formatted as
 * text. The lists are read independently, so one value can be ready while another is still
 * undefined.
 */
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { employees, isActive } from '#features/hr/people.ts';
import { isPending, leaveRequests } from '../leave/leave-data.ts';
import { payrollRuns } from '../payroll/payroll-data.ts';
import { estimatePayroll } from './staff-figures.ts';

/** Each value is absent until its list has loaded. */
export function keyFigures() {
  // The && guards below pass undefined through; an empty list is truthy, so it gives a formatted
  // zero instead of an absent value.
  const [staff, runs] = [employees.data, payrollRuns.data];
  const pending = leaveRequests.data?.filter(isPending);
  return {
    active: {
      label: lang('Active employees', 'Walio kazini'),
      value: staff && formatNumber(staff.filter(isActive).length),
    },
    payroll: {
      label: lang('Monthly payroll', 'Mishahara ya mwezi'),
      value: staff && formatMoney(estimatePayroll(staff).totalGrossPay),
    },
    leave: { label: lang('Pending leave', 'Likizo zinazosubiri'), value: pending && formatNumber(pending.length) },
    runs: {
      label: lang('Payroll runs', 'Mizunguko ya mishahara'),
      value: runs && formatNumber(runs.filter(({ status }) => status !== 'cancelled').length),
    },
  };
}
