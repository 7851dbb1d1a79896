/*
 * Gathers the plant's records into one set of books and offers every report built from them.
 * `books` joins sales, receipts, expenses, issues and inventory into plain lines; `definitionsOf`
 * wraps each report as a function of the period; the view hands these over once the books have
 * loaded. Periods are applied only when a report is built, so changing one needs no new joining.
 * The two reports on present stock take no period at all.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { detailNumber, detailText, itemRows, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import type { Report, ReportDefinition } from '#documents/reports/report.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { ownLines } from '#features/manufacturing-records/materials.ts';
import { restated } from '#features/manufacturing-records/record-money.ts';
import { materialLines } from '#features/menu-catalogue/catalogue-data.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { paymentMethods } from '../../forms/payment-methods.ts';
import { costName } from '../../forms/usual-costs.ts';
import { isRestaurant } from '../../frame/plant-mode.ts';
import { tradePlace } from '../../frame/records-place.ts';
import { momentOf } from '../../history/detail-columns.ts';
import { PlantReports } from '../../reports/plant-reports.tsx';
import { orders, products, sales } from '../factory-data.ts';
import { modeWords } from '../mode-words.ts';
import {
  dailyProfit,
  dailySales,
  type ExpenseLine,
  expensesReport,
  salesCharts,
  salesSummary,
} from './money-reports.ts';
import { REPORT_PREFIX, type ReportKey, reportTitles } from './report-sections.ts';
import { receiptsReport, stockCapital, stockOnHand, stockPurchases, stockStatus } from './stock-reports.ts';

/**
 * The detail names must match the keys of the expense form's fields. The amount is restated by the
 * record's own details, so that expenses can be added to one another.
 */
function expenseLine(action: ManufacturingAction): ExpenseLine {
  const { details } = action;
  return {
    type: costName(detailText(details, 'Expense type')) || '—',
    method: paymentMethods.label(detailText(details, 'Payment method')),
    shillings: restated(detailNumber(details, 'Amount'), details),
    day: calendarDay(momentOf(action)),
  };
}

const expenses = readFrom(['expense-record'], (actions) => actions.map(expenseLine));
/**
 * Flattens the issues to one row per material: an issue of three materials gives three rows.
 */
const issues = readFrom(['material-issue'], (actions) => actions.flatMap(({ details }) => itemRows(details.items)));

/** Whatever the plant's records call by name, however it came into Inventory. */
function namesUsed(): string[] {
  // Each product counts by its own name, by its recipe lines and by the items of its combo.
  // Sources without data add nothing.
  const parts = (products.data ?? []).flatMap((product) => [product, ...product.recipe, ...product.comboItems]);
  const made = (orders.data ?? []).map(({ productName }) => productName);
  return [...made, ...[...(issues.data ?? []), ...parts].map(({ name }) => name)];
}

/**
 * `orders` and `products` are listed because `namesUsed` reads them within this function. Note the
 * two uses of the receipts: the reports on purchases and profit get only `ownLines`, while stock
 * is worked out from all material lines.
 */
const books = joined([sales, materialLines, expenses, issues, orders, products, inventory], () => ({
  sold: sales.data ?? [],
  received: ownLines(materialLines.data ?? []),
  paid: expenses.data ?? [],
  stock: stockOnHand(materialLines.data ?? [], issues.data ?? [], namesUsed(), inventory.data ?? [], isRestaurant()),
}));

/**
 * Both ends belong to the period, so a sale on its last day is kept. The days are compared as
 * text, which needs them and the period's ends in the same year-first form. A null period keeps
 * everything.
 */
function within<Line extends { day: string }>(lines: readonly Line[], period: Period | null): readonly Line[] {
  return period ? lines.filter(({ day }) => day >= period.start && day <= period.end) : lines;
}

function definitionsOf({ sold, received, paid, stock }: NonNullable<typeof books.data>): ReportDefinition[] {
  const { product } = modeWords();
  // `build` is kept as a function, so no report is computed until it is asked for.
  const report = (key: ReportKey, build: (period: Period | null) => Report) => ({
    key,
    label: reportTitles()[key],
    place: tradePlace(),
    build,
  });
  // Inventory tells it for the chosen branch or shop.
  const ofStock = { isUndated: true, place: '' };
  // `ofStock` is spread last because it must override the `place` set by `report`. Daily sales is
  // left out for a restaurant, as it is in the menu sections; the keys of both lists have to stay
  // in step.
  return [
    report('sales', (period) => salesSummary(within(sold, period), product)),
    report('receipts', (period) => receiptsReport(within(received, period))),
    ...(isRestaurant() ? [] : [report('daily-sales', (period) => dailySales(within(sold, period)))]),
    report('expenses', (period) => expensesReport(within(paid, period))),
    report('daily-pnl', (period) => dailyProfit(within(sold, period), within(received, period), within(paid, period))),
    { ...report('stock-status', () => stockStatus(stock)), ...ofStock },
    report('stock-purchases', (period) => stockPurchases(within(received, period))),
    { ...report('stock-capital', () => stockCapital(stock)), ...ofStock },
    report('charts', (period) => salesCharts(within(sold, period), product)),
  ];
}

/**
 * The `key` changes with the plant's mode, so switching between restaurant and factory mounts the
 * reports afresh instead of keeping state from the other set.
 */
export function View() {
  useFresh(books, 30_000);
  useFresh(inventory);
  return (
    <Loaded resource={books}>
      {(data) => (
        <PlantReports key={String(isRestaurant())} defs={definitionsOf(data)} prefix={REPORT_PREFIX} revision={data} />
      )}
    </Loaded>
  );
}
