/*
 * Builds the figures, tables and charts of each business report from documents that are already
 * fetched, signed and restated. A caller picks a builder from `reportBuilders` by its key and
 * hands over the lists; the builder groups them, sums each group and returns a plain `Report`,
 * with no requests and no state kept. Credits arrive with negative totals, so plain addition takes
 * them off. `hubFigures` stands apart from the record and gives only headline sums.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { inOrder } from '#contract/in-order.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { moneyCell, type Report, type ReportKpi } from '#documents/reports/report.ts';
import { statusWords } from '#features/business-overview/invoice-statuses.ts';
import { WORDS } from '#ui/common-words.ts';
import { gainTone } from '#ui/theme/tone.ts';
import type { Tone } from '#ui/theme/tone.ts';
import type { ReportDocument, ReportDocuments } from './report-documents.ts';
import type { BusinessReportKey } from './report-list.ts';

const CHARTED_PRODUCTS = 12;
/**
 * Counts days that have sales, not days of the calendar, so fourteen bars may span more than two
 * weeks.
 */
const CHARTED_DAYS = 14;

type Amount = 'totalAmount' | 'taxAmount' | 'paidAmount' | 'outstandingAmount';

/**
 * Relies on the sign set in `reportDocument`: an invoice of 1,000 and a credit note of 200 sum to
 * 800. A credit adds nothing to the paid or outstanding sums, as both are 0 on it.
 */
const sumOf = (documents: ReportDocument[], amount: Amount = 'totalAmount') =>
  sumBy(documents, (document) => document[amount]);
const moneyKpi = (label: string, amount: number, tone?: Tone): ReportKpi => ({ label, value: moneyCell(amount), tone });
const share = (part: number, whole: number) => `${wholePercentOf(part, whole)}%`;
const bar = (label: string, value: number) => ({ label, value, display: formatMoney(value) });

/** A name alone never tells who somebody is. */
const partyKey = ({ customerId, party }: ReportDocument) => nameKey(customerId || party);

/**
 * Largest total first, whatever other amounts the caller shows. Groups with equal totals keep the
 * order in which their first documents came, since the sort is stable.
 */
function largestGroups(documents: ReportDocument[], keyOf: (document: ReportDocument) => string) {
  return [...Map.groupBy(documents, keyOf)].toSorted(([, first], [, second]) => sumOf(second) - sumOf(first));
}

/**
 * Items are matched by exact name, so two products with one name share a row, and lines without a
 * name gather in one group. Credit lines are negative: 5 sold and 2 credited leave a quantity of
 * 3.
 */
function soldItems(sales: ReportDocument[]) {
  const byName = Map.groupBy(
    sales.flatMap((sale) => sale.lines),
    (line) => line.name || lang('Unnamed', 'Bila jina'),
  );
  // `total` is whatever the caller left in `line.total`: with tax for the charts, before tax for
  // the profit report. The order follows that same figure, and `chartsReport` relies on it when it
  // cuts the list.
  return [...byName]
    .map(([name, own]) => ({
      name,
      qty: sumBy(own, (line) => line.qty),
      total: sumBy(own, (line) => line.total),
      cost: sumBy(own, (line) => line.cost),
    }))
    .toSorted((first, second) => second.total - first.total);
}

const withDrafts = () => lang('with drafts and VAT', 'pamoja na rasimu na VAT');

/**
 * Receivables are summed from `owing`, not `sales`, so debts from earlier books count there but
 * not in the revenue.
 */
export function hubFigures({ sales, owing, expenses, bills }: ReportDocuments): ReportKpi[] {
  // Credits from suppliers sit in `bills` with a minus and lower the spending: expenses of 300,
  // bills of 250 and a credit of 50 give 500.
  const spent = sumOf([...expenses, ...bills]);
  const net = sumOf(sales) - spent;
  const figures = [
    moneyKpi(lang('Revenue', 'Mapato'), sumOf(sales), 'success'),
    moneyKpi(lang('Expenses', 'Matumizi'), spent, 'danger'),
    moneyKpi(lang('Net', 'Halisi'), net, gainTone(net)),
    moneyKpi(lang('Receivables', 'Madeni ya wateja'), sumOf(owing, 'outstandingAmount')),
  ];
  return figures.map((figure) => ({ ...figure, caption: withDrafts() }));
}

/** Their money is that of whole invoices, of which duty that a client pays back is no sale. */
function moneyNote(sales: ReportDocument[]): string | undefined {
  // Paid 600 and outstanding 600 on a total of 1,000 make 1,200, above 1,001, so the note is due;
  // a sum of 1,000.50 is let pass as rounding. The floor of 0 is for credits: at a total of -500
  // their 0 paid and 0 outstanding would otherwise exceed -499 and bring up the note every time.
  const isMore = (sale: ReportDocument) => sale.paidAmount + sale.outstandingAmount > Math.max(sale.totalAmount, 0) + 1;
  return sales.some(isMore)
    ? lang(
        'Paid and outstanding include what is no sale, such as duty paid for a client.',
        'Kilicholipwa na kinachodaiwa kina pia kisicho mauzo, kama ushuru uliolipwa kwa niaba ya mteja.',
      )
    : undefined;
}

/**
 * Rows are grouped by the shown label, so statuses with the same words share one row. Credit notes
 * are taken out first, whatever their status. Each document falls in exactly one row, so the
 * amounts add up to the total sales.
 */
function salesReport({ sales }: ReportDocuments): Report {
  return {
    note: moneyNote(sales),
    kpis: [
      { ...moneyKpi(lang('Total sales', 'Jumla ya mauzo'), sumOf(sales)), caption: withDrafts() },
      moneyKpi(WORDS.tax(), sumOf(sales, 'taxAmount')),
      moneyKpi(lang('Collected', 'Yaliyokusanywa'), sumOf(sales, 'paidAmount'), 'success'),
      moneyKpi(lang('Outstanding', 'Yanayodaiwa'), sumOf(sales, 'outstandingAmount'), 'danger'),
    ],
    headers: [WORDS.status(), lang('Invoices', 'Ankara'), WORDS.amount()],
    rows: [
      ...Map.groupBy(sales, (sale) =>
        sale.isCredit ? lang('Credit notes', 'Hati za krediti') : statusWords(sale.status).label,
      ),
    ].map(([label, own]) => [label, own.length, moneyCell(sumOf(own))]),
  };
}

/** Line totals hold their VAT, which is no profit. */
function itemsReport({ sales }: ReportDocuments): Report {
  // Puts the net amount in place of the total, so that `soldItems` sums and sorts before tax.
  // Lines are copied, not changed, because the same document objects are kept for the other
  // reports on the period.
  const items = soldItems(
    sales.map((sale) => ({ ...sale, lines: sale.lines.map((line) => ({ ...line, total: line.net })) })),
  );
  // These sums come from the lines, not from `totalAmount`, so they need not match the sales
  // report.
  const [revenue, cost] = [sumBy(items, (item) => item.total), sumBy(items, (item) => item.cost)];
  const labels = {
    revenue: lang('Sales before tax', 'Mauzo kabla ya kodi'),
    cost: lang('Cost', 'Gharama'),
    profit: lang('Profit', 'Faida'),
  };
  // An item with net sales of 1,000 and a cost of 700 shows a profit of 300 and a margin of 30%.
  // Breaking even still takes the success tone.
  return {
    kpis: [
      moneyKpi(labels.revenue, revenue),
      moneyKpi(labels.cost, cost),
      moneyKpi(labels.profit, revenue - cost, revenue >= cost ? 'success' : 'danger'),
    ],
    headers: [
      WORDS.product(),
      WORDS.quantity(),
      labels.revenue,
      labels.cost,
      labels.profit,
      lang('Margin', 'Kiwango cha faida'),
    ],
    rows: items.map((item) => [
      item.name,
      item.qty,
      moneyCell(item.total),
      moneyCell(item.cost),
      moneyCell(item.total - item.cost),
      share(item.total - item.cost, item.total),
    ]),
  };
}

/**
 * Serves customers and suppliers alike; only the headers and the documents differ.
 */
function partiesReport(documents: ReportDocument[], partyHeader: string, countHeader: string): Report {
  // One list drives the figures, the headers and the cells, so a new amount needs one entry here
  // and the columns stay in step.
  const amounts: [string, Amount][] = [
    [WORDS.amount(), 'totalAmount'],
    [lang('Paid', 'Imelipwa'), 'paidAmount'],
    [lang('Outstanding', 'Inadaiwa'), 'outstandingAmount'],
  ];
  // Credits lower a party's amount but are not counted: three invoices of 300 and a credit of 100
  // show 3 and 800. The name is that of the group's first document.
  return {
    kpis: amounts.map(([label, amount]) => moneyKpi(label, sumOf(documents, amount))),
    headers: [partyHeader, countHeader, ...amounts.map(([label]) => label)],
    rows: largestGroups(documents, partyKey).map(([, own]) => [
      own[0]?.party ?? '—',
      own.filter(({ isCredit }) => !isCredit).length,
      ...amounts.map(([, amount]) => moneyCell(sumOf(own, amount))),
    ]),
  };
}

function receivablesReport({ owing }: ReportDocuments): Report {
  // Drafts are left out here, while the hub's receivables include them, so the two sums can
  // differ. Paid sales and credits drop out because their outstanding amount is 0.
  const unpaid = owing.filter((sale) => sale.status !== 'draft' && sale.outstandingAmount > 0);
  return {
    kpis: [
      { label: lang('Invoices', 'Ankara'), value: unpaid.length },
      moneyKpi(lang('Outstanding', 'Inadaiwa'), sumOf(unpaid, 'outstandingAmount'), 'danger'),
    ],
    headers: [WORDS.invoice(), WORDS.customer(), lang('Due', 'Mwisho'), lang('Outstanding', 'Inadaiwa')],
    rows: unpaid
      .toSorted((first, second) => inOrder(first.dueDate, second.dueDate))
      .map((sale) => [
        sale.referenceNumber,
        sale.party,
        formatCalendarDate(sale.dueDate),
        moneyCell(sale.outstandingAmount),
      ]),
  };
}

function expensesReport({ expenses }: ReportDocuments): Report {
  // Expenses without a category form one group, which counts as a category in the figures too.
  const categories = largestGroups(expenses, (expense) => expense.category || lang('Uncategorised', 'Bila kundi'));
  // Each share is of all expenses: 300 out of 1,200 is 25%. With no expenses there are no rows, so
  // no share is worked out against a zero total.
  return {
    kpis: [
      { label: lang('Entries', 'Maingizo'), value: expenses.length },
      { ...moneyKpi(lang('Total expenses', 'Jumla ya matumizi'), sumOf(expenses), 'danger'), caption: withDrafts() },
      { label: lang('Categories', 'Makundi'), value: categories.length },
    ],
    headers: [WORDS.category(), WORDS.amount(), lang('Share', 'Sehemu')],
    rows: categories.map(([category, own]) => [category, moneyCell(sumOf(own)), share(sumOf(own), sumOf(expenses))]),
  };
}

function chartsReport({ sales }: ReportDocuments): Report {
  // Products whose credits cancel or exceed their sales are dropped before the cut, so they take
  // none of the twelve places. The revenue figure below covers the charted products only, with
  // tax.
  const items = soldItems(sales)
    .filter((item) => item.total > 0)
    .slice(0, CHARTED_PRODUCTS);
  // Sales without a usable day are dropped, and the sort must come before the cut, because the
  // negative slice keeps the end of the list.
  const days = [...Map.groupBy(sales, (sale) => calendarDay(sale.issueDate))]
    .filter(([day]) => day)
    .toSorted(([first], [second]) => first.localeCompare(second))
    .slice(-CHARTED_DAYS);
  const byProduct = {
    title: lang('Revenue by product', 'Mapato kwa bidhaa'),
    bars: items.map((item) => bar(item.name, item.total)),
  };
  // A day sums whole documents while a product sums lines, so the two charts need not reach the
  // same total.
  const byDay = {
    title: lang('Revenue by day', 'Mapato kwa siku'),
    bars: days.map(([day, own]) => bar(formatCalendarDate(day), sumOf(own))),
  };
  // One day alone shows no course over time, so that chart needs at least two; the product chart
  // needs one bar.
  return {
    kpis: [
      moneyKpi(
        lang('Revenue', 'Mapato'),
        sumBy(items, (item) => item.total),
      ),
      { label: lang('Products', 'Bidhaa'), value: items.length },
    ],
    charts: [...(items.length > 0 ? [byProduct] : []), ...(days.length > 1 ? [byDay] : [])],
    headers: [WORDS.product(), lang('Revenue', 'Mapato')],
    rows: items.map((item) => [item.name, moneyCell(item.total)]),
  };
}

/** Each is given the documents of the chosen period. */
export const reportBuilders: Record<BusinessReportKey, (documents: ReportDocuments) => Report> = {
  sales: salesReport,
  items: itemsReport,
  // The note survives the spread because `partiesReport` returns none of its own.
  customers: ({ sales }) => ({
    note: moneyNote(sales),
    ...partiesReport(sales, WORDS.customer(), lang('Invoices', 'Ankara')),
  }),
  receivables: receivablesReport,
  expenses: expensesReport,
  purchases: ({ bills }) => partiesReport(bills, WORDS.supplier(), lang('Bills', 'Bili')),
  charts: chartsReport,
};
