/*
 * Lays out a profit and loss statement with the documents behind each figure. Each document is
 * turned by soldIn, costIn or spentIn into a signed amount with its rows; these are gathered into
 * a Behind, which section sets under the accounts and behind tops up with whatever the documents
 * do not explain. Two builders feed the same explain step, so order and wording agree:
 * profitDetailReport has all documents in hand, while longProfitDetail takes its amounts from sums
 * and reads the documents' rows in pages.
 */
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { tradeOf } from '#contract/accounting/old-debts.ts';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import type { ProfitAndLoss, StatementLine, StatementSection } from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { joinRows, rowsInHand } from '#documents/reports/long-rows.ts';
import { type LongRows, moneyCell, type Report } from '#documents/reports/report.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { restate } from '#features/financial-data/restate.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Tone } from '#ui/theme/tone.ts';
import { amountOf, countOf, PURCHASES, SALES, signOf, withoutDocument } from './document-sums.ts';
import { type OutlineRow, rowsOf } from './outline.ts';
import { soldLines, type SoldLine } from './sold-lines.ts';

/** A gap of up to half a shilling between a document's lines and its total is rounding. */
const ROUNDING = 0.5;

/**
 * Quantity and unit amount stay blank, so that the amount falls in the fourth column, under the
 * same header as on the item rows.
 */
const row = (label: string, amount: number, kind?: OutlineRow['kind']): OutlineRow => ({
  kind,
  cells: [label, '', '', moneyCell(amount)],
});

/**
 * The unit amount is shown as given while the amount may already be scaled by a discount, so the
 * two need not multiply out: 4 at 200 can stand beside 720.
 */
function lineRow({ name, quantity }: SoldLine, unitAmount: number, amount: number): OutlineRow {
  return {
    cells: [{ text: `• ${name || WORDS.item()}`, tone: 'neutral' }, quantity, moneyCell(unitAmount), moneyCell(amount)],
  };
}

function documentTitle({ referenceNumber, invoiceId, issueDate }: AccountingDocument, party?: string): string {
  return dotted(referenceNumber || invoiceId, formatCalendarDate(issueDate), party);
}

const netOfTax = (document: AccountingDocument) => amountOf(document, 'totalAmount') - amountOf(document, 'taxAmount');

/**
 * An amount travels with the rows that show it, so that a document left out of the rows is left
 * out of the sum as well.
 */
interface Explained {
  amount: number;
  rows: OutlineRow[];
}

/** The documents that make up a figure, some of whose rows may still have to be read. */
interface Behind {
  amount: number;
  count: number;
  rows: OutlineRow[] | LongRows;
}

/**
 * The count covers only documents that had something to show, since one that explains nothing
 * comes in as an empty list and adds no element.
 */
const together = (explained: Explained[]): Behind => ({
  amount: sumBy(explained, ({ amount }) => amount),
  count: explained.length,
  rows: explained.flatMap(({ rows }) => rows),
});

/**
 * Its count of 0 tells section and behind that there is no breakdown, so no remainder is worked
 * out against it.
 */
const NOTHING = together([]);

/** The lines are scaled by the document's own discount, so that they add up to what the ledger holds. */
function soldIn(document: AccountingDocument): Explained[] {
  // A document whose lines add up to nothing or less is dropped whole. Its amount then ends up in
  // the remainder row, if other sales are listed.
  const lines = soldLines(document);
  const contribution = sumBy(lines, (line) => line.subtotal);
  if (contribution <= 0) return [];

  const sign = signOf(document);
  // Without a subtotal on the document, the sum of its lines stands in, which also keeps the
  // division below from being by zero.
  const [gross, net] = [sign * amountOf(document, 'subtotalAmount') || contribution, sign * netOfTax(document)];
  // A subtotal of 1,000 and a net of 900 give 0.9, so a line of 800 is shown as 720. Within the
  // rounding gap the scale stays exactly 1, so that small differences neither change the lines nor
  // appear as a discount.
  const scale = Math.abs(gross - net) > ROUNDING ? net / gross : 1;
  const discount =
    scale < 1 ? lang(` (discount ${formatMoney(gross - net)})`, ` (punguzo ${formatMoney(gross - net)})`) : '';
  const title = documentTitle(document, document.customerName || lang(...WALK_IN));
  // The document's sign is put on each line here, because soldLines returns amounts without one; a
  // credit note's lines thus come out negative.
  const lineRows = lines.map((line) => lineRow(line, line.unitPrice, sign * line.subtotal * scale));
  return [{ amount: sign * net, rows: [row(title + discount, sign * net), ...lineRows] }];
}

/** The ids of services, whose cost price the books never charge. */
type Services = ReadonlySet<string>;

function costIn(document: AccountingDocument, services: Services): Explained[] {
  // A discount to the customer plays no part here: the goods cost the same whatever they were sold
  // for.
  const cost = (line: SoldLine) => signOf(document) * line.quantity * line.costPrice;
  // Services are left out even when they carry a cost price, as listing them would explain more
  // cost than the ledger holds.
  const lines = soldLines(document).filter((line) => cost(line) !== 0 && !services.has(line.itemId));
  if (lines.length === 0) return [];
  const amount = sumBy(lines, cost);
  const lineRows = lines.map((line) => lineRow(line, line.costPrice, cost(line)));
  return [{ amount, rows: [row(documentTitle(document), amount), ...lineRows] }];
}

/** What a purchase booked to one account: of a bill for fuel and rent, each account shows its own part. */
function spentIn(document: AccountingDocument, { accountCode }: StatementLine): Explained[] {
  // A line without an account of its own belongs to the account of its document.
  const own = document.lines.filter((line) => (line.accountCode || document.accountCode) === accountCode);
  // A document without lines still counts, as a whole, when its own account is the one asked for.
  // One with lines counts only through those that match: of a bill with 300 for fuel and 500 for
  // rent, the fuel account shows 300.
  if (own.length === 0 && (document.lines.length > 0 || document.accountCode !== accountCode)) return [];
  const isWhole = own.length === document.lines.length;
  const part = sumBy(own, (line) => line.lineSubtotal);
  const amount = isWhole ? netOfTax(document) : signOf(document) * restate(document, part);
  const title = documentTitle(document, document.customerName || document.vendorName);
  return [{ amount, rows: [row(document.subject ? `${title} — ${document.subject}` : title, amount)] }];
}

/**
 * Either rows in hand or a reader of rows; whoever takes a stretch tells them apart by the
 * presence of "read".
 */
type Stretch = Behind['rows'];

/** The documents behind a figure, and what they leave to tills and journals, so that the rows add up to it. */
function behind(figure: number, { amount, count, rows }: Behind): Stretch[] {
  // With sales of 800 behind a figure of 1,000, a row of 200 follows. A gap under one shilling is
  // passed over as rounding, and a figure with no documents at all stands without a remainder row.
  const rest = figure - amount;
  const isExplained = count === 0 || Math.abs(rest) < 1;
  return [rows, isExplained ? [] : [row(withoutDocument(), rest)]];
}

/**
 * Each account with the purchases booked to it, then the sales. No line says to which revenue account it went, so the
 * sales stand once, below their accounts, and not again under each.
 */
function section(
  title: string,
  { lines, total }: StatementSection,
  tone: Tone,
  spentOn: (account: StatementLine) => Behind,
  sales = NOTHING,
): Stretch[] {
  // Accounts at zero are skipped, and they do not count towards the need for a heading either.
  const accounts = lines.filter(({ amount }) => amount !== 0).map((account) => ({ account, spent: spentOn(account) }));
  const accountRows = accounts.flatMap(({ account: { accountCode, accountName, amount }, spent }): Stretch[] => [
    [
      {
        kind: 'subtotal',
        cells: [dotted(accountCode, shownAccountName(accountName)), '', '', { ...moneyCell(amount), tone }],
      },
    ],
    ...(sales.count > 0 ? [spent.rows] : behind(amount, spent)),
  ]);
  // What purchases do not explain is left for the sales: 1,000 of costs with 300 bought directly
  // leaves 700. While sales are listed, the accounts show no remainder of their own, since it is
  // accounted for once, at the end.
  const sold = total - sumBy(accounts, ({ spent }) => spent.amount);
  // With a single account, its own row already serves as the heading of the sales.
  const needsHeading = sales.count > 0 && accounts.length > 1;
  return [
    [row(title, total, 'heading')],
    ...accountRows,
    needsHeading ? [row(lang('By sale', 'Kwa kila mauzo'), sold, 'subtotal')] : [],
    ...behind(sold, sales),
  ];
}

interface Sources {
  sales: Behind;
  costs: Behind;
  spentOn: (account: StatementLine) => Behind;
  invoiceCount: number;
  entryCount: number;
}

/**
 * Both builders end here, so a change to the order of sections or to the headers reaches the short
 * and the long report alike.
 */
function explain(statement: ProfitAndLoss, { sales, costs, spentOn, invoiceCount, entryCount }: Sources) {
  const { revenue, costOfSales, operatingExpenses, grossProfit, netProfit } = statement;
  // When the books hold no cost of sales, the cost prices on the invoices are not listed, as there
  // is no figure for them to explain.
  const hasCosts = costOfSales.lines.some(({ amount }) => amount !== 0);
  const stretches = [
    ...section(lang('Revenue', 'Mapato'), revenue, 'success', () => NOTHING, sales),
    ...section(lang('Cost of Sales', 'Gharama za Mauzo'), costOfSales, 'danger', spentOn, hasCosts ? costs : NOTHING),
    [row(lang('Gross Profit', 'Faida Ghafi'), grossProfit, 'total')],
    ...section(lang('Operating Expenses', 'Gharama za Uendeshaji'), operatingExpenses, 'warning', spentOn),
    [row(lang('Net Profit', 'Faida Halisi'), netProfit, 'total')],
  ];
  const frame = {
    note: lang(
      `${invoiceCount} invoice(s), ${entryCount} journal entry/ies`,
      `ankara ${invoiceCount}, maingizo ${entryCount} ya jarida`,
    ),
    headers: [WORDS.description(), WORDS.quantity(), lang('Unit Amount', 'Kiasi kwa Kimoja'), WORDS.amount()],
  };
  return { stretches, frame };
}

const ofTypes = (documents: AccountingDocument[], types: DocumentType[]) =>
  documents.filter(({ documentType }) => types.includes(documentType));

/** Each figure of the statement, followed by the period's documents behind it. */
export function profitDetailReport(
  statement: ProfitAndLoss,
  documents: AccountingDocument[],
  entryCount: number,
  services: Services = new Set(),
): Report {
  const [sales, purchases] = [ofTypes(documents, SALES), ofTypes(documents, PURCHASES)];
  const { stretches, frame } = explain(statement, {
    sales: together(sales.flatMap(soldIn)),
    costs: together(sales.flatMap((sale) => costIn(sale, services))),
    spentOn: (account) => together(purchases.flatMap((document) => spentIn(document, account))),
    invoiceCount: ofTypes(documents, ['invoice']).length,
    entryCount,
  });
  // The rows here all come from together, which makes plain arrays, so the check for a reader
  // serves only to narrow the type.
  return { ...frame, ...rowsOf(stretches.flatMap((stretch) => ('read' in stretch ? [] : stretch))) };
}

/**
 * Offset and limit count documents, not report rows; one document usually gives several rows.
 */
type ReadDocuments = (offset: number, limit: number) => Promise<Result<{ rows: AccountingDocument[] }>>;

interface Sums {
  /** Of what was sold and what it has cost, and of the purchases on each account. */
  sold: AccountingDocument[];
  bought: AccountingDocument[];
  entryCount: number;
}

/** Where the documents are, the latest first. */
interface Pages {
  sales: ReadDocuments;
  /** Those whose goods have cost something. */
  costs: ReadDocuments;
  purchasesOn: (accountCode: string) => ReadDocuments;
}

/** The same from sums, with the documents as they are wanted. */
export function longProfitDetail(
  statement: ProfitAndLoss,
  { sold, bought, entryCount }: Sums,
  pages: Pages,
  services: Services,
): { frame: Report; longRows: LongRows } {
  // The amount comes from the sums and must match what the pages add up to, because the remainder
  // is fixed before any page is read. The rows that together made from the sums are replaced by
  // the reader.
  const inPages = (
    sums: Explained[],
    count: number,
    read: ReadDocuments,
    explainOne: (document: AccountingDocument) => Explained[],
  ): Behind => ({
    ...together(sums),
    count,
    rows: {
      total: count,
      // Each page goes through the same explaining function as the sums, so both apply the same
      // rules to a document.
      read: async (offset, limit) =>
        mapResult(await read(offset, limit), ({ rows }) =>
          rowsOf(
            tradeOf(rows)
              .flatMap(explainOne)
              .flatMap((explained) => explained.rows),
          ),
        ),
    },
  });
  const { stretches, frame } = explain(statement, {
    sales: inPages(sold.flatMap(soldIn), countOf(sold), pages.sales, soldIn),
    costs: inPages(
      sold.flatMap((sums) => costIn(sums, services)),
      sumBy(sold.flatMap(soldLines), ({ quantity }) => quantity),
      pages.costs,
      (sale) => costIn(sale, services),
    ),
    spentOn: (account) => {
      // The sums are picked by the account on the document itself, whereas documents read later
      // are narrowed line by line in spentIn.
      const own = bought.filter(({ accountCode }) => accountCode === account.accountCode);
      const explainOne = (document: AccountingDocument) => spentIn(document, account);
      return inPages(own.flatMap(explainOne), countOf(own), pages.purchasesOn(account.accountCode), explainOne);
    },
    invoiceCount: countOf(ofTypes(sold, ['invoice'])),
    entryCount,
  });
  // Rows in hand are wrapped as long rows too, so that headings, documents and remainders can be
  // joined in the order of the stretches.
  const long = stretches.map((stretch) => ('read' in stretch ? stretch : rowsInHand(rowsOf(stretch))));
  return { frame, longRows: joinRows(long) };
}
