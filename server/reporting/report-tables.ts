import type { DocumentType } from '#contract/accounting/document.ts';
import { laidOutOn } from '#contract/accounting/old-debts.ts';
import { otherTaxOf } from '#contract/accounting/other-tax.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import type { CsvCell } from '#contract/files/csv.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { swahiliAccountName } from '#contract/ledger/standard-accounts.ts';
import {
  balanceSheetStatement,
  cashFlowStatement,
  profitAndLossStatement,
  statementCells,
} from '#contract/ledger/statement-rows.ts';
import { isVatAccount, postedVat } from '#contract/ledger/vat-account.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import type { ReportKey } from '#contract/reporting/report-export.ts';
import type { Words } from '#contract/wording.ts';
import { customers, vendors } from '#server/accounting/parties/party-books.ts';
import { accounts } from '#server/ledger/accounts.ts';
import { monthsIn } from '#server/ledger/journal-tables.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { balanceSheet, cashFlow, profitAndLoss, trialBalance } from '#server/ledger/statements.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { gather } from '#server/platform/long-list.ts';
import { letOthersIn } from '#server/platform/turns.ts';
import { topCustomers } from './executive-dashboard.ts';
import { ledgerTrend } from './ledger-trend.ts';
import { type BookedDocument, bookedDocuments, type BoundedScope } from './report-request.ts';

type ReportTable = (context: MemberContext, scope: BoundedScope) => CsvCell[][] | Promise<CsvCell[][]>;

const inReadersLanguage = (english: string, swahili: string) => say([english, swahili]);

/** Positive where the document adds to the VAT owed. */
const VAT_SIGNS: [DocumentType, number, Words][] = [
  ['invoice', 1, ['Invoice', 'Ankara']],
  ['credit_note', -1, ['Credit note', 'Hati ya krediti']],
  ['bill', -1, ['Bill', 'Bili']],
  ['expense', -1, ['Expense', 'Matumizi']],
  ['vendor_credit', 1, ['Supplier credit', 'Krediti ya msambazaji']],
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

/** What the ledger owes for the scope, from the entries that touch an account of VAT. */
async function vatPayable(context: MemberContext, scope: BoundedScope): Promise<number> {
  const accountIds = accounts
    .list(context)
    .filter(({ accountCode, name }) => isVatAccount({ accountCode, accountName: name }))
    .map(({ accountId }) => accountId);
  let payable = 0;
  for (const month of monthsIn(scope)) {
    const { output, input } = postedVat(listEntries(context, { ...month, status: 'posted', accountIds }));
    payable += output - input;
    // oxlint-disable-next-line no-await-in-loop -- others get their turn
    await letOthersIn();
  }
  return roundMoney(payable);
}

const vatReport: ReportTable = async (context, scope) => {
  const tins = tinsOf(context);
  const taxed: { vat: number; cells: CsvCell[] }[] = [];
  for (const [type, sign, name] of VAT_SIGNS) {
    const toRow = (document: BookedDocument) => {
      const { totalAmount, taxAmount, otherTaxRates, issueDate, referenceNumber, customerName } = document;
      const vat = sign * roundMoney(taxAmount - inShillings(otherTaxOf(document, otherTaxRates), document));
      const tin = document.customerTin || tins.get(document.customerId);
      const notTraded = inShillings((document.owedBefore ?? 0) + laidOutOn(document.lines), document);
      const net = sign * roundMoney(totalAmount - notTraded - taxAmount);
      return { vat, cells: [formatDayFirst(issueDate), say(name), referenceNumber, customerName, tin, net, vat] };
    };
    const isTaxed = ({ taxAmount }: BookedDocument) => taxAmount !== 0;
    taxed.push(
      // oxlint-disable-next-line no-await-in-loop -- one type after the other
      ...(await gather(bookedDocuments(context, scope, type), (some) => some.filter(isTaxed).map(toRow))),
    );
  }
  const payable = await vatPayable(context, scope);
  // The tills' sales and journals have no document, and less than a shilling is the rounding of foreign amounts.
  const rest = roundMoney(payable - sumBy(taxed, (row) => row.vat));
  return [
    [
      say(['Date', 'Tarehe']),
      say(['Document', 'Hati']),
      say(['Reference', 'Kumbukumbu']),
      say(['Name', 'Jina']),
      'TIN',
      say(['Before VAT (TSh)', 'Kabla ya VAT (TSh)']),
      say(['VAT payable (TSh)', 'VAT ya kulipa (TSh)']),
    ],
    ...taxed.map(({ cells }) => cells),
    ...(Math.abs(rest) < 1
      ? []
      : [
          [
            '',
            say(['Without a document', 'Bila hati']),
            '',
            say(['Tills and journals', 'Mauzo ya POS na majarida']),
            '',
            '',
            rest,
          ],
        ]),
    [say(['Net VAT payable', 'VAT halisi ya kulipa']), '', '', '', '', '', payable],
  ];
};

const salesSummary: ReportTable = (context, scope) => {
  const rows = topCustomers(context, scope);
  return [
    [
      say(['Customer', 'Mteja']),
      say(['Invoices', 'Ankara']),
      say(['Sales without VAT (TSh)', 'Mauzo bila VAT (TSh)']),
      say(['Paid (%)', 'Imelipwa (%)']),
    ],
    ...rows.map((row) => [row.name, row.invoiceCount, row.revenue, row.paymentRate]),
    [say(['Total', 'Jumla']), sumBy(rows, (row) => row.invoiceCount), roundMoney(sumBy(rows, (row) => row.revenue))],
  ];
};

const payrollReport: ReportTable = (context, scope) => [
  [
    say(['Payroll account', 'Akaunti ya mishahara']),
    say(['Debit (TSh)', 'Debiti (TSh)']),
    say(['Credit (TSh)', 'Krediti (TSh)']),
  ],
  ...trialBalance(context, scope)
    .rows.filter((row) => PAYROLL_ACCOUNTS.has(row.accountCode))
    .map((row) => [say([row.accountName, swahiliAccountName(row.accountName)]), row.totalDebit, row.totalCredit]),
];

const monthlyOverview: ReportTable = (context, scope) => [
  [
    say(['Month', 'Mwezi']),
    say(['Revenue (TSh)', 'Mapato (TSh)']),
    say(['Expenses (TSh)', 'Matumizi (TSh)']),
    say(['Net profit (TSh)', 'Faida halisi (TSh)']),
    say(['Cash (TSh)', 'Taslimu (TSh)']),
    say(['Assets (TSh)', 'Mali (TSh)']),
  ],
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
  'profit-loss': (context, scope) =>
    statementCells(profitAndLossStatement(profitAndLoss(context, scope), inReadersLanguage)),
  'balance-sheet': (context, scope) =>
    statementCells(balanceSheetStatement(balanceSheet(context, scope), inReadersLanguage)),
  'cash-flow': async (context, scope) =>
    statementCells(cashFlowStatement(await cashFlow(context, scope), inReadersLanguage)),
  'vat-report': vatReport,
  'sales-summary': salesSummary,
  'payroll-report': payrollReport,
  'executive-dashboard': monthlyOverview,
};
