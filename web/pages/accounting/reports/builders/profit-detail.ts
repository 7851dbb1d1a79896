import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import type { ProfitAndLoss, StatementLine, StatementSection } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { moneyCell, type Report } from '#documents/reports/report.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Tone } from '#ui/theme/tone.ts';
import { amountOf, PURCHASES, SALES, signOf, withoutDocument } from './document-sums.ts';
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

interface Explained {
  amount: number;
  rows: OutlineRow[];
}

/** The lines are scaled by the document's own discount, so that they add up to what the ledger holds. */
function soldIn(document: AccountingDocument): Explained[] {
  const lines = soldLines(document);
  const contribution = sumBy(lines, (line) => line.subtotal);
  if (contribution <= 0) return [];

  const sign = signOf(document);
  const [gross, net] = [sign * amountOf(document, 'subtotalAmount') || contribution, sign * netOfTax(document)];
  const scale = Math.abs(gross - net) > ROUNDING ? net / gross : 1;
  const discount =
    scale < 1 ? lang(` (discount ${formatMoney(gross - net)})`, ` (punguzo ${formatMoney(gross - net)})`) : '';
  const title = documentTitle(document, document.customerName || lang(...WALK_IN));
  const lineRows = lines.map((line) => lineRow(line, line.unitPrice, sign * line.subtotal * scale));
  return [{ amount: sign * net, rows: [row(title + discount, sign * net), ...lineRows] }];
}

function costIn(document: AccountingDocument): Explained[] {
  const cost = (line: SoldLine) => signOf(document) * line.quantity * line.costPrice;
  const lines = soldLines(document).filter((line) => cost(line) !== 0);
  if (lines.length === 0) return [];
  const amount = sumBy(lines, cost);
  const lineRows = lines.map((line) => lineRow(line, line.costPrice, cost(line)));
  return [{ amount, rows: [row(documentTitle(document), amount), ...lineRows] }];
}

/** What a purchase booked to one account: of a bill for fuel and rent, each account shows its own part. */
function spentIn(document: AccountingDocument, { accountCode }: StatementLine): Explained[] {
  const own = document.lines.filter((line) => (line.accountCode || document.accountCode) === accountCode);
  if (own.length === 0 && (document.lines.length > 0 || document.accountCode !== accountCode)) return [];
  const isWhole = own.length === document.lines.length;
  const part = sumBy(own, (line) => line.lineSubtotal);
  const amount = isWhole ? netOfTax(document) : signOf(document) * restate(document, part);
  const title = documentTitle(document, document.customerName || document.vendorName);
  return [{ amount, rows: [row(document.subject ? `${title} — ${document.subject}` : title, amount)] }];
}

/** The documents behind a figure, and what they leave to tills and journals, so that the rows add up to it. */
function behind(figure: number, explained: Explained[]): OutlineRow[] {
  const rest = figure - sumBy(explained, ({ amount }) => amount);
  const isExplained = explained.length === 0 || Math.abs(rest) < 1;
  return [...explained.flatMap(({ rows }) => rows), ...(isExplained ? [] : [row(withoutDocument(), rest)])];
}

/**
 * Each account with the purchases booked to it, then the sales. No line says to which revenue account it went, so the
 * sales stand once, below their accounts, and not again under each.
 */
function section(
  title: string,
  { lines, total }: StatementSection,
  tone: Tone,
  purchases: AccountingDocument[],
  sales: Explained[] = [],
): OutlineRow[] {
  const accounts = lines
    .filter(({ amount }) => amount !== 0)
    .map((account) => ({ account, spent: purchases.flatMap((document) => spentIn(document, account)) }));
  const accountRows = accounts.flatMap(({ account: { accountCode, accountName, amount }, spent }): OutlineRow[] => [
    {
      kind: 'subtotal',
      cells: [dotted(accountCode, shownAccountName(accountName)), '', '', { ...moneyCell(amount), tone }],
    },
    ...(sales.length > 0 ? spent.flatMap(({ rows }) => rows) : behind(amount, spent)),
  ]);
  const sold = total - sumBy(accounts, ({ spent }) => sumBy(spent, ({ amount }) => amount));
  const needsHeading = sales.length > 0 && accounts.length > 1;
  return [
    row(title, total, 'heading'),
    ...accountRows,
    ...(needsHeading ? [row(lang('By sale', 'Kwa kila mauzo'), sold, 'subtotal')] : []),
    ...behind(sold, sales),
  ];
}

/** Each figure of the statement, followed by the period's documents behind it. */
export function profitDetailReport(
  statement: ProfitAndLoss,
  documents: AccountingDocument[],
  entryCount: number,
): Report {
  const of = (types: DocumentType[]) => documents.filter(({ documentType }) => types.includes(documentType));
  const [sales, purchases] = [of(SALES), of(PURCHASES)];
  const invoiceCount = of(['invoice']).length;
  return {
    note: lang(
      `${invoiceCount} invoice(s), ${entryCount} journal entry/ies`,
      `ankara ${invoiceCount}, maingizo ${entryCount} ya jarida`,
    ),
    ...outline(
      [WORDS.description(), WORDS.quantity(), lang('Unit Amount', 'Kiasi kwa Kimoja'), WORDS.amount()],
      [
        ...section(lang('Revenue', 'Mapato'), statement.revenue, 'success', [], sales.flatMap(soldIn)),
        ...section(
          lang('Cost of Sales', 'Gharama za Mauzo'),
          statement.costOfSales,
          'danger',
          purchases,
          sales.flatMap(costIn),
        ),
        row(lang('Gross Profit', 'Faida Ghafi'), statement.grossProfit, 'total'),
        ...section(
          lang('Operating Expenses', 'Gharama za Uendeshaji'),
          statement.operatingExpenses,
          'warning',
          purchases,
        ),
        row(lang('Net Profit', 'Faida Halisi'), statement.netProfit, 'total'),
      ],
    ),
  };
}
