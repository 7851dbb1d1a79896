/*
 * Works out what a month's payroll leaves owing to each authority: the amount, the due date and
 * how pressing it is on a given day. A fixed table holds the due-day rules and picks each amount
 * from the run's totals. Without a run the rows still appear, with a null amount in place of zero.
 */
import { addDays, addMonths, daysBetween, endOfMonth } from '#contract/calendar-day.ts';
import type { PayrollTotals } from '#contract/hr-payroll/pay-rules.ts';
import type { RemittanceObligation } from '#contract/hr-payroll/payroll-run.ts';

const DUE_SOON_DAYS = 7;

/** `dueDay` is a day of the month after the payroll; without one, that month's last. */
const OBLIGATIONS: { label: string; authority: string; dueDay?: number; amountOf: (run: PayrollTotals) => number }[] = [
  { label: 'PAYE', authority: 'TRA', dueDay: 7, amountOf: (run) => run.totalPaye },
  { label: 'SDL', authority: 'TRA', dueDay: 7, amountOf: (run) => run.totalSdl },
  { label: 'HESLB', authority: 'HESLB', dueDay: 15, amountOf: (run) => run.totalHeslb },
  { label: 'NSSF', authority: 'NSSF', amountOf: (run) => run.totalNssf + run.totalNssfEmployer },
  { label: 'WCF', authority: 'WCF', amountOf: (run) => run.totalWcf },
  { label: 'NHIF', authority: 'NHIF', amountOf: (run) => run.totalNhif },
];

function urgency(daysLeft: number): RemittanceObligation['status'] {
  if (daysLeft < 0) return 'overdue';
  // With 7 days left, or on the due date itself, it is due soon; 8 days left is still upcoming.
  return daysLeft <= DUE_SOON_DAYS ? 'due-soon' : 'upcoming';
}

export function obligationsOf(month: string, run: PayrollTotals | undefined, day: string): RemittanceObligation[] {
  const nextMonth = addMonths(`${month}-01`, 1);
  return OBLIGATIONS.map(({ label, authority, dueDay, amountOf }) => {
    // The count starts on the first, hence the minus one: payroll month 2024-12 with `dueDay` 7
    // gives 2025-01-01 plus 6 days, 2025-01-07. Without a `dueDay` it is 2025-01-31.
    const dueDate = dueDay ? addDays(nextMonth, dueDay - 1) : endOfMonth(nextMonth);
    return {
      label,
      authority,
      dueDate,
      amount: run ? amountOf(run) : null,
      status: urgency(daysBetween(day, dueDate)),
    };
  });
}
