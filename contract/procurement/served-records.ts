/*
 * Turns served records into the complete shapes that the contract's types describe. Each reader
 * spreads the record and then lays the filled-in fields over it, so fields that it does not name
 * pass through unchanged. Older names are taken out before the spread and serve only as fallbacks.
 * With `??` a served 0 or empty text is kept, while `||` replaces it as well, so swapping the two
 * changes what counts as missing.
 */
import { calendarDay } from '../calendar-day.ts';
import { BASE_CURRENCY, sumBy } from '../money.ts';
import type { OrderGroup, OrderRequest, RequestLine } from './order-request.ts';
import type { GoodsReceipt, OrderLine, OrderPayment, PurchaseOrder } from './purchase-order.ts';

// Records as a server may give them. Some fields may be absent or null, and older ones stand under another name.

interface ServedOrderLine extends Partial<OrderLine> {
  id?: string;
  productId?: string;
  quantity?: number;
  unitPrice?: number;
}

/**
 * What a served order must bring along. `orderFrom` has no fallback for these, and itself needs
 * `createdAt` for the order's day and its `updatedAt`.
 */
type OrderBasis = 'supplierId' | 'branchId' | 'status' | 'createdAt';

export interface ServedOrder
  extends Pick<PurchaseOrder, OrderBasis>, Partial<Omit<PurchaseOrder, OrderBasis | 'lines'>> {
  id?: string;
  poNumber?: string;
  /** For one that stands for so many. */
  count?: number;
  lines?: ServedOrderLine[];
}

/**
 * The item's name falls back to the description, then the item's id, then "Item", so it is never
 * empty.
 */
function orderLineFrom({ id = '', productId, quantity, unitPrice, ...line }: ServedOrderLine): OrderLine {
  // The newer name wins even when it holds 0; the older one is read only when the newer is absent
  // or null.
  const quantityOrdered = line.quantityOrdered ?? quantity ?? 0;
  const unitCost = line.unitCost ?? unitPrice ?? 0;
  const itemId = line.itemId ?? productId;
  return {
    ...line,
    purchaseOrderLineId: line.purchaseOrderLineId || id,
    itemId,
    itemName: line.itemName || line.description || itemId || 'Item',
    description: line.description ?? '',
    quantityOrdered,
    quantityReceived: line.quantityReceived ?? 0,
    unitCost,
    taxRate: line.taxRate ?? 0,
    lineTotal: line.lineTotal ?? quantityOrdered * unitCost,
  };
}

/** An order without a total is worth its lines, one without a currency is in shillings, and one without a date is as old as its record. */
export function orderFrom({ id = '', poNumber, ...order }: ServedOrder): PurchaseOrder {
  // The lines are read first because a missing or zero order total is summed from their filled-in
  // `lineTotal`.
  const lines = (order.lines ?? []).map(orderLineFrom);
  // Worked out ahead of the result because it is also the last resort for the order's number.
  const purchaseOrderId = order.purchaseOrderId || id;
  return {
    ...order,
    purchaseOrderId,
    purchaseOrderNumber: order.purchaseOrderNumber || poNumber || purchaseOrderId,
    supplierName: order.supplierName ?? '',
    orderDate: order.orderDate || calendarDay(order.createdAt),
    updatedAt: order.updatedAt ?? order.createdAt,
    currencyCode: order.currencyCode || BASE_CURRENCY,
    exchangeRate: order.exchangeRate || 1,
    totalAmount: order.totalAmount || sumBy(lines, (line) => line.lineTotal),
    lines,
  };
}

export interface ServedReceipt extends Partial<GoodsReceipt> {
  id?: string;
  createdAt?: string;
}

/**
 * `createdAt` does not reach the result under its own name; it only stands in for a missing
 * `receivedAt`.
 */
export function receiptFrom({ id = '', createdAt = '', ...receipt }: ServedReceipt): GoodsReceipt {
  const purchaseOrderId = receipt.purchaseOrderId ?? '';
  return {
    ...receipt,
    receiptId: receipt.receiptId || id,
    purchaseOrderId,
    purchaseOrderNumber: receipt.purchaseOrderNumber || purchaseOrderId,
    supplierName: receipt.supplierName ?? '',
    receivedAt: receipt.receivedAt || createdAt,
    receivedByUserId: receipt.receivedByUserId ?? '',
  };
}

export interface ServedPayment extends Partial<OrderPayment> {
  paidAmount?: number;
}

/**
 * A payment served with only a `paidAmount` of 20 comes out with an `amount` of 20; with neither,
 * it is 0.
 */
export function paymentFrom({ paidAmount, ...payment }: ServedPayment): OrderPayment {
  return {
    ...payment,
    amount: payment.amount ?? paidAmount ?? 0,
    paymentId: payment.paymentId ?? '',
    paymentDate: payment.paymentDate ?? '',
  };
}

interface ServedRequestLine extends Partial<RequestLine> {
  orderRequestLineId: string;
  description?: string;
}

type RequestBasis = 'orderRequestId' | 'status' | 'createdAt';

export interface ServedRequest
  extends Pick<OrderRequest, RequestBasis>, Partial<Omit<OrderRequest, RequestBasis | 'lines' | 'purchaseOrders'>> {
  lines?: ServedRequestLine[];
  /**
   * A group may come with nothing but its order's id, which is the key to the names in the
   * allocations.
   */
  purchaseOrders?: (Partial<OrderGroup> & Pick<OrderGroup, 'purchaseOrderId'>)[];
}

/**
 * An absent `quantityOpen` becomes 0 and is not derived from the other quantities: 2 requested
 * with nothing else served reads as 0 open.
 */
function requestLineFrom({ description, ...line }: ServedRequestLine): RequestLine {
  return {
    ...line,
    itemName: line.itemName || description || 'Item',
    quantityRequested: line.quantityRequested ?? 0,
    quantityOrdered: line.quantityOrdered ?? 0,
    quantityOpen: line.quantityOpen ?? 0,
    allocations: line.allocations ?? [],
  };
}

export function requestFrom(request: ServedRequest): OrderRequest {
  const { orderRequestId } = request;
  const lines = request.lines ?? [];
  // Gathers the allocations of all lines by order. Where several lines went to the same order, the
  // last one stands.
  const allocations = new Map(
    lines.flatMap((line) => line.allocations ?? []).map((order) => [order.purchaseOrderId, order]),
  );
  return {
    ...request,
    orderRequestNumber: request.orderRequestNumber || orderRequestId,
    branchId: request.branchId ?? '',
    priority: request.priority ?? 'normal',
    requestedByName: request.requestedByName ?? '',
    lines: lines.map(requestLineFrom),
    // A group need not repeat the names that its lines' allocations hold.
    purchaseOrders: (request.purchaseOrders ?? []).map((group) => {
      // Undefined when no line was allocated to this order; the number then falls back to "PO" and
      // the supplier's name to an empty text.
      const named = allocations.get(group.purchaseOrderId);
      return {
        ...group,
        purchaseOrderNumber: group.purchaseOrderNumber ?? named?.purchaseOrderNumber ?? 'PO',
        supplierName: group.supplierName ?? named?.supplierName ?? '',
        totalAmount: group.totalAmount ?? 0,
        currencyCode: group.currencyCode ?? BASE_CURRENCY,
        bills: group.bills ?? [],
      };
    }),
  };
}
