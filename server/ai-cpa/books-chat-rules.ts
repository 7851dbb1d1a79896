import { currentStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { inShillings, roundMoney, sumBy } from '#contract/money.ts';
import { isIssued } from '#contract/reporting/customer-ranking.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { reportScope } from '#server/ledger/report-scope.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import { profitAndLoss, trialBalance } from '#server/ledger/statements.ts';
import { type ChatAnswer, defineChatRules, markdownTable } from '#server/outside/language-model.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';

const modules = ['accounting', 'ai_cpa'] as const;

function figures(title: string, heading: string, rows: [name: string, amount: number][]): ChatAnswer {
  const rounded = rows.map(([name, amount]) => [name, roundMoney(amount) || 0]);
  return { text: `**${title}**\n${markdownTable([heading, 'TSh'], rounded)}` };
}

function balanceOf(context: MemberContext, accountCode: string): number {
  return accountBalance(context, accountCode, reportScope(context, { periodEnd: today() }));
}

function overdueCustomers(context: MemberContext): ChatAnswer {
  const overdue = listInView(context, documents, { documentType: 'invoice', dueDate: { below: today() } }).filter(
    (invoice) => currentStatus(invoice, today()) === 'overdue',
  );
  if (overdue.length === 0) return { text: 'No customer is overdue.' };
  const debts = [...Map.groupBy(overdue, (invoice) => invoice.customerName)].map(
    ([name, invoices]): [string, number] => [
      name,
      sumBy(invoices, (invoice) => inShillings(invoice.totalAmount - invoice.paidAmount, invoice)),
    ],
  );
  return figures(
    'Most overdue customers',
    'Customer',
    debts.toSorted((first, second) => second[1] - first[1]).slice(0, 5),
  );
}

function resultSince(context: MemberContext, title: string, periodStart: string): ChatAnswer {
  const scope = reportScope(context, { periodStart, periodEnd: today() });
  const { revenue, costOfSales, operatingExpenses, netProfit } = profitAndLoss(context, scope);
  return figures(title, 'Line', [
    ['Revenue', revenue.total],
    ['Cost of sales', costOfSales.total],
    ['Operating expenses', operatingExpenses.total],
    ['Net profit', netProfit],
  ]);
}

function openPoints(context: MemberContext): ChatAnswer {
  const invoices = listInView(context, documents, { documentType: 'invoice' });
  const count = (counts: (invoice: AccountingDocument) => boolean) => invoices.filter(counts).length;
  const { totalDebit, totalCredit } = trialBalance(context, reportScope(context, { periodEnd: today() }));
  const points = [
    ['Shillings by which the trial balance is out', roundMoney(totalDebit - totalCredit) || 0],
    ['Invoices still in draft', count(({ status }) => status === 'draft')],
    ['Issued invoices without a fiscal receipt', count((invoice) => isIssued(invoice) && !invoice.fiscalReceiptNumber)],
    ['Overdue invoices', count((invoice) => currentStatus(invoice, today()) === 'overdue')],
  ];
  return { text: `**To settle before an audit**\n${markdownTable(['Point', 'Found'], points)}` };
}

export const booksChatRules = defineChatRules([
  {
    asks: /receivable|wanadaiwa/i,
    example: 'What is my current accounts receivable balance?',
    modules,
    answer: (context) =>
      figures('Owed by customers today', 'Account', [['Accounts receivable', balanceOf(context, ACCOUNT.receivables)]]),
  },
  { asks: /overdue|waliochelewa/i, example: 'Show my top 5 overdue customers', modules, answer: overdueCustomers },
  {
    asks: /business performance|this year|mwaka huu/i,
    example: 'Summarize my P&L for this year',
    modules,
    answer: (context) => resultSince(context, 'Profit and loss this year', `${today().slice(0, 4)}-01-01`),
  },
  {
    asks: /p&l|profit|faida/i,
    example: 'Summarize my P&L for this month',
    modules,
    answer: (context) => resultSince(context, 'Profit and loss this month', startOfMonth(today())),
  },
  { asks: /\baudit|ukaguzi/i, example: 'Am I ready for an audit?', modules, answer: openPoints },
  {
    asks: /\b(tra|vat|tax(es)?|kodi)\b/i,
    example: 'What do we owe TRA?',
    modules,
    answer: (context) =>
      figures('Taxes that the books show as unpaid', 'Tax', [
        ['VAT, less input VAT', -balanceOf(context, ACCOUNT.outputVat) - balanceOf(context, ACCOUNT.inputVat)],
        ['PAYE', -balanceOf(context, ACCOUNT.payePayable)],
        ['Payroll levies', -balanceOf(context, ACCOUNT.payrollLeviesPayable)],
      ]),
  },
]);
