import type { Item } from '#contract/inventory/item.ts';
import { isCount, roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { signedQuantity } from '#server/stock/cost-run.ts';
import { billedGoods } from './billed-goods.ts';
import { type AdjustedStock, dayOf } from './counted-shelf.ts';
import { isForSale } from './for-sale.ts';
import { type ChargedBy, type GoodsCount, openingShare } from './opening-share.ts';

export interface RecordedCount extends GoodsCount {
  /** One for each account. */
  records: readonly AdjustedStock[];
  /** Older ones, and what corrects the opening stock, stay as they are booked. */
  isOpen: boolean;
}

/** What corrects a shop's first count belongs to it. */
function countOf({ id, warehouseId, isFirstCount, isLaterCount, occurredAt, direction, narration }: AdjustedStock) {
  if (isFirstCount) return warehouseId;
  return isLaterCount ? [warehouseId, occurredAt, direction, narration].join() : id;
}

function recordedCount(records: readonly AdjustedStock[], adjusted: readonly AdjustedStock[]): RecordedCount[] {
  const [first] = records;
  if (!first) return [];
  const { warehouseId, account, isFirstCount: isFirst = false, isLaterCount = false } = first;
  // What was typed too high, and put right later, came off the opening stock.
  const tooMany = adjusted.filter(({ receiptId }) => records.some(({ id }) => id === receiptId));
  const found = roundQuantity(sumBy([...records, ...tooMany], signedQuantity));
  const isOpen = isFirst || isLaterCount;
  const ofStart = !isOpen && account === ACCOUNT.openingBalances ? found : 0;
  return [{ warehouseId, day: dayOf(first), found, ofStart, isFirst, isOpen, records }];
}

/** How many bills have charged by a day, but for those that came in as a purchase. */
function chargedGoods(context: TenantContext, itemId: string, adjusted: readonly AdjustedStock[]): ChargedBy {
  const bills = billedGoods(context, itemId);
  const bought = adjusted.filter(
    ({ direction, account, narration }) =>
      direction === 'in' && account === ACCOUNT.stockAdjustments && !isCount(narration),
  );
  return (until) => {
    const billed = sumBy(bills, ({ day, quantity }) => (day <= until ? quantity : 0));
    return Math.max(billed - sumBy(bought, (one) => (dayOf(one) <= until ? one.quantity : 0)), 0);
  };
}

/**
 * All counts of goods that are for sale, with their part of the opening stock. That follows from their days alone, in whatever
 * order they were entered. What isn't for sale is used up, and not carried about.
 */
export function goodsCounts(context: TenantContext, item: Item, adjusted: readonly AdjustedStock[]) {
  const chargedBy = chargedGoods(context, item.itemId, adjusted);
  if (!isForSale(context, item)) return { counts: [], chargedBy };
  const records = adjusted
    .filter(({ narration, receiptId, projectId }) => isCount(narration) && !receiptId && !projectId)
    .toSorted((one, next) => one.createdAt.localeCompare(next.createdAt));
  const shops = warehouses.list(context).map(({ warehouseId }) => warehouseId);
  const counts = [...Map.groupBy(records, countOf).values()]
    .flatMap((made) => recordedCount(made, adjusted))
    .toSorted(
      (one, next) =>
        one.day.localeCompare(next.day) || shops.indexOf(one.warehouseId) - shops.indexOf(next.warehouseId),
    );
  for (const count of counts) if (count.isOpen) count.ofStart = openingShare(count, counts, chargedBy);
  return { counts, chargedBy };
}
