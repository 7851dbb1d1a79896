/*
 * Works out what stock the plant holds and lays out the reports on receipts, purchases, stock
 * status and capital. `stockOnHand` merges receipts, issues, used names and Inventory into one
 * list of material costs, which the status and capital reports then only sort and format. The
 * other two reports work straight from the received lines. Names are compared through `nameKey`
 * throughout the merge, so both sides of a lookup must use it.
 */
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { type ItemRow } from '#contract/manufacturing/action.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { formatNumber, formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import type { Report } from '#documents/reports/report.ts';
import { asCarried, restate } from '#features/financial-data/restate.ts';
import { type MaterialCost, type MaterialLine, unitCostsOf } from '#features/manufacturing-records/materials.ts';
import { WORDS } from '#ui/common-words.ts';
import { shillingCell, shillingKpi } from '../../reports/shilling-cell.ts';

const words = () => ({
  item: lang('Item', 'Bidhaa'),
  qty: lang('Qty', 'Kiasi'),
  cost: lang('Cost (TZS)', 'Gharama'),
  value: lang('Value (TZS)', 'Thamani'),
});

/**
 * The trim removes the space left over when there is no unit.
 */
const withUnit = (qty: number | null, unit: string) => `${formatQuantity(qty)} ${unit}`.trim();
const byName = (one: MaterialCost, other: MaterialCost) => one.name.localeCompare(other.name);
const costOf = (lines: readonly MaterialLine[]) => sumBy(lines, ({ shillings }) => shillings);
const valueOf = (stock: readonly MaterialCost[]) => sumBy(stock, ({ totalCost }) => totalCost);

/**
 * What Inventory holds of each material and of all else that the plant `names`: what it makes, sells and cooks with. Of a
 * material that Inventory doesn't keep, all that was received, less what was issued to production at its average cost. A
 * restaurant has eaten it.
 */
export function stockOnHand(
  received: readonly MaterialLine[],
  issued: readonly ItemRow[],
  names: readonly string[],
  inventory: readonly Item[],
  isRestaurant: boolean,
): MaterialCost[] {
  const stocked = inventory.filter(holdsStock);
  // A later entry overwrites an earlier one with the same key, so present names must come after
  // former ones. If one item used to be called Flour and another is called Flour now, the key
  // leads to the second.
  const goods = new Map([
    ...stocked.flatMap((item) => (item.earlierNames ?? []).map((name) => [nameKey(name), item] as const)),
    ...stocked.map((item) => [nameKey(item.name), item] as const),
  ]);
  const used = Map.groupBy(issued, ({ name }) => nameKey(name));
  // Gives receipts booked under a former name the item's present name, so that they are costed
  // together with the newer ones. Names that Inventory lacks stay as written.
  const lines = received.map((line) => ({ ...line, name: goods.get(nameKey(line.name))?.name ?? line.name }));
  // Adds a zero entry for each used name that Inventory knows, so an item shows up even if no
  // receipt of it exists. Unknown names are dropped.
  const known = names.flatMap((named) => {
    const { name, unitOfMeasure: unit = '' } = goods.get(nameKey(named)) ?? {};
    return name ? [[nameKey(name), { name, unit, totalQty: 0, totalCost: 0, unitCost: 0 }] as const] : [];
  });
  // Received costs come second and replace the zero entries with the same key. In the other order,
  // the zeros would wipe out the received quantities and costs.
  return [...new Map([...known, ...unitCostsOf(lines)])].flatMap(([key, material]) => {
    const item = goods.get(key);
    if (!item && isRestaurant) return [];
    if (item) {
      // For an item in Inventory its own count decides, and the issues are not subtracted. A
      // missing quantity counts as 0.
      const totalQty = item.quantityOnHand ?? 0;
      // Without an average cost in Inventory, the average of the receipts is used, or 0 if there
      // were none.
      const unitCost =
        item.averageUnitCost === undefined ? material.unitCost : restate(asCarried(item), item.averageUnitCost);
      return { ...material, totalQty, unitCost, totalCost: totalQty * unitCost };
    }
    // Quantity and value go down together, which leaves the unit cost unchanged: 100 received for
    // 50,000 cost 500 each, so after issuing 30 there remain 70 worth 35,000.
    const gone = sumBy(used.get(key) ?? [], ({ qty }) => qty);
    return {
      ...material,
      totalQty: material.totalQty - gone,
      totalCost: material.totalCost - gone * material.unitCost,
    };
  });
}

/**
 * 'Receipts' counts the lines and 'Items' the distinct materials, so three deliveries of sugar
 * give 3 and 1.
 */
export function receiptsReport(lines: readonly MaterialLine[]): Report {
  const materials = [...unitCostsOf(lines).values()].toSorted(byName);
  return {
    kpis: [
      { label: lang('Receipts', 'Risiti'), value: lines.length },
      { label: lang('Items', 'Bidhaa'), value: materials.length },
      shillingKpi(lang('Total cost', 'Gharama'), costOf(lines)),
    ],
    headers: [words().item, words().qty, words().cost],
    rows: materials.map(({ name, totalQty, unit, totalCost }) => [
      name,
      withUnit(totalQty, unit),
      shillingCell(totalCost),
    ]),
  };
}

/**
 * Reverses the given order without sorting by day, so the newest purchase comes first only if the
 * lines arrive oldest first.
 */
export function stockPurchases(lines: readonly MaterialLine[]): Report {
  return {
    kpis: [
      { label: lang('Purchases', 'Manunuzi'), value: lines.length },
      shillingKpi(lang('Total cost', 'Gharama jumla'), costOf(lines)),
    ],
    headers: [WORDS.date(), words().item, words().qty, words().cost],
    rows: lines
      .toReversed()
      .map(({ day, name, qty, unit, shillings }) => [
        formatCalendarDate(day),
        name,
        withUnit(qty, unit),
        shillingCell(shillings),
      ]),
  };
}

/**
 * With nothing on hand the unit cost is shown as 0, even if an average is known.
 */
export function stockStatus(stock: readonly MaterialCost[]): Report {
  return {
    kpis: [
      { label: lang('Stock lines', 'Aina za stoo'), value: stock.length },
      shillingKpi(lang('Stock value', 'Thamani ya stoo'), valueOf(stock)),
    ],
    headers: [
      words().item,
      lang('Qty on hand', 'Kiasi kilichopo'),
      lang('Avg unit cost', 'Wastani wa bei'),
      words().value,
    ],
    rows: stock
      .toSorted(byName)
      .map(({ name, totalQty, unit, unitCost, totalCost }) => [
        name,
        withUnit(totalQty, unit),
        shillingCell(totalQty ? unitCost : 0),
        shillingCell(totalCost),
      ]),
  };
}

export function stockCapital(stock: readonly MaterialCost[]): Report {
  const total = valueOf(stock);
  // The check on the total avoids dividing by zero when the stock has no value. A material worth
  // 25,000 out of 200,000 has a share of 12.5%.
  const shareOf = (value: number) => `${formatNumber(total ? (value / total) * 100 : 0, 1)}%`;
  return {
    kpis: [
      shillingKpi(lang('Total stock capital', 'Mtaji wa stoo'), total),
      { label: lang('Stock lines', 'Aina'), value: stock.length },
    ],
    headers: [words().item, words().qty, words().value, lang('% of capital', '% ya mtaji')],
    rows: stock
      .toSorted((one, other) => other.totalCost - one.totalCost)
      .map(({ name, totalQty, unit, totalCost }) => [
        name,
        withUnit(totalQty, unit),
        shillingCell(totalCost),
        shareOf(totalCost),
      ]),
  };
}
