import { calendarDay, startOfMonth, today } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { changesOf, inOneRun } from '#server/stock/cost-run.ts';
import { counterAccountOf } from '#server/stock/counter-accounts.ts';
import { changeCost } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';

const isOpening = (context: TenantContext, movement: MovementRecord) =>
  counterAccountOf(context, movement) === ACCOUNT.openingBalances;

/** More than these have not all been opening stock. */
const MOST_LOOKED_AT = 50;

const withOwnCost = (context: TenantContext, itemId: string) =>
  movements.list(context, { itemId, direction: 'in', costFrom: { in: ['own', null] } }, { limit: MOST_LOOKED_AT });

/**
 * What a unit of the opening stock cost, as long as nothing was bought since. Where no stock was ever entered, the cost price
 * if anything was sold at it.
 */
export function openingRateOf(context: TenantContext, { itemId, standardCost }: Item): number | undefined {
  const [first, ...others] = withOwnCost(context, itemId);
  if (first) return [first, ...others].every((movement) => isOpening(context, movement)) ? first.unitCost : undefined;
  const isSold = standardCost > 0 && movements.count(context, { itemId, direction: 'out', unitCost: standardCost }) > 0;
  return isSold ? standardCost : undefined;
}

/**
 * A cost price that was missing is what the opening stock cost, and what was sold before any stock was known. Another price
 * need not be, unless the member says so.
 */
export function followCostPrice(context: TenantContext, previous: Item, item: Item, openingRate?: number): void {
  const openings = withOwnCost(context, item.itemId).filter((movement) => isOpening(context, movement));
  const wasMissing = previous.standardCost === 0 && openings.every(({ unitCost }) => unitCost === 0);
  const unitCost = openingRate ?? (wasMissing ? item.standardCost : undefined);
  if (unitCost === undefined) return;
  inOneRun(context, () => {
    const changes = changesOf(context, item.itemId);
    changes.changesOthers = true;
    changes.wrongPrice = previous.standardCost;
    for (const opening of openings) if (opening.unitCost !== unitCost) changeCost(context, opening.id, { unitCost });
  });
}

/**
 * The account that bears a count or a deletion. In the month in which it was entered, and while nothing else has moved, the
 * opening stock was simply typed wrong.
 */
export function bearerOfCount(context: TenantContext, itemId: string): string {
  const [first, ...others] = movements.list(context, { itemId }, { limit: MOST_LOOKED_AT });
  const isUntouched =
    first !== undefined &&
    startOfMonth(calendarDay(first.createdAt)) === startOfMonth(today()) &&
    [first, ...others].every((movement) => isOpening(context, movement));
  return isUntouched ? ACCOUNT.openingBalances : ACCOUNT.stockAdjustments;
}
