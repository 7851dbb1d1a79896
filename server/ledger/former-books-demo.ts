/*
 * Fills a demo company with twelve monthly entries of trading, dated before its other demo
 * records. Each month's income and cost of sales follow `SEASON`, the fixed costs stay the same,
 * and the bank account takes whatever is left so that the entry balances.
 */
import { addDays, addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy, toMinorUnits } from '#contract/money.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { credit, debit, postEntry } from './posting.ts';

type Figure = [accountCode: string, amount: number];

/** Busy in the dry months, slow in the long rains. January first. */
const SEASON = [0.9, 0.94, 0.86, 0.78, 0.88, 1.04, 1.12, 1.16, 1.1, 1.08, 1.02, 1.12];

/**
 * These amounts are in shillings and add up to 10,424,000 a month, whatever the season.
 */
const FIXED_COSTS: Figure[] = [
  [ACCOUNT.salaries, 7_600_000],
  [ACCOUNT.employerContributions, 1_060_000],
  ['6100', 1_100_000],
  ['6110', 135_000],
  ['6710', 390_000],
  ['6720', 95_000],
  [ACCOUNT.bankCharges, 44_000],
];

/** The year before the company's documents begin, a month to an entry, so that there is something to compare with. */
export const formerBooksDemo = defineDemo({
  name: 'former-books',
  fill({ context, branchId }) {
    for (let monthsAgo = 23; monthsAgo >= 12; monthsAgo -= 1) {
      // The first of the month plus 14 days is always the 15th.
      const date = addDays(addMonths(startOfMonth(today()), -monthsAgo), 14);
      // The month is cut from the date and counted from zero: "04" reads index 3, which is 0.78.
      const season = SEASON[Number(date.slice(5, 7)) - 1] ?? 1;
      const income: Figure[] = [
        [ACCOUNT.sales, 68_000_000 * season],
        [ACCOUNT.serviceRevenue, 1_800_000 * season],
      ];
      const costs: Figure[] = [[ACCOUNT.costOfSales, 54_300_000 * season], ...FIXED_COSTS];
      // Each figure is rounded to cents before it is added, just as in the lines below, so the
      // bank line matches them exactly. At 0.78, income of 54,444,000 less costs of 52,778,000
      // leaves 1,666,000.
      const totalOf = (figures: Figure[]) => sumBy(figures, ([, amount]) => toMinorUnits(amount));
      postEntry(context, {
        date,
        branchId,
        narration: "The month's trading, brought over from the former books",
        source: { type: 'opening_balance', id: date },
        lines: [
          ...income.map(([code, amount]) => credit(code, toMinorUnits(amount))),
          ...costs.map(([code, amount]) => debit(code, toMinorUnits(amount))),
          debit(ACCOUNT.bank, totalOf(income) - totalOf(costs)),
        ],
      });
    }
  },
});
