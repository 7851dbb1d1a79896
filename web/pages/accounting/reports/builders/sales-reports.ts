/*
 * Summarises the sales of a period by customer, salesperson or item. Documents are first narrowed
 * to sales of the period, then grouped with the largest first, and the same groups feed both the
 * chart and the table, so that the two agree. The item reports work on opened lines that carry the
 * sign of their document, whereas the other two take the amounts of whole documents.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { moneyCell, type Report, type ReportChart } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountOf, countOf, SALES, signOf, totalOf, tradeIn } from './document-sums.ts';
import { partyKey } from './party-reports.ts';
import { soldLines, type SoldLine } from './sold-lines.ts';
import { largestFirst, shareText, resultCell, sumCell, summaryTable } from './summary-table.ts';

const MOST_BARS = 8;

/**
 * Relies on the groups being sorted already, since it takes the first eight as they come. A single
 * bar compares with nothing, so in that case there is no chart.
 */
function leaders<Item>(groups: [string, Item[]][], sizeOf: (item: Item) => number): ReportChart[] {
  const bars = groups
    .slice(0, MOST_BARS)
    .map(([label, own]) => ({ label, value: sumBy(own, sizeOf), display: formatMoney(sumBy(own, sizeOf)) }));
  return bars.length > 1 ? [{ title: lang('The largest', 'Zinazoongoza'), bars }] : [];
}

const beforeTax = (sale: AccountingDocument) => amountOf(sale, 'subtotalAmount');

/**
 * The name is what the reader sees, the key is what puts sales together. They are the same unless
 * a caller passes its own key. Credit notes lower the amounts but not the number of invoices,
 * which counts that type alone.
 */
function salesBy(
  header: string,
  nameOf: (sale: AccountingDocument) => string,
  sales: AccountingDocument[],
  keyOf = nameOf,
): Report {
  const groups = largestFirst(sales, nameOf, beforeTax, keyOf);
  return {
    charts: leaders(groups, beforeTax),
    ...summaryTable(header, groups, [
      [lang('Invoices', 'Ankara'), (own) => countOf(own.filter((sale) => sale.documentType === 'invoice'))],
      [lang('Sales', 'Mauzo'), sumCell(beforeTax)],
      [WORDS.tax(), (own) => moneyCell(totalOf(own, 'taxAmount'))],
      [WORDS.total(), (own) => moneyCell(totalOf(own, 'totalAmount'))],
    ]),
  };
}

export function salesByCustomer(documents: AccountingDocument[], period: Period): Report {
  return salesBy(
    WORDS.customer(),
    (sale) => sale.customerName || lang(...WALK_IN),
    tradeIn(documents, SALES, period),
    (sale) => partyKey(sale.customerName ? sale : { ...sale, customerName: lang(...WALK_IN) }),
  );
}

export function salesByPerson(documents: AccountingDocument[], period: Period): Report {
  return salesBy(
    lang('Salesperson', 'Muuzaji'),
    (sale) => sale.salesPersonName || lang('Unassigned', 'Hakutajwa'),
    tradeIn(documents, SALES, period),
  );
}

/** What a credit note took back counts against its item. */
function itemLines(documents: AccountingDocument[], period: Period): SoldLine[] {
  // A credit for 3 returned pieces takes 3 off the quantity. One for money only takes off its
  // amount and leaves the quantity alone, so that no goods seem to have come back.
  return tradeIn(documents, SALES, period).flatMap((sale) =>
    soldLines(sale).map((line) => ({
      ...line,
      quantity: line.isMoneyOnly ? 0 : line.quantity * signOf(sale),
      subtotal: line.subtotal * signOf(sale),
    })),
  );
}

const itemName = (line: SoldLine) => line.name || lang('Unnamed', 'Haina jina');
const quantity = (lines: SoldLine[]) => sumBy(lines, (line) => line.quantity);
const revenue = (line: SoldLine) => line.subtotal;
/**
 * Follows the signed quantity: returned goods take their cost back, while a credit of money only
 * has quantity 0, so it lowers the profit by its full amount.
 */
const cost = (line: SoldLine) => line.quantity * line.costPrice;
const profit = (line: SoldLine) => revenue(line) - cost(line);

export function salesByItem(documents: AccountingDocument[], period: Period): Report {
  const lines = itemLines(documents, period);
  const groups = largestFirst(lines, itemName, revenue);
  // Taken over all lines, credits included, so that each share is a part of the net sales.
  const total = sumBy(lines, revenue);
  return {
    charts: leaders(groups, revenue),
    ...summaryTable(WORDS.item(), groups, [
      [WORDS.quantity(), quantity],
      [lang('Sales', 'Mauzo'), sumCell(revenue)],
      [lang('Share', 'Sehemu'), (own) => shareText(sumBy(own, revenue), total)],
    ]),
  };
}

/**
 * Ranked by profit and not by sales, in table and chart alike. Sales of 1,000 that cost 600 give a
 * profit of 400 and a margin of 40%.
 */
export function profitByItem(documents: AccountingDocument[], period: Period): Report {
  const groups = largestFirst(itemLines(documents, period), itemName, profit);
  return {
    note: lang('at what the goods have cost', 'kwa gharama halisi ya bidhaa'),
    charts: leaders(groups, profit),
    ...summaryTable(WORDS.item(), groups, [
      [WORDS.quantity(), quantity],
      [lang('Sales', 'Mauzo'), sumCell(revenue)],
      [lang('Cost', 'Gharama'), sumCell(cost)],
      [lang('Profit', 'Faida'), (own) => resultCell(sumBy(own, profit))],
      [lang('Margin', 'Asilimia ya Faida'), (own) => shareText(sumBy(own, profit), sumBy(own, revenue), 1)],
    ]),
  };
}
