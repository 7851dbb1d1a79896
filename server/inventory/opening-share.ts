import { addDays } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';

/** A count of goods that are for sale. */
export interface GoodsCount {
  warehouseId: string;
  day: string;
  /** Negative is what it missed. */
  found: number;
  /** The part of this that is opening stock. The rest was lost, or takes back what had become a cost. */
  ofStart: number;
  /** It tells the opening stock of a shop where nobody had typed any. */
  isFirst: boolean;
}

/** How many goods bills have charged as a cost by a day, which have not come in otherwise. */
export type ChargedBy = (day: string) => number;

export const restOf = ({ found, ofStart }: GoodsCount) => found - ofStart;

/** How many goods had become a cost by a day, as bills have charged them or counts have missed them, and were not found by then. */
export const missingBy = (day: string, counts: readonly GoodsCount[], chargedBy: ChargedBy): number =>
  chargedBy(day) - sumBy(counts, (count) => (count.day <= day ? restOf(count) : 0));

/**
 * What a shop's first count finds was there from the start, but for goods that had become a cost: bills had charged them, or
 * they were carried here from another shop, which misses them. What was carried or lost shows only in later counts.
 */
function shareOfFirst(count: GoodsCount, others: readonly GoodsCount[], chargedBy: ChargedBy): number {
  const { found, day, warehouseId } = count;
  const isElsewhere = (one: GoodsCount) => one.warehouseId !== warehouseId;
  const missingOn = (one: GoodsCount) => missingBy(one.day, others, chargedBy);
  const shareBeside = (taken: number) => Math.min(Math.max(found - taken, 0), found);
  const later = others.filter((one) => one.day > day);
  const missing = missingOn(count);

  // What that day's bills were for has come only after the count, if this shop's next ones find nearly all of it.
  const before = chargedBy(addDays(day, -1));
  const ofDay = chargedBy(day) - before;
  const cameLater = later.some((one) => {
    const came = missing - missingOn(one);
    return !isElsewhere(one) && came > 0 && came <= ofDay && (ofDay - came) * 5 < chargedBy(one.day) - before;
  });
  const here = cameLater ? missing - ofDay : missing;
  // Less than a fifth was not carried here, but lost.
  const missed = Math.max(-sumBy(others, (one) => (isElsewhere(one) && one.day <= day ? restOf(one) : 0)), 0);
  const taken = missed * 5 < found - here ? here - missed : here;
  if (!others.some(isElsewhere)) return shareBeside(taken);

  // Once nearly all has come in, what is missing after that was lost.
  const last = later.at(-1) ?? count;
  const isNearlyAllIn = (one?: GoodsCount) => !one || Math.abs(missingOn(one)) * 5 < chargedBy(day);
  const allIn = later.find(
    (one) =>
      isNearlyAllIn(one) &&
      isNearlyAllIn(later.find((next) => next.day > one.day && next.warehouseId !== one.warehouseId)),
  );
  const left = missingOn(allIn ?? last);
  if ((left - missing) * 5 >= (found - missing) * 4) return shareBeside(left);
  // A bill is often dated after its goods.
  return shareBeside(Math.min(taken, left + chargedBy('9999') - chargedBy(last.day)));
}

/**
 * What others have found as opening stock since this shop was last counted was carried there, unless it is over five times as
 * much. What counts have found too many is taken back first, if that is as near to what is missed.
 */
function shareOfMissed(count: GoodsCount, earlier: readonly GoodsCount[], chargedBy: ChargedBy): number {
  const { found, day, warehouseId } = count;
  const last = earlier.findLast((one) => one.warehouseId === warehouseId && one.day < day)?.day ?? '';
  const carried = Math.max(
    sumBy(earlier, (one) => (one.day > last ? one.ofStart : 0)),
    0,
  );
  const tooMany = Math.max(-missingBy(day, earlier, chargedBy), 0);
  const isNear = Math.abs(found + tooMany) <= Math.abs(found + carried);
  const missed = isNear ? Math.max(-found - tooMany, 0) : -found;
  return missed * 5 < carried ? 0 : -Math.min(missed, carried);
}

/** Of the opening stock, only what counts have missed can be found again, and only beside what had become a cost. */
function shareOfFound({ found, day }: GoodsCount, earlier: readonly GoodsCount[], chargedBy: ChargedBy): number {
  const missed = -sumBy(earlier, (one) => (one.isFirst ? 0 : one.ofStart));
  return Math.max(Math.min(found - Math.max(missingBy(day, earlier, chargedBy), 0), missed), 0);
}

/** How much of a count is opening stock, as far as all the others tell that. Those before it must be told first. */
export function openingShare(count: GoodsCount, counts: readonly GoodsCount[], chargedBy: ChargedBy): number {
  const others = counts.filter((one) => one !== count);
  if (count.isFirst) return shareOfFirst(count, others, chargedBy);
  const earlier = others.slice(0, counts.indexOf(count));
  return count.found < 0 ? shareOfMissed(count, earlier, chargedBy) : shareOfFound(count, earlier, chargedBy);
}

/**
 * Where another shop's next count misses nearly as many as a first count found beside its opening stock, they were carried. Both
 * stand opposite the same account, so that no month and no branch has a profit or a loss by that.
 */
export function pairWithMissed(first: GoodsCount, counts: readonly GoodsCount[]): void {
  const isElsewhere = (one: GoodsCount) => one.warehouseId !== first.warehouseId;
  const place = counts.indexOf(first);
  const missesThem = (one?: GoodsCount) => one && restOf(one) < 0 && restOf(one) * -5 >= restOf(first) * 4;
  const missed = counts.slice(place).find(isElsewhere);
  // Then both are a loss and a find already.
  if (!missed || !missesThem(missed) || missesThem(counts.slice(0, place).findLast(isElsewhere))) return;
  const carried = Math.min(restOf(first), -restOf(missed));
  first.ofStart += carried;
  missed.ofStart -= carried;
}
