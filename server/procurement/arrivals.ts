import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { credit, debit, type Posting, postEntry } from '#server/ledger/posting.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { movements, type Place } from '#server/stock/stock-records.ts';
import { type OrderRecord, receipts, type StockedPart } from './procurement-records.ts';

/** What one receipt brought for a line of the order, without what was taken back of it. */
export interface Arrival {
  purchaseOrderLineId: string;
  place: Place;
  quantity: number;
  parts: (StockedPart & { movementId: string })[];
}

/** An older receipt does not name its movements. */
function movementOf(context: TenantContext, receiptId: string, { itemId, movementId }: StockedPart): string {
  if (movementId) return movementId;
  const moved = movements.list(context, { referenceType: 'goods_receipt', referenceId: receiptId });
  return moved.find((movement) => movement.itemId === itemId)?.id ?? '';
}

/** Oldest first. What is taken back belongs to the latest that came to its place. */
export function arrivalsOf(
  context: TenantContext,
  { purchaseOrderId }: Pick<OrderRecord, 'purchaseOrderId'>,
): Arrival[] {
  const arrivals: Arrival[] = [];
  for (const { receiptId, place, lines } of receipts.list(context, { purchaseOrderId })) {
    for (const { purchaseOrderLineId, quantityReceived, parts } of lines) {
      if (quantityReceived > 0) {
        const named = parts.map((part) => ({ ...part, movementId: movementOf(context, receiptId, part) }));
        arrivals.push({ purchaseOrderLineId, place, quantity: quantityReceived, parts: named });
        continue;
      }
      let left = -quantityReceived;
      for (const arrival of arrivals.toReversed()) {
        const isSame =
          arrival.purchaseOrderLineId === purchaseOrderLineId && arrival.place.warehouseId === place.warehouseId;
        const taken = isSame ? Math.min(arrival.quantity, left) : 0;
        arrival.quantity = roundQuantity(arrival.quantity - taken);
        left = roundQuantity(left - taken);
      }
    }
  }
  return arrivals;
}

/** Whether the goods' item was deleted since they came. What they had cost then left the books as a loss. */
export const isLost = (context: TenantContext, movementId: string) => !movements.find(context, movementId);

/** By so many cents, what lost goods have cost turns out to be more, or less when their receipt is taken back. */
export function changeLoss(context: TenantContext, cents: number, posting: Omit<Posting, 'lines'>): void {
  const lines = [debit(ACCOUNT.stockAdjustments, cents), credit(ACCOUNT.goodsReceivedNotInvoiced, cents)];
  postEntry(context, { ...posting, lines });
}
