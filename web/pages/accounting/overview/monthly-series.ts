import { addMonths, calendarDay, startOfMonth } from '#contract/calendar-day.ts';
import { getAccountGroup, isLoanAccount, isTradeReceivableLine } from '#contract/ledger/account-bands.ts';
import type { JournalEntry, JournalLine } from '#contract/ledger/journal-entry.ts';
import { sumBy } from '#contract/money.ts';

const MONTH_COUNT = 12;

export const firstChartedDay = (lastDay: string) => addMonths(startOfMonth(lastDay), 1 - MONTH_COUNT);

const isRevenue = (line: JournalLine) => getAccountGroup(line) === 'revenue';
const isExpense = (line: JournalLine) => getAccountGroup(line) === 'expenses' || getAccountGroup(line) === 'cogs';
const isPayable = (line: JournalLine) => getAccountGroup(line) === 'liabilities' && !isLoanAccount(line);

/** The twelve months up to a day, oldest first. Receivables and payables are what each month added to them. */
export function monthlySeries(entries: readonly JournalEntry[], lastDay: string) {
  const posted = entries.filter((entry) => entry.status === 'posted');
  const byMonth = Map.groupBy(posted, (entry) => calendarDay(entry.postedAt).slice(0, 7));
  const months = Array.from({ length: MONTH_COUNT }, (_, place) =>
    addMonths(firstChartedDay(lastDay), place).slice(0, 7),
  );
  const linesByMonth = months.map((month) => (byMonth.get(month) ?? []).flatMap((entry) => entry.lines));
  const series = (counts: (line: JournalLine) => boolean, amountOf: (line: JournalLine) => number) =>
    linesByMonth.map((lines) => sumBy(lines.filter(counts), amountOf));

  const credited = (line: JournalLine) => line.creditAmount - line.debitAmount;
  return {
    months,
    revenue: series(isRevenue, credited),
    expenses: series(isExpense, (line) => -credited(line)),
    profit: series((line) => isRevenue(line) || isExpense(line), credited),
    receivables: series(isTradeReceivableLine, (line) => line.debitAmount),
    payables: series(isPayable, (line) => line.creditAmount),
  };
}
