/*
 * Turns a snapshot of the books into five named figures, each an amount with its change, and
 * supplies the wording that goes with them. Four figures are picked from the shared KPI and delta
 * calculations. Payables are worked out here, because loans have to be taken out of the
 * liabilities in both years before the two are compared.
 */
import { percentChange } from '#contract/ledger/report-period.ts';
import type { BalanceSheet } from '#contract/ledger/statements.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { computeKPIDeltas, computeKPIs } from '#features/financial-data/financial-kpis.ts';
import type { AccountingSnapshot } from '#features/financial-data/snapshot.ts';
import { canViewReports } from '#features/report-access.ts';
import { timeframeName } from '../timeframe/timeframe.ts';

export type FigureName = 'revenue' | 'expenses' | 'profit' | 'receivables' | 'payables';

export interface Figure {
  amount: number;
  /** A whole percentage against a year earlier; null when there is nothing to compare with. */
  change: number | null;
}

/**
 * Receivables and payables carry no timeframe name, unlike the three results.
 */
export function figureLabel(name: FigureName): string {
  return {
    revenue: `${lang('Revenue', 'Mapato')} · ${timeframeName()}`,
    expenses: `${lang('Expenses', 'Matumizi')} · ${timeframeName()}`,
    profit: `${lang('Net Profit', 'Faida Halisi')} · ${timeframeName()}`,
    receivables: lang('Accounts Receivable', 'Madeni ya Wateja'),
    payables: lang('Total Payables', 'Jumla ya Madeni'),
  }[name];
}

/** Shows who owes how much, to a member who may see it. */
export const debtorsOpener = () => (canViewReports('finance') ? () => showSection('rpt:cust-balances') : undefined);

/**
 * The arrow carries the sign, so -12 reads `▼ 12%`, and 0 reads `▲ 0%`.
 */
export const changeText = (percent: number) => `${percent < 0 ? '▼' : '▲'} ${Math.abs(percent)}%`;

/**
 * Liabilities of 900 with loans of 400 give 500. A missing balance sheet counts as 0, also when it
 * is the prior year's.
 */
function owedExceptLoans(balanceSheet: BalanceSheet | null): number {
  return balanceSheet ? balanceSheet.liabilities.total - computeKPIs({ balanceSheet }).loans : 0;
}

export function overviewFigures(books: AccountingSnapshot): Record<FigureName, Figure> {
  const [kpis, deltas] = [computeKPIs(books), computeKPIDeltas(books)];
  const owed = owedExceptLoans(books.balanceSheet);
  return {
    revenue: { amount: kpis.revenue, change: deltas.revenue },
    expenses: { amount: kpis.totalExpenses, change: deltas.totalExpenses },
    profit: { amount: kpis.netProfit, change: deltas.netProfit },
    receivables: { amount: kpis.accountsReceivable, change: deltas.accountsReceivable },
    payables: { amount: owed, change: percentChange(owed, owedExceptLoans(books.balanceSheetPrior)) },
  };
}
