/*
 * Answers chat questions about the books with figures taken straight from the ledger and the
 * document store. A rule pairs a question pattern and a bilingual example with a function that
 * gets the member's context and returns the text. The functions work up to today, limit what they
 * read through reportScope or the branch view, and end in a bold title over a markdown table,
 * except when no customer is overdue. They only read, so asking changes nothing in the books.
 */
import { currentStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { DOCUMENT_STATUSES } from '#contract/accounting/status-names.ts';
import { inBoth } from '#contract/both-languages.ts';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import { groupByName } from '#contract/name-key.ts';
import { isIssued } from '#contract/reporting/customer-ranking.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { IS_OPEN } from '#server/accounting/documents/open-documents.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { profitAndLoss, trialBalance } from '#server/ledger/statements.ts';
import { type ChatAnswer, defineChatRules, markdownTable } from '#server/outside/language-model.ts';
import { listInView, pageInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Where } from '#server/platform/store/collection.ts';

const modules = ['accounting', 'ai_cpa'] as const;
/**
 * Derived with isIssued rather than listed by hand, so a status that comes to count as issued is
 * picked up by openPoints too.
 */
const ISSUED = DOCUMENT_STATUSES.filter((status) => isIssued({ status }));

/**
 * Amounts are rounded here, so callers pass them raw. The `|| 0` turns a negative zero, which a
 * zero balance becomes when the tax rule negates it, into a plain 0.
 */
function figures(title: string, heading: string, rows: [name: string, amount: number][]): ChatAnswer {
  const rounded = rows.map(([name, amount]) => [name, roundMoney(amount) || 0]);
  return { text: `**${title}**\n${markdownTable([heading, 'TSh'], rounded)}` };
}

/**
 * The sign is that of the ledger: debit balances are positive and credit balances negative.
 * Callers that report what the firm owes therefore turn it round.
 */
function balanceOf(context: MemberContext, accountCode: string): number {
  return accountBalance(context, accountCode, reportScope(context, { periodEnd: today() }));
}

/**
 * The store narrows the invoices to open ones with a due date before today, and currentStatus then
 * has the last word on each. An invoice due today is not late yet.
 */
function overdueInvoices(context: MemberContext): AccountingDocument[] {
  const late = { documentType: 'invoice', dueDate: { below: today() } } as const;
  return listInView(context, documents, late, { conditions: [[IS_OPEN, context.tenantId]] }).filter(
    (invoice) => currentStatus(invoice, today()) === 'overdue',
  );
}

/**
 * Asks for a page of one and reads its total, so that the invoices need not be fetched to be
 * counted. `where` is spread last, so a documentType in it would replace 'invoice'.
 */
function countInvoices(context: MemberContext, where: Where<AccountingDocument>): number {
  return pageInView(context, documents, { documentType: 'invoice', ...where }, { limit: 1 }).total;
}

/**
 * Ranks by the sum owed, not by the number of days late: debts of 300, 900 and 500 come out as
 * 900, 500, 300, and a sixth customer falls off the table.
 */
function overdueCustomers(context: MemberContext): ChatAnswer {
  const overdue = overdueInvoices(context);
  if (overdue.length === 0) return { text: inBoth(['No customer is overdue.', 'Hakuna mteja aliyechelewa kulipa.']) };
  // Amounts are put into shillings before they are added, because invoices in different currencies
  // cannot be summed as they stand.
  const debts = groupByName(overdue, (invoice) => invoice.customerName).map(([name, invoices]): [string, number] => [
    name,
    sumBy(invoices, (invoice) => inShillings(invoice.outstandingAmount, invoice)),
  ]);
  return figures(
    inBoth(['Most overdue customers', 'Wateja waliochelewa zaidi kulipa']),
    inBoth(['Customer', 'Mteja']),
    debts.toSorted((first, second) => second[1] - first[1]).slice(0, 5),
  );
}

/**
 * The month and the year answers share this and differ only in the title and the first day; both
 * end today.
 */
function resultSince(context: MemberContext, title: string, periodStart: string): ChatAnswer {
  const scope = reportScope(context, { periodStart, periodEnd: today() });
  const { revenue, costOfSales, operatingExpenses, netProfit } = profitAndLoss(context, scope);
  return figures(title, inBoth(['Line', 'Kipengele']), [
    [inBoth(['Revenue', 'Mapato']), revenue.total],
    [inBoth(['Cost of sales', 'Gharama za mauzo']), costOfSales.total],
    [inBoth(['Operating expenses', 'Gharama za uendeshaji']), operatingExpenses.total],
    [inBoth(['Net profit', 'Faida halisi']), netProfit],
  ]);
}

/**
 * Builds its table itself instead of calling figures, whose amount column is headed TSh: only the
 * first row here is money, the other three are counts. A difference above zero means more debit
 * than credit.
 */
function openPoints(context: MemberContext): ChatAnswer {
  const { totalDebit, totalCredit } = trialBalance(context, reportScope(context, { periodEnd: today() }));
  // The receipt count leaves out imported invoices and those that are not issued.
  const points = [
    [
      inBoth(['Difference in the trial balance (TSh)', 'Tofauti kwenye urari (TSh)']),
      roundMoney(totalDebit - totalCredit) || 0,
    ],
    [inBoth(['Invoices still in draft', 'Ankara ambazo bado ni rasimu']), countInvoices(context, { status: 'draft' })],
    [
      inBoth(['Issued invoices without a fiscal receipt', 'Ankara zilizotolewa bila risiti ya TRA']),
      countInvoices(context, {
        status: { in: ISSUED },
        fiscalReceiptNumber: { in: [null, ''] },
        isImported: { in: [null, false] },
      }),
    ],
    [inBoth(['Overdue invoices', 'Ankara zilizochelewa']), overdueInvoices(context).length],
  ];
  return {
    text: `**${inBoth(['To settle before an audit', 'Ya kumaliza kabla ya ukaguzi'])}**\n${markdownTable([inBoth(['Point', 'Jambo']), inBoth(['Found', 'Idadi'])], points)}`,
  };
}

/**
 * The patterns overlap: "Summarize my P&L for this year" matches both the this-year rule and the
 * P&L rule after it. Look at both, and at their order, before changing either.
 */
export const booksChatRules = defineChatRules([
  {
    asks: /receivable|wanadaiwa/i,
    example: inBoth(['What is my current accounts receivable balance?', 'Wateja wanadaiwa kiasi gani kwa sasa?']),
    modules,
    answer: (context) =>
      figures(inBoth(['Owed by customers today', 'Madeni ya wateja leo']), inBoth(['Account', 'Akaunti']), [
        [inBoth(['Accounts receivable', 'Madeni ya wateja']), balanceOf(context, ACCOUNT.receivables)],
      ]),
  },
  {
    asks: /overdue|waliochelewa/i,
    example: inBoth(['Show my top 5 overdue customers', 'Onyesha wateja 5 waliochelewa zaidi kulipa']),
    modules,
    answer: overdueCustomers,
  },
  {
    asks: /business performance|this year|mwaka huu/i,
    example: inBoth(['Summarize my P&L for this year', 'Nipe muhtasari wa faida na hasara ya mwaka huu']),
    modules,
    // Only the year is taken from today, so 2031-08-17 gives 2031-01-01.
    answer: (context) =>
      resultSince(
        context,
        inBoth(['Profit and loss this year', 'Faida na hasara mwaka huu']),
        `${today().slice(0, 4)}-01-01`,
      ),
  },
  {
    asks: /p&l|profit|faida/i,
    example: inBoth(['Summarize my P&L for this month', 'Nipe muhtasari wa faida na hasara ya mwezi huu']),
    modules,
    answer: (context) =>
      resultSince(context, inBoth(['Profit and loss this month', 'Faida na hasara mwezi huu']), startOfMonth(today())),
  },
  {
    asks: /\baudit|ukaguzi/i,
    example: inBoth(['Am I ready for an audit?', 'Je, niko tayari kwa ukaguzi?']),
    modules,
    answer: openPoints,
  },
  {
    asks: /\b(tra|vat|tax(es)?|kodi)\b/i,
    example: inBoth(['What do we owe TRA?', 'Tunadaiwa kodi gani na TRA?']),
    modules,
    // Taxes owed are credit balances, hence the minus signs. With output VAT at -40,500 and input
    // VAT at 10,000 the first row shows 40,500 - 10,000 = 30,500; it drops below zero when input
    // VAT is the larger.
    answer: (context) =>
      figures(
        inBoth(['Taxes that the books show as unpaid', 'Kodi ambazo vitabu vinaonyesha hazijalipwa']),
        inBoth(['Tax', 'Kodi']),
        [
          [
            inBoth(['VAT, less input VAT', 'VAT, baada ya kutoa VAT ya manunuzi']),
            -balanceOf(context, ACCOUNT.outputVat) - balanceOf(context, ACCOUNT.inputVat),
          ],
          ['PAYE', -balanceOf(context, ACCOUNT.payePayable)],
          [inBoth(['Payroll levies', 'Tozo za mishahara']), -balanceOf(context, ACCOUNT.payrollLeviesPayable)],
        ],
      ),
  },
]);
