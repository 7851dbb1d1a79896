import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { asOf } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { followPurchases } from '#server/accounting/documents/save-document.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { inOneRun, signedQuantity } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import type { StockContext } from '#server/stock/places.ts';
import { undoAll } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';
import { partsOf } from './count-booking.ts';
import { adjustmentsOf, shelfOf } from './counted-shelf.ts';
import { STOCK_RETURN } from './dispose-stock.ts';
import { goodsCounts, type RecordedCount } from './goods-counts.ts';

/** Books a count as it would be booked by now, if that is otherwise. */
function bookAnew(context: StockContext, count: RecordedCount): void {
  const { records, isFirst, isOpen, day } = count;
  const [first] = records;
  if (!first || !isOpen || !isOpenDay(context, day)) return;
  const openings = records.filter(({ account }) => account === ACCOUNT.openingBalances);
  // What was typed too high, and put right later, came off the opening stock.
  const tooMany = roundQuantity(sumBy(records, signedQuantity) - count.found);
  const ofStart = roundQuantity(count.ofStart + tooMany);
  // Bills also tell what the goods of a first count cost.
  if (!isFirst && roundQuantity(sumBy(openings, signedQuantity)) === ofStart) return;

  const { itemId, warehouseId, occurredAt, narration, direction, createdAt } = first;
  const place = { itemId, warehouseId, occurredAt, narration };
  const shelf = shelfOf(context, { ...place, movementType: 'adjustment_in', quantity: first.quantity });
  const priced = isFirst ? openings[0] : first;
  const unitCost = priced?.costFrom === 'own' ? priced.unitCost : undefined;
  const parts = partsOf(context, { ...count, found: count.found + tooMany, ofStart }, shelf, unitCost);
  const stands = parts.every(({ counterAccount, quantity, bookCost }) => {
    const same = records.filter(({ account }) => account === counterAccount);
    const isSameCost = !bookCost || Math.abs(sumBy(same, ({ bookValue }) => bookValue) - bookCost * quantity) < 1;
    return isSameCost && roundQuantity(sumBy(same, (one) => one.quantity)) === quantity;
  });
  if (stands) return;

  undoAll(context, { itemId, id: { in: records.map(({ id }) => id) } });
  // It stays in its place among the records.
  const made: MovementRecord[] = asOf(new Date(createdAt), () =>
    parts.flatMap((part) =>
      direction === 'in'
        ? receiveStock(context, { ...part, ...place, movementType: 'adjustment_in' })
        : issueStock(context, { ...part, ...place, movementType: 'adjustment_out' }),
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
  if (!item || !holdsStock(item)) return;
  // Once goods went back to the supplier, their bill is credited, and no longer tells what it had charged.
  if (movements.findBy(context, { itemId, referenceType: STOCK_RETURN })) return;
  // The goods may lie in a shop that is closed to whoever enters the bill.
  const { member: _member, ...everywhere } = context;
  inOneRun(context, () => {
    const adjusted = adjustmentsOf(everywhere, itemId);
    for (const count of goodsCounts(everywhere, item, adjusted).counts) bookAnew(everywhere, count);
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
