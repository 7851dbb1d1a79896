/*
 * Fills a demo company with two borrowings through the same API that users call, so the loans pass
 * the usual checks and postings. Each loan is created first, and its repayments then follow the
 * schedule that comes back, one request after another.
 */
import type { LoanDetail, LoanInput } from '#contract/accounting/loan.ts';
import { addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { defineDemo } from '#server/platform/demo.ts';

const LOANS = '/api/accounting/loans';

/**
 * With monthly instalments counted from the first of a month, nine paid in nine months is up to
 * date, while three paid in five months leaves the fourth overdue and the fifth due on the first
 * of this month.
 */
const BORROWINGS: { terms: LoanInput; monthsAgo: number; instalmentsPaid: number }[] = [
  {
    monthsAgo: 9,
    instalmentsPaid: 9,
    terms: {
      providerName: 'CRDB Bank',
      reference: 'SME/0417',
      providerContact: 'Grace Mwakyusa, Azikiwe branch',
      purpose: 'Racking and a forklift for the yard',
      principal: 24_000_000,
      annualRate: 0.17,
      termPeriods: 36,
      gracePeriods: 2,
      charges: [{ label: 'Arrangement fee', percentOfPrincipal: 0.015 }],
    },
  },
  {
    monthsAgo: 5,
    instalmentsPaid: 3,
    terms: {
      providerName: 'Kariakoo Traders SACCOS',
      purpose: 'Cement stock before the building season',
      principal: 6_000_000,
      annualRate: 0.12,
      interestMethod: 'flat',
      termPeriods: 12,
      liabilityAccountCode: '2200',
    },
  },
];

export const loansDemo = defineDemo({
  name: 'loans',
  async fill({ api }) {
    for (const { terms, monthsAgo, instalmentsPaid } of BORROWINGS) {
      const startDate = addMonths(startOfMonth(today()), -monthsAgo);
      const { loan, schedule } = await api.post<LoanDetail>(LOANS, { ...terms, startDate, autoPost: true });
      for (const { periodNumber, total, dueDate } of schedule.rows.slice(0, instalmentsPaid)) {
        // Rounded to whole shillings, so a repayment can differ by a fraction from the scheduled
        // total.
        const repayment = { periodNumber, amount: Math.round(total), paidOn: dueDate, paymentMethod: 'bank_transfer' };
        await api.post(`${LOANS}/${loan.loanId}/repayments`, repayment);
      }
    }
  },
});
