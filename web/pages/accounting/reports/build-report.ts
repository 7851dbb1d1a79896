import type { DocumentSums } from '#contract/accounting/document-requests.ts';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { otherTaxRates } from '#contract/accounting/other-tax.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { isCashAccount } from '#contract/ledger/account-bands.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Report } from '#documents/reports/report.ts';
import {
  fetchBalanceSheet,
  fetchCashFlow,
  fetchProfitAndLoss,
  fetchTrialBalance,
} from '#features/financial-data/statement-requests.ts';
import { fetchYearTrialBalance, upTo } from '#features/financial-data/year-trial-balance.ts';
import { getTaxTypes } from '#features/taxes/tax-types.ts';
import { chartAccounts } from '../cash-accounts/cash-accounts.ts';
import { agingReport } from './builders/aging-report.ts';
import { balancesReport } from './builders/balances-report.ts';
import { inForce, PURCHASES, SALES } from './builders/document-sums.ts';
import { dailyProfitReport, expensesReport } from './builders/expense-reports.ts';
import { journalReport, ledgerReport } from './builders/ledger-reports.ts';
import { detailsReport, paymentsReport, type Side } from './builders/party-reports.ts';
import { profitDetailReport } from './builders/profit-detail.ts';
import { profitByItem, salesByCustomer, salesByItem, salesByPerson } from './builders/sales-reports.ts';
import {
  balanceSheetReport,
  cashFlowReport,
  equityReport,
  profitAndLossReport,
  ratiosReport,
  trialBalanceReport,
} from './builders/statement-reports.ts';
import { vatReport, withholdingReport } from './builders/tax-reports.ts';
import type { ReportKey } from './catalogue.ts';
import { accountsOf, both, documentsIn, documentsPaidIn, openDocuments, postedEntries } from './report-data.ts';

type Builder = (period: Period) => Promise<Result<Report>>;

function from<Data>(
  read: (period: Period) => Promise<Result<Data>>,
  build: (data: Data, period: Period) => Report,
): Builder {
  return async (period) => mapResult(await read(period), (data) => build(data, period));
}

type OfDocuments = (documents: AccountingDocument[], period: Period) => Report;

const fromDocuments = (build: OfDocuments) => from((period) => documentsIn(period), build);

const fromSums = (summed: DocumentSums, build: OfDocuments) => from((period) => documentsIn(period, { summed }), build);

const owedOn = (documents: AccountingDocument[], side: Side) =>
  inForce(documents, side === 'sales' ? ['invoice'] : ['bill', 'expense']);

const details = (side: Side, type: DocumentType) =>
  from(
    (period) => documentsIn(period, { includeLines: 0, documentType: type }),
    (documents, period) => detailsReport(inForce(documents, [type]), side, period),
  );

/** The chart names the account that each payment went through. */
const payments = (side: Side) =>
  from(
    // Among purchases, a refund is known by its line.
    (period) => both(documentsPaidIn(period, side === 'sales' ? { includeLines: 0 } : {}), chartAccounts.load()),
    ([documents], period) => paymentsReport(owedOn(documents, side), side, period),
  );

const ageing = (side: Side) =>
  from(
    () => both(openDocuments[side].load(), fetchTrialBalance()),
    ([documents, ledger]) => agingReport(documents, side, ledger),
  );

const balances = (side: Side) =>
  from(
    () => both(accountsOf(side), fetchTrialBalance()),
    ([documents, ledger]) => balancesReport(documents, side, ledger),
  );

/** For the balances that the period opens with. */
const before = ({ start }: Period) => upTo(addDays(start, -1));

const ledgerWithOpening = (period: Period) =>
  both(fetchYearTrialBalance(before(period).end, period.start), postedEntries(period));

const BUILDERS: Record<ReportKey, Builder> = {
  pnl: from(fetchProfitAndLoss, profitAndLossReport),
  'pnl-detail': from(
    (period) => both(fetchProfitAndLoss(period), both(documentsIn(period), postedEntries(period))),
    ([statement, [documents, entries]], period) =>
      profitDetailReport(statement, inForce(documents, [...SALES, ...PURCHASES], period), entries.length),
  ),
  'daily-pnl': fromSums('day', dailyProfitReport),
  bs: from(fetchBalanceSheet, balanceSheetReport),
  cf: from(fetchCashFlow, cashFlowReport),
  bpr: from(
    (period) => both(fetchProfitAndLoss(period), fetchBalanceSheet(period)),
    (statements) => ratiosReport(...statements),
  ),
  moe: from(
    (period) => both(fetchBalanceSheet(before(period)), fetchBalanceSheet(period)),
    (sheets) => equityReport(...sheets),
  ),
  'sales-by-customer': fromSums('customer', salesByCustomer),
  'sales-by-item': fromDocuments(salesByItem),
  'sales-by-person': fromSums('salesperson', salesByPerson),
  'profit-by-item': fromDocuments(profitByItem),
  'ar-aging': ageing('sales'),
  'cust-balances': balances('sales'),
  'invoice-details': details('sales', 'invoice'),
  'recv-payments': payments('sales'),
  'ap-aging': ageing('purchases'),
  'vendor-balances': balances('purchases'),
  'bill-details': details('purchases', 'bill'),
  'payable-payments': payments('purchases'),
  expenses: from(
    (period) => both(documentsIn(period, { documentType: 'expense' }), chartAccounts.load()),
    ([documents, chart], period) => expensesReport(documents, chart, period),
  ),
  'vat-summary': from(
    (period) => both(documentsIn(period), postedEntries(period)),
    ([documents, entries], period) =>
      vatReport({ documents, entries, otherRates: otherTaxRates(getTaxTypes()) }, period),
  ),
  'tax-withheld': from((period) => documentsPaidIn(period), withholdingReport),
  tb: from(({ end }) => fetchYearTrialBalance(end), trialBalanceReport),
  'general-ledger': from(ledgerWithOpening, ([opening, entries]) => ledgerReport(opening, entries)),
  journal: from(postedEntries, journalReport),
  'bank-book': from(ledgerWithOpening, ([opening, entries]) => ledgerReport(opening, entries, isCashAccount)),
};

/** What is owed today, whatever the period. */
export const REPORTS_AS_OF_TODAY: readonly ReportKey[] = ['ar-aging', 'ap-aging', 'cust-balances', 'vendor-balances'];

/** Statements of a position, which holds everything up to its day. */
const POSITIONS: readonly ReportKey[] = ['bs', 'tb'];

export function asAt(key: ReportKey, range: Period | null): string | undefined {
  const isToday = REPORTS_AS_OF_TODAY.includes(key);
  if (!isToday && !POSITIONS.includes(key)) return undefined;
  const day = formatCalendarDate(!isToday && range && range.end < ALL_TIME.end ? range.end : today());
  return lang(`As at ${day}`, `Kufikia ${day}`);
}

export function buildReport(key: ReportKey, period: Period): Promise<Result<Report>> {
  return BUILDERS[key](period);
}
