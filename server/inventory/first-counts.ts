import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { followPurchases } from '#server/accounting/documents/save-document.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import { inOneRun } from '#server/stock/cost-run.ts';
import { counterAccountOf } from '#server/stock/counter-accounts.ts';
import { items } from '#server/stock/items.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import type { StockContext } from '#server/stock/places.ts';
import { undoAll } from '#server/stock/record-movement.ts';
import { type MovementRecord, movements } from '#server/stock/stock-records.ts';
import { bookFirst, shelfOf } from './count-booking.ts';
import { STOCK_RETURN } from './dispose-stock.ts';

/** Books what a shop's first count has found as it would be booked by now. */
function bookAnew(context: StockContext, found: [MovementRecord, ...MovementRecord[]]): void {
  const [first] = found;
  const { itemId, warehouseId, narration, occurredAt } = first;
  if (!isOpenDay(context, calendarDay(occurredAt))) return;
  const ids = found.map(({ id }) => id);
  const on = (counterAccount: string) => found.filter((one) => counterAccountOf(context, one) === counterAccount);
  const [opening] = on(ACCOUNT.openingBalances);
  // What was typed too high, and put right later, came off the opening stock.
  const tooMany = sumBy(movements.list(context, { itemId, receiptId: { in: ids } }), ({ quantity }) => quantity);
  const quantity = roundQuantity(sumBy(found, (one) => one.quantity) - tooMany);
  const unitCost = opening ? opening.unitCost : items.get(context, itemId).standardCost || first.unitCost;
  const place = { itemId, warehouseId, movementType: 'adjustment_in', occurredAt } as const;
  const count = { ...place, quantity, unitCost };
  const shelf = shelfOf(context, count);
  const others = shelf.adjusted.filter(({ id }) => !ids.includes(id));
  // What another shop has missed since is held against this count already.
  const isKnown = (one: MovementRecord) =>
    one.direction === 'in' || one.createdAt < first.createdAt || one.occurredAt > occurredAt;
  const counts = shelf.counts.filter((one) => others.includes(one) && isKnown(one));
  const [ofStart, charged] = bookFirst(context, count, quantity, { ...shelf, adjusted: others, counts });
  const parts = [{ ...ofStart, quantity: ofStart.quantity + tooMany }, charged]
    .map((part) => ({ ...part, quantity: roundQuantity(part.quantity) }))
    .filter((part) => part.quantity > 0);

  const stands = parts.every((part) => {
    const same = on(part.counterAccount);
    const value = sumBy(same, ({ bookValue }) => bookValue);
    const isSameCost = !part.bookCost || Math.abs(value - part.bookCost * part.quantity) < 1;
    return isSameCost && roundQuantity(sumBy(same, (one) => one.quantity)) === part.quantity;
  });
  if (stands) return;
  undoAll(context, { itemId, id: { in: ids } });
  // It stays in its place among the records.
  const made = asOf(new Date(first.createdAt), () =>
    parts.map((part) => receiveStock(context, { ...place, ...part, narration })),
  );
  const last = made.at(-1);
  if (last && found.some(({ foundNone }) => foundNone)) movements.update(context, last.id, { foundNone: true });
}

/**
 * How much of a shop's first count was opening stock is known only once all earlier bills are entered and right, and what else
 * they were for has come in.
 */
export function settleFirstCounts(context: StockContext, itemId: string): void {
  const item = items.find(context, itemId);
  if (!item || !holdsStock(item) || item.sellingPrice === 0) return;
  const found = movements.list(context, { itemId, isFirstCount: true }, { orderBy: 'occurredAt' });
  // Once goods went back to the supplier, their bill is credited, and no longer tells what it had charged.
  if (found.length === 0 || movements.findBy(context, { itemId, referenceType: STOCK_RETURN })) return;
  // The goods may lie in a shop that is closed to whoever enters the bill.
  const { member: _member, ...everywhere } = context;
  inOneRun(context, () => {
    for (const [first, ...others] of Map.groupBy(found, ({ warehouseId }) => warehouseId).values())
      if (first) bookAnew(everywhere, [first, ...others]);
  });
}

function goodsOn(document: AccountingDocument | undefined) {
  if (!document || !isInForce(document)) return [];
  const { issueDate, exchangeRate, projectId, accountCode: usual } = document;
  return document.lines.flatMap(({ productId, quantity, lineSubtotal, accountCode = usual }) =>
    productId ? [{ productId, quantity, lineSubtotal, accountCode, issueDate, exchangeRate, projectId }] : [],
  );
}

followPurchases((context, purchase, before) => {
  const [was, is] = [goodsOn(before), goodsOn(purchase)];
  if (isDeepStrictEqual(was, is)) return;
  for (const itemId of new Set([...was, ...is].map(({ productId }) => productId))) settleFirstCounts(context, itemId);
});
