import { addDays } from '#contract/calendar-day.ts';
import { isCount, roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { signedQuantity } from '#server/stock/cost-run.ts';
import { billedGoods } from './billed-goods.ts';
import { dayOf, type Shelf } from './counted-shelf.ts';

type Counts = Shelf['counts'];

/** How many have become a cost by a day, as bills have charged them or counts have missed them, and have not come in otherwise. */
export function stillCharged(context: TenantContext, { item, adjusted, counts }: Shelf, until: string): number {
  const charged = adjusted.filter((one) => one.account === ACCOUNT.stockAdjustments && dayOf(one) <= until);
  const counted = charged.filter((one) => counts.includes(one));
  const added = charged.filter((one) => one.direction === 'in' && !isCount(one.narration));
  const billed = billedGoods(context, item.itemId, until).quantity;
  return Math.max(billed - sumBy(added, signedQuantity), 0) - sumBy(counted, signedQuantity);
}

/** How many of them counts have missed opposite an account, less what they have found. */
const missedIn = (counts: Counts, account: string) =>
  Math.max(-sumBy(counts, (one) => (one.account === account ? signedQuantity(one) : 0)), 0);

const elsewhereOf = ({ counts, warehouseId }: Shelf) => counts.filter((one) => one.warehouseId !== warehouseId);

/** How many the first counts of other shops have taken for opening stock by a day. Goods of a bill may be among them. */
const openingsBy = (later: Counts, until: string) =>
  sumBy(later, (one) =>
    one.isFirstCount && one.account === ACCOUNT.openingBalances && dayOf(one) <= until ? signedQuantity(one) : 0,
  );

/** The later count by which nearly all that bills had charged had come in: what is missed after that was lost. */
function findAllIn(context: TenantContext, shelf: Shelf, later: Counts): Counts[number] | undefined {
  const { item, warehouseId, adjusted, day } = shelf;
  const billed = billedGoods(context, item.itemId, day).quantity;
  const isHere = (one: Counts[number]) => one.warehouseId === warehouseId;
  const chargedOn = (one: Counts[number]) => stillCharged(context, shelf, dayOf(one));
  const isTypedElsewhere = adjusted.some(
    (one) => !isHere(one) && one.account === ACCOUNT.openingBalances && !isCount(one.narration),
  );
  // What is found here again was only carried, if it can come from typed stock or the next count elsewhere misses about as many.
  const isCarriedHere = (one: Counts[number]) => {
    const next = later.find((other) => !isHere(other) && dayOf(other) > dayOf(one));
    const isAbout = (missed: number) => Math.abs(missed - one.quantity) * 4 <= one.quantity;
    const isMissedNext = !!next && (isAbout(chargedOn(next)) || isAbout(-signedQuantity(next)));
    return isHere(one) && (isTypedElsewhere || isMissedNext);
  };
  const isNearlyNone = (quantity: number) => Math.abs(quantity) * 20 < billed;
  return (
    later.find((one) => isNearlyNone(chargedOn(one)) && !isCarriedHere(one)) ??
    later.find(
      (one) => isHere(one) && isNearlyNone(chargedOn(one) - openingsBy(later, dayOf(one))) && !isCarriedHere(one),
    )
  );
}

/** Whether a bill of the count's own day was for later goods, as they are what has come in since. */
function isForLater(
  context: TenantContext,
  shelf: Shelf,
  later: Counts,
  { found, left, carried }: Record<'found' | 'left' | 'carried', number>,
): boolean {
  const { item, warehouseId, day } = shelf;
  const billedBetween = (from: string, until: string) => billedGoods(context, item.itemId, until, from).quantity;
  const billed = billedBetween(day, day);
  const isOnlyShop = elsewhereOf(shelf).length === 0;
  const haveCome = (one: Counts[number]) => {
    const came = stillCharged(context, shelf, day) - stillCharged(context, shelf, dayOf(one));
    const missing = billed - came;
    // A shop of its own may have lost some of each lorry, as a count shows on a day without one.
    const mayLose = isOnlyShop && billedBetween(dayOf(one), dayOf(one)) === 0 ? billedBetween(day, dayOf(one)) : billed;
    if (came <= 0 || missing < 0) return false;
    const isRestElsewhere = one.warehouseId === warehouseId && (missing - openingsBy(later, dayOf(one))) * 5 < billed;
    return isRestElsewhere || missing * 5 <= mayLose;
  };
  // Small purchases that nobody has added may make as many.
  if (!later.some(haveCome) || !later.some((one) => one.quantity * 2 >= billed)) return false;
  // What is found may be a part of that bill's goods.
  const isPart = isOnlyShop
    ? roundQuantity(found + sumBy(later.slice(0, 1), signedQuantity) - billed) === 0
    : found <= left + carried;
  return found === 0 || !isPart;
}

/**
 * How many of these a count takes back. One shop often types the bills of all, and what one has missed may have been carried to
 * another, so that the counts since tell what was still charged after them. What others had missed when the count was entered
 * was carried here, unless it is less than a fifth of what is found beside billed goods. So was what has not come in of later
 * bills, if it all makes about as many as are found here.
 */
export function chargedBefore(context: TenantContext, shelf: Shelf, found = 0): number {
  const { item, isSold, counts, day, enteredAt } = shelf;
  if (!isSold) return 0;
  const later = counts.filter((one) => dayOf(one) > day);
  const last = later.at(-1);
  const charged = stillCharged(context, shelf, day);
  const left = last ? stillCharged(context, shelf, dayOf(findAllIn(context, shelf, later) ?? last)) : charged;

  const elsewhere = elsewhereOf(shelf);
  const others = elsewhere.filter((one) => !one.isFirstCount);
  const missedBefore = missedIn(
    others.filter((one) => dayOf(one) <= day),
    ACCOUNT.stockAdjustments,
  );
  const carried = missedIn(others, ACCOUNT.openingBalances);
  const forLater = isForLater(context, shelf, later, { found, left, carried })
    ? billedGoods(context, item.itemId, day, day).quantity
    : 0;
  const billed = charged - missedBefore - forLater;

  const missed = missedBefore + left - charged;
  if (elsewhere.length > 0 && left > charged && Math.abs(missed + carried - found) * 5 <= found)
    return Math.max(billed, 0) + Math.min(missed, Math.max(found - carried, 0));

  const entered = others.filter((one) => !enteredAt || one.createdAt < enteredAt);
  const known = missedIn(entered, ACCOUNT.stockAdjustments);
  const most = billed + (known * 5 < found - Math.max(billed, 0) ? 0 : known);
  if (!last || !elsewhere.some((one) => dayOf(one) >= day)) return Math.max(most, 0);
  // A bill is often dated after its goods.
  const billedSince = billedGoods(context, item.itemId, '9999', addDays(dayOf(last), 1)).quantity;
  return Math.max(Math.min(most, left + billedSince), 0);
}
