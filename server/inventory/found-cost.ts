import { daysBetween } from '#contract/calendar-day.ts';
import type { BilledGoods } from './billed-goods.ts';
import { type GoodsCount, restOf } from './opening-share.ts';

/** A part of what a count finds, and what it has cost. Without either cost it takes the shop's average. */
export interface Priced<Count> {
  quantity: number;
  /** The count that missed them. */
  missed?: Count | undefined;
  /** What bills have charged for one. */
  bookCost?: number;
}

/** Nearly all counts as all. */
const asFarAs = (available: number, quantity: number) => (available * 5 >= quantity * 4 ? quantity : available);

/**
 * What counts find has cost what other shops miss between two counts of this one, then what bills have charged, then what this
 * shop had missed itself. Each miss and each bill pays once, and the oldest bill first. Opening stock was on no bill.
 */
export function pricesOf<Count extends GoodsCount>(
  counts: readonly Count[],
  bills: readonly BilledGoods[],
): Map<Count, { ofStart: Priced<Count>[]; rest: Priced<Count>[] }> {
  const left = new Map(counts.map((one) => [one, Math.max(-one.found, 0)]));
  const unpaid = bills.map((bill) => ({ ...bill, unitCost: bill.cost / bill.quantity }));

  function takeMissed(wanted: number, from: readonly Count[]): Priced<Count>[] {
    let open = wanted;
    return from.flatMap((missed) => {
      const lacking = left.get(missed) ?? 0;
      // Hardly any were lost there, and not carried here.
      const quantity = lacking * 5 > open ? asFarAs(lacking, open) : 0;
      left.set(missed, Math.max(lacking - quantity, 0));
      open -= quantity;
      return quantity > 0 ? [{ quantity, missed }] : [];
    });
  }

  function takeBilled(wanted: number, day: string): Priced<Count>[] {
    const known = unpaid.filter((bill) => bill.day <= day);
    const quantity = asFarAs(
      known.reduce((sum, bill) => sum + bill.quantity, 0),
      wanted,
    );
    let [open, cost] = [quantity, 0];
    for (const bill of known) {
      const taken = Math.min(bill.quantity, open);
      bill.quantity -= taken;
      open -= taken;
      cost += taken * bill.unitCost;
    }
    return quantity > 0 ? [{ quantity, bookCost: cost / (quantity - open) }] : [];
  }

  function priced(count: Count, quantity: number, isBilled: boolean): Priced<Count>[] {
    const { warehouseId, day } = count;
    const here = counts.filter((one) => one.warehouseId === warehouseId);
    const from = here.findLast((one) => one.day < day)?.day ?? '';
    const until = here.find((one) => one.day > day)?.day ?? '9999';
    const elsewhere = counts
      .filter((one) => one.warehouseId !== warehouseId && one.found < 0 && one.day >= from && one.day <= until)
      .toSorted((one, next) => Math.abs(daysBetween(day, one.day)) - Math.abs(daysBetween(day, next.day)));
    const before = here.filter((one) => one.day <= day && one.found < 0);
    const parts = takeMissed(quantity, elsewhere);
    const restAfter = () => parts.reduce((open, part) => open - part.quantity, quantity);
    if (isBilled) parts.push(...takeBilled(restAfter(), day));
    parts.push(...takeMissed(restAfter(), before.toReversed()));
    return [...parts, { quantity: restAfter() }];
  }

  const found = counts.filter((one) => one.found > 0);
  return new Map(
    found.map((count) => {
      // What the others miss was carried here: that is the rest before it is any opening stock.
      const rest = priced(count, restOf(count), true);
      return [count, { ofStart: priced(count, count.ofStart, false), rest }];
    }),
  );
}
