import { dayOfRecord, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { soldRow, vatRateIn } from '#contract/manufacturing/trade-lines.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { restated } from '#features/manufacturing-records/record-money.ts';

const MOST_RATIO_ROWS = 8;

export interface SaleLine {
  name: string;
  qty: number;
  /** How many times it was sold. */
  count: number;
  /** In shillings, as the customer paid it. */
  paid: number;
  /** In shillings, without VAT. */
  revenue: number;
  day: string;
}

export function parseSales(actions: readonly ManufacturingAction[]): SaleLine[] {
  return actions.flatMap((sale) => {
    const { name, qty, unitPrice } = soldRow(sale.details);
    const price = qty * restated(unitPrice, sale.details);
    const [paid, revenue] = [roundMoney(price), roundMoney(price / (1 + vatRateIn(sale.details)))];
    return name ? { name, qty, count: sale.summedCount ?? 1, paid, revenue, day: dayOfRecord(sale) } : [];
  });
}

/** Summed under a key, in the order in which the keys first occur. */
export function salesBy(sales: readonly SaleLine[], keyOf: (sale: SaleLine) => string) {
  return Array.from(Map.groupBy(sales, keyOf), ([key, lines]) => ({
    key,
    qty: sumBy(lines, ({ qty }) => qty),
    revenue: sumBy(lines, ({ revenue }) => revenue),
  }));
}

/** The cost of all materials, spread over the units of the eight best sellers. */
export function smartRatios(sales: readonly SaleLine[], materialsCost: number) {
  if (materialsCost === 0) return [];
  const best = salesBy(sales, ({ name }) => name)
    .toSorted((one, other) => other.qty - one.qty)
    .slice(0, MOST_RATIO_ROWS);
  const units = sumBy(best, ({ qty }) => qty);
  const perUnit = units === 0 ? 0 : materialsCost / units;
  return best.map(({ key, qty }) => ({ name: key, qty, cost: perUnit * qty, perUnit: qty > 0 ? perUnit : 0 }));
}
