import type { Item } from '#contract/inventory/item.ts';
import { isCount, roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import { warehouses } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { signedQuantity } from '#server/stock/cost-run.ts';
import { type BilledGoods, billedGoods } from './billed-goods.ts';
import { type AdjustedStock, dayOf } from './counted-shelf.ts';
import { isForSale } from './for-sale.ts';
import { pricesOf } from './found-cost.ts';
import { type ChargedBy, type GoodsCount, openingShare, pairWithMissed } from './opening-share.ts';

export interface RecordedCount extends GoodsCount {
  /** One for each account and cost. */
  records: readonly AdjustedStock[];
  /** What was typed too high in a first count, and put right later, came off the opening stock. */
  tooMany: readonly AdjustedStock[];
  /** Older ones, those of locked months, and what corrects the opening stock, stay as they are booked. */
  isOpen: boolean;
}

/** All that has been counted of an item, and what bills have charged for it. */
export interface CountedGoods {
  counts: readonly RecordedCount[];
  bills: readonly BilledGoods[];
  chargedBy: ChargedBy;
  prices: ReturnType<typeof pricesOf<RecordedCount>>;
}

const shopOf = ({ countId, warehouseId }: AdjustedStock) => countId?.split(' ')[0] ?? warehouseId;

/** What corrects a shop's first count belongs to it. */
const countOf = (one: AdjustedStock) => (one.isFirstCount ? shopOf(one) : (one.countId ?? one.id));

function recordedCount(
  context: TenantContext,
  records: readonly AdjustedStock[],
  adjusted: readonly AdjustedStock[],
): RecordedCount[] {
  const [first] = records;
  if (!first) return [];
  const tooMany = adjusted.filter(({ receiptId }) => records.some(({ id }) => id === receiptId));
  const all = [...records, ...tooMany];
  const day = dayOf(first);
  const isFirst = first.isFirstCount ?? false;
  return [
    {
      warehouseId: shopOf(first),
      day,
      found: roundQuantity(sumBy(all, signedQuantity)),
      ofStart: sumBy(all, (one) => (one.account === ACCOUNT.openingBalances ? signedQuantity(one) : 0)),
      isFirst,
      isOpen: (isFirst || first.countId !== undefined) && isOpenDay(context, day),
      records,
      tooMany,
    },
  ];
}

/** How many bills have charged by a day, but for those that came in as a purchase. */
function chargedGoods(bills: readonly BilledGoods[], adjusted: readonly AdjustedStock[]): ChargedBy {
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
 * How much of each count is opening stock follows from the days of all counts and bills, in whatever order they were entered.
 * `counting` isn't recorded yet.
 */
export function countedGoods(
  context: TenantContext,
  item: Item,
  adjusted: readonly AdjustedStock[],
  ...counting: RecordedCount[]
): CountedGoods {
  const isSold = isForSale(context, item);
  const bills = isSold ? billedGoods(context, item.itemId) : [];
  const chargedBy = chargedGoods(bills, adjusted);
  const records = adjusted
    .filter(({ narration, receiptId, projectId }) => isCount(narration) && !receiptId && !projectId)
    .toSorted((one, next) => one.createdAt.localeCompare(next.createdAt));
  const shops = warehouses.list(context).map(({ warehouseId }) => warehouseId);
  const recorded = [...Map.groupBy(records, countOf).values()].flatMap((made) =>
    recordedCount(context, made, adjusted),
  );
  const counts = [...recorded, ...counting].toSorted(
    (one, next) => one.day.localeCompare(next.day) || shops.indexOf(one.warehouseId) - shops.indexOf(next.warehouseId),
  );
  const open = isSold ? counts.filter(({ isOpen }) => isOpen) : [];
  for (const count of open) count.ofStart = 0;
  for (const count of open) count.ofStart = openingShare(count, counts, chargedBy);
  for (const count of open) if (count.isFirst) pairWithMissed(count, open);
  // What isn't for sale is used up, and not carried about.
  const ofShop = (warehouseId: string) => counts.filter((one) => one.warehouseId === warehouseId);
  const near = isSold ? [counts] : [...new Set(counts.map((one) => one.warehouseId))].map(ofShop);
  return { counts, bills, chargedBy, prices: new Map(near.flatMap((some) => [...pricesOf(some, bills)])) };
}
