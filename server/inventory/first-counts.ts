import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { followPurchases } from '#server/accounting/documents/save-document.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { inOneRun } from '#server/stock/cost-run.ts';
import { counterAccountOf } from '#server/stock/counter-accounts.ts';
import { items } from '#server/stock/items.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import type { StockContext } from '#server/stock/places.ts';
import { undoAll } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';
import { bookFirst } from './count-booking.ts';
import { shelfOf } from './counted-shelf.ts';
import { STOCK_RETURN } from './dispose-stock.ts';
import { isForSale } from './for-sale.ts';

/** Books what a shop's first count has found as it would be booked by now, and tells whether that was otherwise. */
function bookAnew(context: StockContext, first: MovementRecord, found: readonly MovementRecord[]): boolean {
  const { itemId, warehouseId, narration, occurredAt } = first;
  if (!isOpenDay(context, calendarDay(occurredAt))) return false;
  const ids = found.map(({ id }) => id);
  const on = (counterAccount: string) => found.filter((one) => counterAccountOf(context, one) === counterAccount);
  const [opening] = on(ACCOUNT.openingBalances);
  // What was typed too high, and put right later, came off the opening stock.
  const tooMany = sumBy(movements.list(context, { itemId, receiptId: { in: ids } }), ({ quantity }) => quantity);
  const quantity = roundQuantity(sumBy(found, (one) => one.quantity) - tooMany);
  const unitCost = opening ? opening.unitCost : items.get(context, itemId).standardCost || first.unitCost;
  const place = { itemId, warehouseId, movementType: 'adjustment_in', occurredAt } as const;
  const count = { ...place, quantity, unitCost };
  const shelf = { ...shelfOf(context, count), enteredAt: first.createdAt };
  const adjusted = shelf.adjusted.filter(({ id }) => !ids.includes(id));
  const counts = shelf.counts.filter((one) => adjusted.includes(one));
  const [ofStart, charged] = bookFirst(context, count, quantity, { ...shelf, adjusted, counts });
  const parts = [{ ...ofStart, quantity: ofStart.quantity + tooMany }, charged]
    .map((part) => ({ ...part, quantity: roundQuantity(part.quantity) }))
    .filter((part) => part.quantity > 0);

  const stands = parts.every((part) => {
    const same = on(part.counterAccount);
    const value = sumBy(same, ({ bookValue }) => bookValue);
    const isSameCost = !part.bookCost || Math.abs(value - part.bookCost * part.quantity) < 1;
    return isSameCost && roundQuantity(sumBy(same, (one) => one.quantity)) === part.quantity;
  });
  if (stands) return false;
  undoAll(context, { itemId, id: { in: ids } });
  // It stays in its place among the records.
  const made = asOf(new Date(first.createdAt), () =>
    parts.map((part) => receiveStock(context, { ...place, ...part, narration })),
  );
  const last = made.at(-1);
  if (last && found.some(({ foundNone }) => foundNone)) movements.update(context, last.id, { foundNone: true });
  return true;
}

/**
 * How much of a shop's first count was opening stock is known only once all earlier bills are entered and right, and what else
 * they were for has come in. That is so for goods for sale, and thus from their first price on.
 */
export function settleFirstCounts(context: StockContext, itemId: string): void {
  const item = items.find(context, itemId);
  if (!item || !holdsStock(item) || !isForSale(context, item)) return;
  // Once goods went back to the supplier, their bill is credited, and no longer tells what it had charged.
  if (movements.findBy(context, { itemId, referenceType: STOCK_RETURN })) return;
  const firstCounts = () => {
    // A correction is dated back, and entered after the count.
    const found = movements.list(context, { itemId, isFirstCount: true }, { orderBy: 'createdAt' });
    return [...Map.groupBy(found, ({ warehouseId }) => warehouseId).values()]
      .flatMap((ofShop) => ofShop.slice(0, 1).map((first) => ({ first, ofShop })))
      .toSorted((one, next) => one.first.occurredAt.localeCompare(next.first.occurredAt));
  };
  // The goods may lie in a shop that is closed to whoever enters the bill.
  const { member: _member, ...everywhere } = context;
  inOneRun(context, () => {
    // A later one may tell more of those before it.
    for (let left = firstCounts().length; left > 0; left -= 1) {
      const changed = firstCounts().filter(({ first, ofShop }) => bookAnew(everywhere, first, ofShop));
      if (changed.length === 0) return;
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
  for (const itemId of new Set([...was, ...is].map(({ productId }) => productId))) settleFirstCounts(context, itemId);
}

followPurchases((context, purchase, before) => followGoods(context, before, purchase));
// A credit changes its bill, too.
followDocumentsOf(undefined, (context, before, purchase) => {
  if (purchase.documentType === 'bill' && before.creditedAmount !== purchase.creditedAmount)
    followGoods(context, before, purchase);
});
