import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { asOf } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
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
import { isForSale } from './for-sale.ts';
import { type CountedGoods, countedGoods, type RecordedCount } from './goods-counts.ts';

/** Books a count as it would be booked by now, if that is otherwise. */
function bookAnew(context: StockContext, item: Item, count: RecordedCount, goods: CountedGoods): void {
  const { records, isFirst, tooMany } = count;
  const [first] = records;
  if (!first) return;
  const opening = records.find((one) => one.account === ACCOUNT.openingBalances && one.costFrom === 'own');
  const parts = partsOf(context, item, count, goods, opening?.unitCost);
  const left = [...records];
  const stands = parts.every(({ counterAccount, quantity, bookCost, costFrom, unitCost }) => {
    const place = left.findIndex((one) => {
      if (one.account !== counterAccount || one.quantity !== quantity) return false;
      const isOwn = bookCost !== undefined || unitCost !== undefined;
      const isSameCost = !bookCost || Math.abs(one.bookValue - bookCost * quantity) < 1;
      return isSameCost && one.costFrom === (isOwn ? 'own' : (costFrom ?? 'average'));
    });
    return place >= 0 && left.splice(place, 1).length > 0;
  });
  if (stands && left.length === 0) return;

  const { itemId, warehouseId, occurredAt, createdAt, createdByUserId, countId } = first;
  // What was counted in the end, beside what was there before.
  const before = /(?<=\(was |: system )[^,)]+/;
  const narration = records.at(-1)?.narration.replace(before, before.exec(first.narration)?.[0] ?? '$&');
  const place = { itemId, warehouseId, occurredAt, narration, countId, isFirstCount: isFirst || undefined };
  undoAll(context, { itemId, id: { in: records.map(({ id }) => id) } });
  // It stays in its place among the records, and whose it was, also where more was sold since than is there.
  const counter = { ...context, userId: createdByUserId };
  const isFound = sumBy(records, signedQuantity) > 0;
  const made: MovementRecord[] = asOf(new Date(createdAt), () =>
    parts.flatMap((part) =>
      isFound
        ? receiveStock(counter, { ...part, ...place, movementType: 'adjustment_in' })
        : issueStock(counter, { ...part, ...place, movementType: 'adjustment_out', allowNegative: true }),
    ),
  );
  for (const { id } of tooMany) movements.update(context, id, { receiptId: made[0]?.id });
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
  // The goods may lie in a shop that is closed to whoever enters the bill.
  const { member: _member, ...everywhere } = context;
  inOneRun(context, () => {
    // What was found names what was missed, which therefore is booked first.
    for (const isMissed of [true, false]) {
      const goods = countedGoods(everywhere, item, adjustmentsOf(everywhere, itemId));
      for (const count of goods.counts)
        if (count.isOpen && count.found < 0 === isMissed) bookAnew(everywhere, item, count, goods);
    }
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
