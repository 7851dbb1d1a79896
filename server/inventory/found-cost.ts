import { daysBetween } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import type { BilledGoods } from './billed-goods.ts';
import type { CountedGoods, RecordedCount } from './goods-counts.ts';
import { restOf } from './opening-share.ts';

interface Priced {
  quantity: number;
  /** The record of a count that missed them. */
  costFrom?: string | undefined;
  /** What bills have charged for one. */
  bookCost?: number;
}

/** Nearly all counts as all, and hardly any as none. */
function asFarAs(available: number, quantity: number): number {
  if (available * 5 >= quantity * 4) return quantity;
  return available * 5 <= quantity ? 0 : available;
}

/** Each bill pays once: what counts have found before had come by the first ones. */
function billedFor(quantity: number, bills: readonly BilledGoods[], foundBefore: number) {
  let [before, billed, cost] = [Math.max(foundBefore, 0), 0, 0];
  for (const bill of bills) {
    const taken = Math.min(Math.max(bill.quantity - before, 0), quantity - billed);
    before = Math.max(before - bill.quantity, 0);
    billed += taken;
    cost += (bill.cost * taken) / bill.quantity;
  }
  return { billed, bookCost: cost / billed };
}

/**
 * What a shop had missed comes back as it left, unless a bill was for it. Else it has cost what the others miss between two
 * counts of this one, and then what bills have charged. Without any of these it takes the shop's average.
 */
export function pricesOf(count: RecordedCount, quantity: number, { isSold, counts, bills }: CountedGoods): Priced[] {
  const { warehouseId, day, records } = count;
  const place = counts.findIndex((one) => one.records === records);
  const earlier = place < 0 ? counts.filter((one) => one.day <= day) : counts.slice(0, place);
  const here = counts.filter((one) => one.warehouseId === warehouseId);
  const from = here.findLast((one) => one.day < day)?.day ?? '';
  const until = here.find((one) => one.day > day)?.day ?? '9999';
  const daysTo = (one: RecordedCount) => Math.abs(daysBetween(day, one.day));

  const charged = (wanted: number) =>
    billedFor(
      wanted,
      bills.filter((bill) => bill.day <= day),
      sumBy(earlier, restOf),
    );
  const back = here.find((one) => one.day >= from && one.day <= day && one.found * -5 >= quantity * 4);
  const asItLeft = { quantity, costFrom: back?.records[0]?.id };
  if (!isSold || (back && charged(quantity).billed === 0)) return [asItLeft];

  const missed = counts
    .filter((one) => one.warehouseId !== warehouseId && one.found < 0 && one.day >= from && one.day <= until)
    .toSorted((one, next) => daysTo(one) - daysTo(next));
  const carried = asFarAs(-sumBy(missed, ({ found }) => found), quantity);
  const { billed, bookCost } = charged(quantity - carried);
  const ofBills = asFarAs(billed, quantity - carried);
  return [
    { quantity: carried, costFrom: missed[0]?.records[0]?.id },
    { quantity: ofBills, bookCost },
    { ...asItLeft, quantity: quantity - carried - ofBills },
  ];
}
