/*
 * Feeds a report center with three definitions that cover its main outcomes: a filled report, one
 * without rows and one that fails to load. The filled report derives its figures, chart, table and
 * total from a single stock list, so they agree with each other. The hub shows the same stock
 * value.
 */
import { Boxes, TrendingUp, WifiOff } from 'lucide-preact';
import { sumBy } from '#contract/money.ts';
import { fail } from '#core/requests/request.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import { moneyCell, type ReportDefinition } from '#documents/reports/report.ts';

/**
 * The last name contains < and >, which have to appear as text and not be read as markup.
 */
const STOCK = [
  { name: 'Cement 42.5R', quantity: 1240, value: 22_320_000 },
  { name: 'Iron sheets, gauge 28', quantity: 310, value: 8_060_000 },
  { name: 'Bolts <10mm, nuts >5mm', quantity: 12, value: 30_000 },
];
/**
 * Computed once and reused in the report's figure, its totals row and the hub: 22,320,000 +
 * 8,060,000 + 30,000 = 30,410,000.
 */
const stockValue = moneyCell(sumBy(STOCK, (item) => item.value));

const REPORTS: ReportDefinition[] = [
  {
    key: 'valuation',
    label: 'Stock Valuation',
    desc: 'What is on hand, and what it is worth.',
    icon: Boxes,
    // Each row, and `totals` too, must keep the order and length of `headers`. Stock under 20 is
    // marked Low: the bolts at 12 are, the iron sheets at 310 are not, and exactly 20 would count
    // as in stock.
    build: () => ({
      kpis: [
        { label: 'Items', value: STOCK.length },
        { label: 'Stock value', value: stockValue, tone: 'success' },
      ],
      charts: [
        {
          title: 'Value by item',
          bars: STOCK.map(({ name, value }) => ({ label: name, value, display: moneyCell(value).text })),
        },
      ],
      headers: ['Item', 'Status', 'Quantity', 'Value'],
      rows: STOCK.map(({ name, quantity, value }) => [
        name,
        quantity < 20
          ? { text: 'Low', tone: 'warning', badge: true }
          : { text: 'In stock', tone: 'success', badge: true },
        quantity,
        moneyCell(value),
      ]),
      totals: ['Total', '', '', stockValue],
    }),
  },
  {
    key: 'movements',
    label: 'Stock Movements',
    desc: 'A report with nothing in its period.',
    icon: TrendingUp,
    build: () => ({ headers: ['Date', 'Item', 'Quantity'], rows: [] }),
  },
  {
    key: 'expiry',
    label: 'Expiring Stock',
    desc: 'A report whose data cannot be loaded.',
    icon: WifiOff,
    // `build` may return a failed result in place of a report. Its key is not listed in
    // `managementKeys`.
    build: () => fail('The stock service did not answer.'),
  },
];

export function Showcase() {
  return (
    <ReportCenter
      idPrefix="kitRc"
      moduleLabel="Stock Reports"
      defs={REPORTS}
      hub={{ title: 'Stock Reports', kpis: () => [{ label: 'Stock value', value: stockValue }] }}
      managementBundle
      managementKeys={['valuation', 'movements']}
    />
  );
}
