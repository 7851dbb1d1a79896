import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { isCount, roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { followPurchases } from '#server/accounting/documents/save-document.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import { inOneRun, signedQuantity } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import type { StockContext } from '#server/stock/places.ts';
import { undoAll } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { bookFound, shelfOf } from './count-booking.ts';

/** Books what a shop's first count has found as though all bills had been there, if it was made on this day or later. */
function bookAnew(context: StockContext, itemId: string, warehouseId: string, since: string): void {
  const movementType = 'adjustment_in';
  const { here, openings } = shelfOf(context, { itemId, warehouseId, movementType, quantity: 0 });
  const [first] = here.filter(({ narration, account }) => isCount(narration) || account === ACCOUNT.openingBalances);
  const isTyped = openings.some(({ direction, narration }) => direction === 'in' && !isCount(narration));
  if (!first || isTyped) return;
  const day = calendarDay(first.occurredAt);
  if (day < since || !isOpenDay(context, day)) return;

  const counted = here.filter((one) => isCount(one.narration) && calendarDay(one.occurredAt) === day);
  const found = counted.filter(({ direction }) => direction === 'in');
  const quantity = roundQuantity(sumBy(counted, signedQuantity));
  if (quantity <= 0) return;
  undoAll(context, { itemId, id: { in: found.map(({ id }) => id) } });
  const { narration, occurredAt } = first;
  const { unitCost } = found.find(({ account }) => account === ACCOUNT.openingBalances) ?? {};
  const count = { itemId, warehouseId, movementType, quantity, unitCost, occurredAt } as const;
  const parts = bookFound(context, count, quantity, { ...shelfOf(context, count), here: [] });
  // What was typed too high, and put right that day, came off the opening stock.
  const tooMany = sumBy(found, signedQuantity) - quantity;
  const made = parts
    .map((part, index) => ({ ...part, quantity: roundQuantity(part.quantity + (index === 0 ? tooMany : 0)) }))
    .filter((part) => part.quantity > 0)
    .map((part) => receiveStock(context, { ...count, ...part, narration, occurredAt }));
  const last = made.at(-1);
  if (last && found.some(({ foundNone }) => foundNone)) movements.update(context, last.id, { foundNone: true });
}

function goodsOn(document: AccountingDocument | undefined) {
  if (!document || !isInForce(document)) return [];
  const { issueDate, exchangeRate, projectId, accountCode: usual } = document;
  return document.lines.flatMap(({ productId, quantity, lineSubtotal, accountCode = usual }) =>
    productId ? [{ productId, quantity, lineSubtotal, accountCode, issueDate, exchangeRate, projectId }] : [],
  );
}

// A bill is often entered or corrected only after the shelves were counted. Its goods are no opening stock all the same.
followPurchases((context: StockContext, purchase, before) => {
  const [was, is] = [goodsOn(before), goodsOn(purchase)];
  if (isDeepStrictEqual(was, is)) return;
  // The goods may lie in a shop that is closed to whoever enters the bill.
  const { member: _typist, ...everywhere } = context;
  for (const [itemId, goods] of Map.groupBy([...was, ...is], ({ productId }) => productId)) {
    const [since = ''] = goods.map(({ issueDate }) => issueDate).toSorted();
    if (!items.find(context, itemId)?.sellingPrice) continue;
    inOneRun(context, () => {
      const found = movements.list(context, { itemId, movementType: 'adjustment_in' });
      for (const shop of new Set(found.map(({ warehouseId }) => warehouseId)))
        bookAnew(everywhere, itemId, shop, since);
    });
  }
});
