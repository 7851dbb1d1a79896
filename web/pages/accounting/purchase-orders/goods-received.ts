/*
 * Turns the values of the goods received form into a saved note and a receipt on the purchase
 * order. These are two separate writes, and the connection can break between them. So
 * `recordArrival` first looks for a note that an earlier attempt left behind, reuses it if there
 * is one, and only then tells the order. `valuesForOrder` and `arrivedLines` are the way in and
 * out of the form's rows.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { type OpenLine, poRemainingLines } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { isSame } from '#contract/same-value.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Failure, isNetworkFailure, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { receiveOrder } from '#features/purchase-orders/receive-order.ts';
import { accountingInQuery } from '../accounting-api.ts';
import { createDocument, updateDocument } from '../documents/document-changes.ts';

/** Among which one that was cut off is looked for. */
const LATEST_NOTES = 100;

/**
 * One awaited line in the form. `line` stays as the order gave it; only the tick and the quantity
 * are edited, and null stands for an empty field.
 */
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
  // Without an order the rows and the supplier are empty, which is how the form is cleared.
  const awaited = order ? poRemainingLines(order) : [];
  const rows = awaited.map((line) => ({ line, isTicked: true, quantity: line.open }));
  return { order, supplierName: order?.supplierName ?? '', rows };
}

export function arrivalValues(order?: PurchaseOrder): ArrivalValues {
  return { ...valuesForOrder(order), issueDate: today(), notes: '' };
}

/** A ticked line of which nothing came is left out. */
export function arrivedLines(rows: readonly ArrivalRow[]) {
  // The typed quantity joins the order line: a ticked row with 4 is kept, while a ticked row with
  // 0 or null and any unticked row are dropped.
  return rows.flatMap(({ line, isTicked, quantity }) => (isTicked && quantity ? [{ ...line, quantity }] : []));
}

type Arrived = ReturnType<typeof arrivedLines>;

/**
 * Sorted, so that the same goods match in whatever order their lines stand, as in "10 Cement" and
 * "5 Nails".
 */
const namedQuantities = (lines: readonly { name: string; quantity: number }[]) =>
  lines.map(({ name, quantity }) => `${quantity} ${name}`).toSorted();

/**
 * The note of the same goods that the order never heard of, since the page was cut off in between: together the order's
 * notes then hold more than it has received.
 */
function untoldNote(
  order: PurchaseOrder,
  arrived: Arrived,
  notes: readonly AccountingDocument[],
): AccountingDocument | undefined {
  // The order's number in the subject is what ties a note to its order; `recordArrival` writes it
  // there. A voided note no longer counts as goods received.
  const own = notes.filter((note) => note.subject === order.purchaseOrderNumber && note.status !== 'voided');
  const noted = own.flatMap(({ lines }) => lines);
  // Compares by item name, summed over all lines of that name. With 10 received on the order and 5
  // arriving, notes that hold 15 mean one was never told, as 15 ≥ 10 + 5. Notes that hold 10 fall
  // short, and a new note is due.
  const isUntold = arrived.every(({ itemName, quantity }) => {
    const received = order.lines.filter((line) => line.itemName === itemName);
    const onNotes = noted.filter(({ description }) => description === itemName);
    return sumBy(onNotes, (line) => line.quantity) >= sumBy(received, (line) => line.quantityReceived) + quantity;
  });
  const goods = namedQuantities(arrived.map(({ itemName, quantity }) => ({ name: itemName, quantity })));
  // The sums only show that some note is untold. The one to reuse must list exactly the goods now
  // arriving.
  return own.find(({ lines }) => {
    const listed = namedQuantities(lines.map(({ description, quantity }) => ({ name: description, quantity })));
    return isUntold && isSame(listed, goods);
  });
}

async function findUntoldNote(order: PurchaseOrder, arrived: Arrived) {
  const query = { documentType: 'grn', branchId: order.branchId, limit: LATEST_NOTES } as const;
  const result = await accountingInQuery.rows('GET /accounting/invoices', 'invoices?', { query });
  return mapResult(result, (notes) =>
    untoldNote(
      order,
      arrived,
      notes.map(documentFrom).filter(({ documentType }) => documentType === 'grn'),
    ),
  );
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
  const header = {
    customerName: values.supplierName.trim(),
    issueDate: values.issueDate,
    dueDate: values.issueDate,
    notes: values.notes.trim(),
  };
  return writeInBulk(async () => {
    // When the notes cannot be read, nothing is written, since a second note for the same goods
    // could not be ruled out.
    const earlier = await findUntoldNote(order, arrived);
    if (!earlier.ok) return earlier;
    const input = {
      ...header,
      documentType: 'grn',
      branchId: order.branchId,
      subject: order.purchaseOrderNumber,
      lines: arrived.map(({ itemName, quantity, itemId, unitOfMeasure }) => ({
        description: itemName,
        quantity,
        unitPrice: 0,
        taxRate: 0,
        productId: itemId,
        unit: unitOfMeasure,
        unitOfMeasure,
      })),
    } as const;
    // A note found from before already lists these goods, so only its header takes the new date,
    // supplier and remarks.
    const note = earlier.data ? await updateDocument(earlier.data.invoiceId, header) : await createDocument(input);
    if (!note.ok) return note;

    // The order takes quantities by line id. Lines without one appear on the note alone, and if
    // none has an id the order is not asked.
    const lines = arrived.flatMap(({ purchaseOrderLineId, quantity: quantityReceived }) =>
      purchaseOrderLineId ? [{ purchaseOrderLineId, quantityReceived }] : [],
    );
    if (lines.length === 0) return succeed({});
    const received = await receiveOrder(order, { receivedByUserId: actingUserId(), lines });
    if (received.ok) return succeed({});
    return isNetworkFailure(received) ? received : succeed({ orderFailure: received });
  });
}
