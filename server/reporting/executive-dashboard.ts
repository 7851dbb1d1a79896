/*
 * Assembles the executive dashboard from the ledger and the booked sales. The profit and loss for
 * the period and for its comparison period are computed once and shared by the category, income
 * and metric sections. The invoices are likewise read once and used for both the customer ranking
 * and the collection rate. The trend charts come from the ledger separately and follow the end of
 * the period, not its start.
 */
import { addDays, addMonths, daysBetween } from '#contract/calendar-day.ts';
import { isInventoryAccount, isSupplierDebt, isTradeReceivableLine } from '#contract/ledger/account-bands.ts';
import { percentChange, priorPeriod } from '#contract/ledger/report-period.ts';
import type { ProfitAndLoss, StatementLine, StatementSection } from '#contract/ledger/statements.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { aggregateTopCustomers, amountStanding, type RankedInvoice } from '#contract/reporting/customer-ranking.ts';
import type {
  CategoryFigures,
  CustomerFigures,
  ExecutiveDashboard,
  INCOME_LINES,
  IncomeRow,
  KeyMetrics,
} from '#contract/reporting/executive-dashboard.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { balanceSheet, profitAndLoss } from '#server/ledger/statements.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { ledgerTrend } from './ledger-trend.ts';
import { bookedSales, type BoundedScope } from './report-request.ts';

const TOP_CUSTOMERS = 10;

interface IncomeLine {
  label: keyof typeof INCOME_LINES;
  isTotal: boolean;
  amountOf: (report: ProfitAndLoss) => number;
}

/**
 * Costs are negated so that a column adds up as it is read: revenue 900 and cost of sales -400
 * give gross profit 500.
 */
const incomeLines: IncomeLine[] = [
  { label: 'Revenue', isTotal: false, amountOf: ({ revenue }) => revenue.total },
  { label: 'Cost of Sales', isTotal: false, amountOf: ({ costOfSales }) => -costOfSales.total },
  { label: 'Gross Profit', isTotal: true, amountOf: ({ grossProfit }) => grossProfit },
  { label: 'Operating Expenses', isTotal: false, amountOf: ({ operatingExpenses }) => -operatingExpenses.total },
  { label: 'Net Profit', isTotal: true, amountOf: ({ netProfit }) => netProfit },
];

function incomeStatement(
  context: TenantContext,
  scope: BoundedScope,
  current: ProfitAndLoss,
  prior: ProfitAndLoss,
): IncomeRow[] {
  // Quarters count from the start of the scope, not from the calendar year. For 1 January to 15
  // May they are 1 January to 31 March and 1 April to 15 May: later starts are dropped, and the
  // last end is cut to the scope.
  const quarters = [0, 3, 6, 9]
    .map((months) => ({ from: addMonths(scope.from, months), to: addDays(addMonths(scope.from, months + 3), -1) }))
    .filter(({ from }) => from <= scope.to)
    .map(({ from, to }) => profitAndLoss(context, { ...scope, from, to: to < scope.to ? to : scope.to }));
  return incomeLines.map(({ amountOf, ...line }) => ({
    ...line,
    columns: quarters.map(amountOf),
    total: amountOf(current),
    yoyChange: percentChange(amountOf(current), amountOf(prior)),
  }));
}

/**
 * Lines are matched to the earlier period by account code, so a renamed account keeps its
 * comparison; one that is absent there compares with 0. Revenue of 45,000 out of 180,000 is a
 * share of 25, and shares are 0 when total revenue is not positive.
 */
function categories({ revenue }: ProfitAndLoss, prior: ProfitAndLoss): CategoryFigures[] {
  return revenue.lines
    .map(({ accountCode, accountName, amount }) => ({
      name: accountName,
      revenue: amount,
      sharePct: revenue.total > 0 ? Math.round((amount / revenue.total) * 100) : 0,
      yoyChange: percentChange(
        amount,
        prior.revenue.lines.find((line) => line.accountCode === accountCode)?.amount ?? 0,
      ),
    }))
    .toSorted((first, second) => second.revenue - first.revenue);
}

function keyMetrics(
  context: TenantContext,
  scope: BoundedScope,
  result: ProfitAndLoss,
  invoices: RankedInvoice[],
): KeyMetrics {
  const { assets, liabilities, equity } = balanceSheet(context, scope);
  // Both end days count: 1 to 31 January is 30 days apart, but 31 days long.
  const days = daysBetween(scope.from, scope.to) + 1;
  // A zero or negative base gives null rather than an infinite or misleading figure.
  const ratio = (part: number, whole: number) => (whole > 0 ? roundMoney(part / whole) : null);
  const sumOf = ({ lines }: StatementSection, counts: (line: StatementLine) => boolean) =>
    sumBy(lines.filter(counts), (line) => line.amount);
  // Percentages and day counts are multiplied up before the division, so that rounding comes last.
  // Receivables of 300,000 over 30 days with revenue of 900,000 make 10 days of sales outstanding.
  return {
    netMarginPercent: ratio(result.netProfit * 100, result.revenue.total),
    daysSalesOutstanding: ratio(sumOf(assets.current, isTradeReceivableLine) * days, result.revenue.total),
    payableDays: ratio(
      sumOf(liabilities.current, isSupplierDebt) * days,
      result.costOfSales.total + result.operatingExpenses.total,
    ),
    currentRatio: ratio(assets.current.total, liabilities.current.total),
    debtToEquity: ratio(liabilities.total, equity.total),
    inventoryTurnover: ratio(result.costOfSales.total, sumOf(assets.current, isInventoryAccount)),
    collectionRatePercent: ratio(
      sumBy(invoices, (invoice) => invoice.paidAmount) * 100,
      sumBy(invoices, amountStanding),
    ),
  };
}

/**
 * A caller that already holds the invoices may pass them to spare a second query; they must be for
 * the same scope, since the credit notes are read for it here.
 */
export function topCustomers(
  context: MemberContext,
  scope: BoundedScope,
  most?: number,
  invoices: RankedInvoice[] = bookedSales(context, scope, 'invoice'),
): CustomerFigures[] {
  const sales = [...invoices, ...bookedSales(context, scope, 'credit_note')];
  // Names come from the customer records by id, so the ranking can use the current display name
  // instead of the one on a document.
  const names = new Map(customers.list(context).map(({ customerId, displayName }) => [customerId, displayName]));
  return aggregateTopCustomers(sales, most, names).rows;
}

export function executiveDashboard(context: MemberContext, scope: BoundedScope): ExecutiveDashboard {
  const yearBefore = priorPeriod({ start: scope.from, end: scope.to });
  const current = profitAndLoss(context, scope);
  // Spreading the scope keeps its branch filter, so both periods cover the same branches.
  const prior = profitAndLoss(context, { ...scope, from: yearBefore.start, to: yearBefore.end });
  const invoices = bookedSales(context, scope, 'invoice');
  // The trend takes only the end day and the branches: its charts span up to twelve months even
  // when the scope is a week.
  return {
    ...ledgerTrend(context, scope.branchIds, scope.to),
    categories: categories(current, prior),
    customers: topCustomers(context, scope, TOP_CUSTOMERS, invoices),
    incomeStatement: incomeStatement(context, scope, current, prior),
    metrics: keyMetrics(context, scope, current, invoices),
  };
}
