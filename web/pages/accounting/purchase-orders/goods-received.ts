import { today } from '#contract/calendar-day.ts';
import { type OpenLine, poRemainingLines } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Failure, isNetworkFailure, type Result, succeed } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { receiveOrder } from '#features/purchase-orders/receive-order.ts';
import { createDocument } from '../documents/document-requests.ts';

export interface ArrivalRow {
  line: OpenLine;
  isTicked: boolean;
  quantity: number | null;
}

export interface ArrivalValues {
  order: PurchaseOrder | undefined;
  supplierName: string;
  issueDate: string;
  notes: string;
  rows: ArrivalRow[];
}

/** Everything that is still awaited, ticked. */
export function valuesForOrder(order?: PurchaseOrder) {
  const awaited = order ? poRemainingLines(order) : [];
  const rows = awaited.map((line) => ({ line, isTicked: true, quantity: line.open }));
  return { order, supplierName: order?.supplierName ?? '', rows };
}

export function arrivalValues(order?: PurchaseOrder): ArrivalValues {
  return { ...valuesForOrder(order), issueDate: today(), notes: '' };
}

/** A ticked line of which nothing came is left out. */
export function arrivedLines(rows: readonly ArrivalRow[]) {
  return rows.flatMap(({ line, isTicked, quantity }) => (isTicked && quantity ? [{ ...line, quantity }] : []));
}

/**
 * Saves the note, then tells the order. `orderFailure` is set when the order refused the goods. Without its reply the
 * whole has failed, so that saving again repeats the question and not the note.
 */
export function recordArrival(
  order: PurchaseOrder,
  values: ArrivalValues,
): Promise<Result<{ orderFailure?: Failure }>> {
  const arrived = arrivedLines(values.rows);
  return writeInBulk(async () => {
    const note = await createDocument({
      documentType: 'grn',
      branchId: order.branchId,
      customerName: values.supplierName.trim(),
      issueDate: values.issueDate,
      dueDate: values.issueDate,
      subject: order.purchaseOrderNumber,
      notes: values.notes.trim(),
      lines: arrived.map(({ itemName, quantity, itemId, unitOfMeasure }) => ({
        description: itemName,
        quantity,
        unitPrice: 0,
        taxRate: 0,
        productId: itemId,
        unit: unitOfMeasure,
        unitOfMeasure,
      })),
    });
    if (!note.ok) return note;

    const lines = arrived.flatMap(({ purchaseOrderLineId, quantity: quantityReceived }) =>
      purchaseOrderLineId ? [{ purchaseOrderLineId, quantityReceived }] : [],
    );
    if (lines.length === 0) return succeed({});
    const received = await receiveOrder(order, { receivedByUserId: actingUserId(), lines });
    if (received.ok) return succeed({});
    return isNetworkFailure(received) ? received : succeed({ orderFailure: received });
  });
}
