import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { asOf } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { followPurchases } from '#server/accounting/documents/save-document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { inOneRun, signedQuantity } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import type { StockContext } from '#server/stock/places.ts';
import { undoAll } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';
import { partsOf } from './count-booking.ts';
import { adjustmentsOf } from './counted-shelf.ts';
import { STOCK_RETURN } from './dispose-stock.ts';
import { isForSale } from './for-sale.ts';
import { type CountedGoods, countedGoods, type RecordedCount } from './goods-counts.ts';

/** Books a count as it would be booked by now, if that is otherwise. */
function bookAnew(context: StockContext, item: Item, count: RecordedCount, goods: CountedGoods): void {
  const { records, isFirst } = count;
  const [first] = records;
  if (!first) return;
  const on = (account: string) => records.filter((one) => one.account === account);
  // What was typed too high, and put right later, came off the opening stock.
  const tooMany = sumBy(records, signedQuantity) - count.found;
  const booked = { ...count, found: count.found + tooMany, ofStart: count.ofStart + tooMany };
  const parts = partsOf(context, item, booked, goods, on(ACCOUNT.openingBalances)[0]?.unitCost);
  const stands = parts.every(({ counterAccount, quantity, bookCost, costFrom, unitCost }) => {
    const same = on(counterAccount);
    if (roundQuantity(sumBy(same, (one) => one.quantity)) !== quantity) return false;
    if (bookCost !== undefined) return Math.abs(sumBy(same, ({ bookValue }) => bookValue) - bookCost * quantity) < 1;
    return unitCost !== undefined || same.every((one) => one.costFrom === (costFrom ?? 'average'));
  });
  if (stands) return;

  const { itemId, warehouseId, occurredAt, narration, direction, createdAt, createdByUserId, countId } = first;
  const place = { itemId, warehouseId, occurredAt, narration, countId, isFirstCount: isFirst || undefined };
  undoAll(context, { itemId, id: { in: records.map(({ id }) => id) } });
  // It stays in its place among the records, and whose it was, also where more was sold since than is there.
  const counter = { ...context, userId: createdByUserId };
  const made: MovementRecord[] = asOf(new Date(createdAt), () =>
    parts.flatMap((part) =>
      direction === 'in'
        ? receiveStock(counter, { ...part, ...place, movementType: 'adjustment_in' })
        : issueStock(counter, { ...part, ...place, movementType: 'adjustment_out', allowNegative: true }),
    ),
  );
  const last = made.at(-1);
  if (last && records.some(({ foundNone }) => foundNone)) movements.update(context, last.id, { foundNone: true });
}

/**
 * How much of a count was opening stock is known only once all earlier bills are entered and right, and later counts tell what
 * else they were for. That is so for goods for sale, and thus from their first price on.
 */
export function settleCounts(context: StockContext, itemId: string): void {
  const item = items.find(context, itemId);
  if (!item || !holdsStock(item) || !isForSale(context, item)) return;
  // Once goods went back to the supplier, their bill is credited, and no longer tells what it had charged.
  if (movements.findBy(context, { itemId, referenceType: STOCK_RETURN })) return;
  // The goods may lie in a shop that is closed to whoever enters the bill.
  const { member: _member, ...everywhere } = context;
  inOneRun(context, () => {
    const goods = countedGoods(everywhere, item, adjustmentsOf(everywhere, itemId));
    for (const count of goods.counts) if (count.isOpen) bookAnew(everywhere, item, count, goods);
  });
}

/** What a purchase has charged, unless all of it was credited. */
function goodsOn(document: AccountingDocument | undefined) {
  if (!document || !isInForce(document) || document.creditedAmount >= document.totalAmount) return [];
  const { issueDate, exchangeRate, projectId, accountCode: usual } = document;
  return document.lines.flatMap(({ productId, quantity, lineSubtotal, accountCode = usual }) =>
    productId ? [{ productId, quantity, lineSubtotal, accountCode, issueDate, exchangeRate, projectId }] : [],
  );
}

function followGoods(context: TenantContext, before: AccountingDocument | undefined, purchase: AccountingDocument) {
  const [was, is] = [goodsOn(before), goodsOn(purchase)];
  if (isDeepStrictEqual(was, is)) return;
  for (const itemId of new Set([...was, ...is].map(({ productId }) => productId))) settleCounts(context, itemId);
}

followPurchases((context, purchase, before) => followGoods(context, before, purchase));
// A credit changes its bill, too.
followDocumentsOf(undefined, (context, before, purchase) => {
  if (purchase.documentType === 'bill' && before.creditedAmount !== purchase.creditedAmount)
    followGoods(context, before, purchase);
});
