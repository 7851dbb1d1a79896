/*
 * Turns sale, material and expense lines into reports made of headline figures, headers, rows and,
 * in one case, charts. The functions keep no state and sum whatever lines they are given, so the
 * caller must narrow them to a period first. Figures and rows of a report are built from the same
 * lines and therefore agree. Sales count by their revenue without VAT, not by what the customer
 * paid.
 */
import { inOrder } from '#contract/in-order.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Report, ReportChart } from '#documents/reports/report.ts';
import type { MaterialLine } from '#features/manufacturing-records/materials.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { WORDS } from '#ui/common-words.ts';
import { gainTone } from '#ui/theme/tone.ts';
import { shillingCell, shillingKpi } from '../../reports/shilling-cell.ts';
import { type SaleLine, salesBy } from '../products/sale-lines.ts';

/**
 * Also limits the table rows under the charts, not only the bars.
 */
const MOST_BARS = 10;
/**
 * Counts days that have sales, not calendar days, so the chart can span more than a month.
 */
const MOST_CHART_DAYS = 31;

export interface ExpenseLine {
  type: string;
  method: string;
  shillings: number;
  day: string;
}

/**
 * A function, so that the labels are looked up when a report is built and not once at import.
 */
const words = () => ({
  revenue: lang('Revenue', 'Mapato'),
  revenueColumn: lang('Revenue (TZS)', 'Mapato'),
  materials: lang('Materials', 'Malighafi'),
  expenses: lang('Expenses', 'Matumizi'),
  unitsSold: lang('Units sold', 'Zilizouzwa'),
});

const revenueOf = (sales: readonly SaleLine[]) => sumBy(sales, ({ revenue }) => revenue);
/**
 * Asks only for `shillings`, so material lines and expense lines can both be summed with it.
 */
const spent = (lines: readonly { shillings: number }[]) => sumBy(lines, ({ shillings }) => shillings);

/**
 * Adds up `count` instead of counting lines, because one line can stand for several sales: lines
 * with counts 1 and 5 make 6.
 */
const salesKpis = (sales: readonly SaleLine[]) => [
  { label: lang('Sales', 'Mauzo'), value: sumBy(sales, ({ count }) => count) },
  shillingKpi(words().revenue, revenueOf(sales)),
];

export function salesSummary(sales: readonly SaleLine[], itemLabel: string): Report {
  // Groups by the exact name, so two spellings of a product make two rows.
  const items = salesBy(sales, ({ name }) => name).toSorted((one, other) => one.key.localeCompare(other.key));
  return {
    kpis: [...salesKpis(sales), { label: lang('Items', 'Bidhaa'), value: items.length }],
    headers: [itemLabel, lang('Qty', 'Kiasi'), words().revenueColumn],
    rows: items.map(({ key, qty, revenue }) => [key, qty, shillingCell(revenue)]),
  };
}

/**
 * In the units column a line with quantity 0 counts as one unit: quantities 3 and 0 give 4. The
 * arguments to `inOrder` are swapped to put the newest day first.
 */
export function dailySales(sales: readonly SaleLine[]): Report {
  const days = [...Map.groupBy(sales, ({ day }) => day)].toSorted(([one], [other]) => inOrder(other, one));
  return {
    kpis: [...salesKpis(sales), { label: lang('Days', 'Siku'), value: days.length }],
    headers: [WORDS.date(), words().unitsSold, words().revenueColumn],
    rows: days.map(([day, sold]) => [
      formatCalendarDate(day) || '—',
      sumBy(sold, ({ qty }) => qty || 1),
      shillingCell(revenueOf(sold)),
    ]),
  };
}

export function expensesReport(expenses: readonly ExpenseLine[]): Report {
  // Ranks types by their sum, not by their largest entry: one rent of 300 loses to two fuel
  // entries of 200. With no expenses `top` is undefined, and the figure falls back to a dash.
  const [top] = [...Map.groupBy(expenses, ({ type }) => type)].toSorted(
    ([, one], [, other]) => spent(other) - spent(one),
  );
  return {
    kpis: [
      { label: lang('Entries', 'Rekodi'), value: expenses.length },
      shillingKpi(lang('Total expenses', 'Jumla ya matumizi'), spent(expenses)),
      { label: lang('Top type', 'Aina kubwa'), value: top?.[0] ?? '—' },
    ],
    headers: [WORDS.date(), WORDS.type(), lang('Payment', 'Malipo'), lang('Amount (TZS)', 'Kiasi')],
    rows: expenses
      .toSorted((one, other) => inOrder(other.day, one.day))
      .map(({ day, type, method, shillings }) => [
        formatCalendarDate(day) || '—',
        type,
        method,
        shillingCell(shillings),
      ]),
  };
}

/**
 * Materials weigh on the day they were received, not on the day they were used, so a day with a
 * large delivery can show a loss.
 */
export function dailyProfit(
  sales: readonly SaleLine[],
  materials: readonly MaterialLine[],
  expenses: readonly ExpenseLine[],
): Report {
  const byDay = <Line extends { day: string }>(lines: readonly Line[]) => Map.groupBy(lines, ({ day }) => day);
  const [sold, received, paid] = [byDay(sales), byDay(materials), byDay(expenses)] as const;
  const netCell = (net: number) => ({ ...shillingCell(net), tone: gainTone(net) }) as const;
  // Takes the days of all three sources, so a day with nothing but an expense still gets its row.
  // The plain text sort gives calendar order only while `day` is written year first.
  const days = [...new Set([...sold.keys(), ...received.keys(), ...paid.keys()])].toSorted().toReversed();
  // Equals the sum of the last column, since every line falls under exactly one day.
  const net = revenueOf(sales) - spent(materials) - spent(expenses);
  return {
    kpis: [
      shillingKpi(words().revenue, revenueOf(sales)),
      shillingKpi(words().materials, spent(materials)),
      shillingKpi(words().expenses, spent(expenses)),
      { ...shillingKpi(lang('Net', 'Halisi'), net), tone: gainTone(net) },
    ],
    headers: [
      WORDS.date(),
      words().revenue,
      words().materials,
      words().expenses,
      lang('Profit / Loss', 'Faida/Hasara'),
    ],
    rows: days.map((day) => {
      // Must stay in the order of the headers, because the cells are spread by position. Revenue
      // 1,000, materials 600 and expenses 500 give a net of -100.
      const figures = [
        revenueOf(sold.get(day) ?? []),
        spent(received.get(day) ?? []),
        spent(paid.get(day) ?? []),
      ] as const;
      return [formatCalendarDate(day), ...figures.map(shillingCell), netCell(figures[0] - figures[1] - figures[2])];
    }),
  };
}

export function salesCharts(sales: readonly SaleLine[], itemLabel: string): Report {
  const items = salesBy(sales, ({ name }) => name);
  // Ranks the same grouped items by either figure, so the two item charts can show different
  // products.
  const best = (figure: 'qty' | 'revenue') =>
    items.toSorted((one, other) => other[figure] - one[figure]).slice(0, MOST_BARS);
  const revenueBar = (label: string, value: number) => ({ label, value, display: moneyText(value) });
  // Sorted oldest first, so the negative slice keeps the latest days: of 40 selling days, the
  // first 9 drop out.
  const days = salesBy(sales, ({ day }) => day)
    .toSorted((one, other) => inOrder(one.key, other.key))
    .slice(-MOST_CHART_DAYS);
  const charts: ReportChart[] = [
    {
      title: lang('Revenue by item', 'Mapato kwa bidhaa'),
      bars: best('revenue').map(({ key, revenue }) => revenueBar(key, revenue)),
    },
    { title: words().unitsSold, bars: best('qty').map(({ key, qty }) => ({ label: key, value: qty })) },
    {
      title: lang('Revenue by day', 'Mapato kwa siku'),
      bars: days.map(({ key, revenue }) => revenueBar(formatCalendarDate(key), revenue)),
    },
  ];
  return {
    kpis: salesKpis(sales),
    charts: sales.length > 0 ? charts : [],
    headers: [itemLabel, words().unitsSold, words().revenueColumn],
    rows: best('revenue').map(({ key, qty, revenue }) => [key, qty, shillingCell(revenue)]),
  };
}
