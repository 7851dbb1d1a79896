import type { DocumentType } from '#contract/accounting/document.ts';
import { otherTaxOf } from '#contract/accounting/other-tax.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { CsvCell } from '#contract/files/csv.ts';
import {
  balanceSheetStatement,
  cashFlowStatement,
  profitAndLossStatement,
  statementCells,
} from '#contract/ledger/statement-rows.ts';
import { postedVat } from '#contract/ledger/vat-account.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import type { ReportKey } from '#contract/reporting/report-export.ts';
import { inWords } from '#contract/wording.ts';
import { customers, vendors } from '#server/accounting/parties/party-books.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import { balanceSheet, cashFlow, profitAndLoss, trialBalance } from '#server/ledger/statements.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { topCustomers } from './executive-dashboard.ts';
import { ledgerTrend } from './ledger-trend.ts';
import { bookedDocuments, type BoundedScope } from './report-request.ts';

type ReportTable = (context: MemberContext, scope: BoundedScope) => CsvCell[][];

const english = (text: string) => text;

/** Positive where the document adds to the VAT owed. */
const VAT_SIGNS: [DocumentType, number][] = [
  ['invoice', 1],
  ['credit_note', -1],
  ['bill', -1],
  ['expense', -1],
  ['vendor_credit', 1],
];

const PAYROLL_ACCOUNTS = new Set<string>([
  ACCOUNT.salaries,
  ACCOUNT.employerContributions,
  ACCOUNT.salariesPayable,
  ACCOUNT.payePayable,
  ACCOUNT.pensionPayable,
  ACCOUNT.payrollLeviesPayable,
]);

/** By the id of a customer or a supplier. Few documents carry a TIN of their own. */
function tinsOf(context: MemberContext): Map<string, string | undefined> {
  return new Map([
    ...customers.list(context).map(({ customerId, tin }) => [customerId, tin] as const),
    ...vendors.list(context).map(({ vendorId, tin }) => [vendorId, tin] as const),
  ]);
}

const vatReport: ReportTable = (context, scope) => {
  const tins = tinsOf(context);
  const taxed = VAT_SIGNS.flatMap(([type, sign]) =>
    bookedDocuments(context, scope, type)
      .filter((document) => document.taxAmount !== 0)
      .map((document) => ({
        ...document,
        net: sign * roundMoney(document.totalAmount - document.taxAmount),
        vat:
          sign * roundMoney(document.taxAmount - inShillings(otherTaxOf(document, document.otherTaxRates), document)),
      })),
  );
  const posted = postedVat(listEntries(context, { ...scope, status: 'posted' }));
  const payable = roundMoney(posted.output - posted.input);
  // The tills' sales and journals have no document, and less than a shilling is the rounding of foreign amounts.
  const rest = roundMoney(payable - sumBy(taxed, (row) => row.vat));
  return [
    ['Date', 'Document', 'Reference', 'Name', 'TIN', 'Before VAT (TSh)', 'VAT payable (TSh)'],
    ...taxed.map((row) => [
      formatDayFirst(row.issueDate),
      inWords(row.documentType),
      row.referenceNumber,
      row.customerName,
      row.customerTin || tins.get(row.customerId),
      row.net,
      row.vat,
    ]),
    ...(Math.abs(rest) < 1 ? [] : [['', 'Without a document', '', 'Tills and journals', '', '', rest]]),
    ['Net VAT payable', '', '', '', '', '', payable],
  ];
};

const salesSummary: ReportTable = (context, scope) => {
  const rows = topCustomers(context, scope);
  return [
    ['Customer', 'Invoices', 'Sales without VAT (TSh)', 'Paid (%)'],
    ...rows.map((row) => [row.name, row.invoiceCount, row.revenue, row.paymentRate]),
    ['Total', sumBy(rows, (row) => row.invoiceCount), roundMoney(sumBy(rows, (row) => row.revenue))],
  ];
};

const payrollReport: ReportTable = (context, scope) => [
  ['Payroll account', 'Debit (TSh)', 'Credit (TSh)'],
  ...trialBalance(context, scope)
    .rows.filter((row) => PAYROLL_ACCOUNTS.has(row.accountCode))
    .map((row) => [row.accountName, row.totalDebit, row.totalCredit]),
];

const monthlyOverview: ReportTable = (context, scope) => [
  ['Month', 'Revenue (TSh)', 'Expenses (TSh)', 'Net profit (TSh)', 'Cash (TSh)', 'Assets (TSh)'],
  ...ledgerTrend(context, scope.branchIds, scope.to)
    .months.filter(({ month }) => month >= scope.from.slice(0, 7))
    .map(({ month, revenue, expenses, cash, assets }) => [
      month.split('-').toReversed().join('/'),
      revenue,
      expenses,
      roundMoney(revenue - expenses),
      cash,
      assets,
    ]),
];

export const reportTables: Record<ReportKey, ReportTable> = {
  'profit-loss': (context, scope) => statementCells(profitAndLossStatement(profitAndLoss(context, scope), english)),
  'balance-sheet': (context, scope) => statementCells(balanceSheetStatement(balanceSheet(context, scope), english)),
  'cash-flow': (context, scope) => statementCells(cashFlowStatement(cashFlow(context, scope), english)),
  'vat-report': vatReport,
  'sales-summary': salesSummary,
  'payroll-report': payrollReport,
  'executive-dashboard': monthlyOverview,
};
