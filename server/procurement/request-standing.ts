/*
 * Works out how far an order request has been fulfilled, reading it from the purchase orders made
 * from it each time the request is presented. presentRequest loads those orders, lets withOrders
 * add up what each line has on them, and derives the overall status from the lines. orderGroup
 * separately describes each order with its bills and payment.
 */
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { isPlaced, remainingOnOrder, wantedQty } from '#contract/procurement/order-progress.ts';
import type { OrderGroup, OrderRequest, RequestedLine, RequestLine } from '#contract/procurement/order-request.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { billedInvoices, presentOrder } from './order-standing.ts';
import { type OrderRecord, purchaseOrders, type RequestRecord } from './procurement-records.ts';

function nameOf({ purchaseOrderId, purchaseOrderNumber, supplierName }: PurchaseOrder) {
  return { purchaseOrderId, purchaseOrderNumber, supplierName };
}

function withOrders(line: RequestedLine, orders: readonly PurchaseOrder[]): RequestLine {
  // One order may hold several lines for the same request line, so they are summed.
  const quantityOn = (order: PurchaseOrder) =>
    sumBy(order.lines, (ordered) =>
      ordered.orderRequestLineId === line.orderRequestLineId ? wantedQty(order, ordered) : 0,
    );
  const quantityOrdered = roundQuantity(sumBy(orders, quantityOn));
  // With 10 requested and orders for 4 and 3, 7 are ordered and 3 open. Ordering 12 leaves 0 open,
  // not -2.
  return {
    ...line,
    quantityOrdered,
    quantityOpen: Math.max(roundQuantity(line.quantityRequested - quantityOrdered), 0),
    allocations: orders.filter((order) => quantityOn(order) > 0).map(nameOf),
  };
}

function orderGroup(context: TenantContext, record: OrderRecord): OrderGroup {
  // Fetched once and handed to presentOrder, so the order's figures and the list of bills rest on
  // the same invoices.
  const billed = billedInvoices(context, record.purchaseOrderId);
  const order = presentOrder(context, record, billed);
  const { status, totalAmount, currencyCode, paymentStatus, amountPaid } = order;
  const bills = billed.map(({ bill }) => ({
    accountingBillId: bill.invoiceId,
    accountingBillNumber: bill.referenceNumber,
  }));
  return {
    ...nameOf(order),
    status,
    totalAmount,
    currencyCode,
    paymentStatus,
    amountPaid,
    balance: remainingOnOrder(order),
    bills,
  };
}

/**
 * A stored status other than submitted stands as it is, so a cancelled request stays cancelled
 * even with orders on it. A submitted one becomes partially ordered while any line is open, and
 * ordered once none is.
 */
function statusOf({ status }: RequestRecord, lines: readonly RequestLine[]): OrderRequest['status'] {
  if (status !== 'submitted' || lines.every((line) => line.quantityOrdered === 0)) return status;
  return lines.some((line) => line.quantityOpen > 0) ? 'partially_ordered' : 'ordered';
}

/** What is ordered is read from the orders, so a cancelled, deleted or reduced order opens its quantities again. */
export function presentRequest(context: TenantContext, request: RequestRecord): OrderRequest {
  const orders = purchaseOrders.list(context, { orderRequestId: request.orderRequestId });
  // Drafts count too, so a quantity on an unsent order cannot be ordered twice. The other orders
  // are dropped here but still appear in purchaseOrders below.
  const standing = orders
    .map((order) => presentOrder(context, order))
    .filter((order) => order.status === 'draft' || isPlaced(order));
  const lines = request.lines.map((line) => withOrders(line, standing));
  return {
    ...request,
    lines,
    status: statusOf(request, lines),
    purchaseOrders: orders.map((order) => orderGroup(context, order)),
  };
}
