import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { ProfitAndLoss, StatementLine, StatementSection } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { formatCalendarDate } from '#core/dates.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { moneyCell, type Report } from '#documents/reports/report.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Tone } from '#ui/theme/tone.ts';
import { amountOf } from './document-sums.ts';
import { outline, type OutlineRow } from './outline.ts';
import { soldLines, type SoldLine } from './sold-lines.ts';

/** A gap of up to half a shilling between a document's lines and its total is rounding. */
const ROUNDING = 0.5;

const row = (label: string, amount: number, kind?: OutlineRow['kind']): OutlineRow => ({
  kind,
  cells: [label, '', '', moneyCell(amount)],
});

function lineRow({ name, quantity }: SoldLine, unitAmount: number, amount: number): OutlineRow {
  return {
    cells: [{ text: `• ${name || WORDS.item()}`, tone: 'neutral' }, quantity, moneyCell(unitAmount), moneyCell(amount)],
  };
}

function documentTitle({ referenceNumber, invoiceId, issueDate }: AccountingDocument, party?: string): string {
  return dotted(referenceNumber || invoiceId, formatCalendarDate(issueDate), party);
}

const netOfTax = (document: AccountingDocument) => amountOf(document, 'totalAmount') - amountOf(document, 'taxAmount');

/** The lines are scaled by the invoice's own discount, so that they add up to what the ledger holds. */
function revenueRows(invoice: AccountingDocument): OutlineRow[] {
  const lines = soldLines(invoice);
  const contribution = sumBy(lines, (line) => line.subtotal);
  if (contribution <= 0) return [];

  const [gross, net] = [amountOf(invoice, 'subtotalAmount') || contribution, netOfTax(invoice)];
  const scale = Math.abs(gross - net) > ROUNDING ? net / gross : 1;
  const discount =
    scale < 1 ? lang(` (discount ${formatMoney(gross - net)})`, ` (punguzo ${formatMoney(gross - net)})`) : '';
  const title = documentTitle(invoice, invoice.customerName || lang('Walk-in', 'Mteja wa papo'));
  return [row(title + discount, net), ...lines.map((line) => lineRow(line, line.unitPrice, line.subtotal * scale))];
}

function costRows(invoice: AccountingDocument): OutlineRow[] {
  const cost = (line: SoldLine) => line.quantity * line.costPrice;
  const lines = soldLines(invoice).filter((line) => cost(line) > 0);
  if (lines.length === 0) return [];
  return [
    row(documentTitle(invoice), sumBy(lines, cost)),
    ...lines.map((line) => lineRow(line, line.costPrice, cost(line))),
  ];
}

function expenseRows(expense: AccountingDocument, { accountCode }: StatementLine): OutlineRow[] {
  if (![expense, ...expense.lines].some((booked) => booked.accountCode === accountCode)) return [];
  const title = documentTitle(expense, expense.customerName || expense.vendorName);
  return [row(expense.subject ? `${title} — ${expense.subject}` : title, netOfTax(expense))];
}

function section(
  title: string,
  { lines, total }: StatementSection,
  tone: Tone,
  explain: (account: StatementLine) => OutlineRow[],
): OutlineRow[] {
  const accountRow = ({ accountCode, accountName, amount }: StatementLine): OutlineRow => ({
    kind: 'subtotal',
    cells: [dotted(accountCode, shownAccountName(accountName)), '', '', { ...moneyCell(amount), tone }],
  });
  return [
    row(title, total, 'heading'),
    ...lines.filter(({ amount }) => amount !== 0).flatMap((account) => [accountRow(account), ...explain(account)]),
  ];
}

/** Each figure of the statement, followed by the period's documents behind it. */
export function profitDetailReport(
  statement: ProfitAndLoss,
  documents: AccountingDocument[],
  entryCount: number,
): Report {
  const invoices = documents.filter((document) => document.documentType === 'invoice');
  const expenses = documents.filter((document) => document.documentType !== 'invoice');
  return {
    note: lang(
      `${invoices.length} invoice(s), ${entryCount} journal entry/ies`,
      `ankara ${invoices.length}, maingizo ${entryCount} ya jarida`,
    ),
    ...outline(
      [WORDS.description(), WORDS.quantity(), lang('Unit Amount', 'Kiasi kwa Kimoja'), WORDS.amount()],
      [
        ...section(lang('Revenue', 'Mapato'), statement.revenue, 'success', () => invoices.flatMap(revenueRows)),
        ...section(lang('Cost of Sales', 'Gharama za Mauzo'), statement.costOfSales, 'danger', () =>
          invoices.flatMap(costRows),
        ),
        row(lang('Gross Profit', 'Faida Ghafi'), statement.grossProfit, 'total'),
        ...section(
          lang('Operating Expenses', 'Gharama za Uendeshaji'),
          statement.operatingExpenses,
          'warning',
          (account) => expenses.flatMap((expense) => expenseRows(expense, account)),
        ),
        row(lang('Net Profit', 'Faida Halisi'), statement.netProfit, 'total'),
      ],
    ),
  };
}
