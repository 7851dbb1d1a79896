import { addDays, addMonths, endOfMonth, startOfMonth } from '#contract/calendar-day.ts';
import { getAccountGroup, isLoanAccount, isTradeReceivableLine } from '#contract/ledger/account-bands.ts';
import type { TrialBalance, TrialBalanceRow } from '#contract/ledger/statements.ts';
import { roundMoney, sumBy } from '#contract/money.ts';

const MONTH_COUNT = 12;

/** The first days of the twelve months up to a day, oldest first. */
const monthsUpTo = (lastDay: string) =>
  Array.from({ length: MONTH_COUNT }, (_, place) => addMonths(startOfMonth(lastDay), place + 1 - MONTH_COUNT));

/** The days whose balances hold those months between them: the eve of the first, and the last of each. */
export function chartedDays(lastDay: string): string[] {
  const months = monthsUpTo(lastDay);
  return [...months.slice(0, 1).map((day) => addDays(day, -1)), ...months.map(endOfMonth)];
}

const isRevenue = (row: TrialBalanceRow) => getAccountGroup(row) === 'revenue';
const isExpense = (row: TrialBalanceRow) => getAccountGroup(row) === 'expenses' || getAccountGroup(row) === 'cogs';
const isPayable = (row: TrialBalanceRow) => getAccountGroup(row) === 'liabilities' && !isLoanAccount(row);

/** Month by month, from the balances of `chartedDays`. Receivables and payables are what each month added to them. */
export function monthlySeries(balances: readonly TrialBalance[], lastDay: string) {
  function series(counts: (row: TrialBalanceRow) => boolean, amountOf: (row: TrialBalanceRow) => number) {
    const sums = balances.map(({ rows }) => sumBy(rows.filter(counts), amountOf));
    return sums.slice(1).map((sum, place) => roundMoney(sum - (sums[place] ?? 0)));
  }

  const credited = (row: TrialBalanceRow) => row.totalCredit - row.totalDebit;
  return {
    months: monthsUpTo(lastDay).map((day) => day.slice(0, 7)),
    revenue: series(isRevenue, credited),
    expenses: series(isExpense, (row) => -credited(row)),
    profit: series((row) => isRevenue(row) || isExpense(row), credited),
    receivables: series(isTradeReceivableLine, (row) => row.totalDebit),
    payables: series(isPayable, (row) => row.totalCredit),
  };
}
