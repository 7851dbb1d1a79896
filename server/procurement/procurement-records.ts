import type { OrderRequest, RequestedLine } from '#contract/procurement/order-request.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type {
  GoodsReceipt,
  OrderPayment,
  OrderStatus,
  PurchaseOrder,
  ReceiptInput,
} from '#contract/procurement/purchase-order.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import type { Place } from '#server/stock/stock-records.ts';

/** What is invoiced and paid is not stored here, but read from the order's bills: see `order-standing.ts`. */
export interface OrderRecord extends PurchaseOrder {
  statusBeforeCancel?: OrderStatus;
  /** The typed name by which it came to its supplier, who was entered later. */
  adoptedAs?: string | undefined;
  /** Raised for something that was already paid and booked, so it is never billed. */
  isPaidAsExpense?: boolean;
  /** By payment id. */
  paymentProofs?: Record<string, Pick<OrderPayment, 'attachmentUrl' | 'attachmentName'>>;
}

/** One of the goods behind an order line: the item itself, or a component of a package. */
export interface StockedPart {
  itemId: string;
  /** How many of it one unit of the line holds. */
  perUnit: number;
  /** Its fraction of the line's cost. */
  costShare: number;
  /** What brought it into stock. */
  movementId?: string;
}

interface ReceiptRecord extends GoodsReceipt {
  branchId: string;
  place: Place;
  lines: (ReceiptInput['lines'][number] & { parts: StockedPart[] })[];
}

export interface InvoiceRecord extends Omit<PurchaseInvoice, 'amountPaid' | 'withholdingTaxPaid' | 'paymentStatus'> {
  /** What it adds to the cost of the goods, in its own currency, and how many of each it is for. */
  addedCosts?: { itemId: string; quantity: number; amount: number }[];
}

export interface RequestRecord extends Omit<OrderRequest, 'lines' | 'purchaseOrders'> {
  lines: RequestedLine[];
}

export const purchaseOrders = defineCollection<OrderRecord, 'purchaseOrderId'>({
  name: 'procurement-orders',
  module: 'procurement',
  noun: 'purchase order',
  idField: 'purchaseOrderId',
  byBranch: true,
  indexes: ['orderRequestId'],
});

export const receipts = defineCollection<ReceiptRecord, 'receiptId'>({
  name: 'procurement-receipts',
  module: 'procurement',
  noun: 'receipt',
  idField: 'receiptId',
  byBranch: true,
  indexes: ['purchaseOrderId'],
});

export const purchaseInvoices = defineCollection<InvoiceRecord, 'purchaseInvoiceId'>({
  name: 'procurement-invoices',
  module: 'procurement',
  noun: 'purchase invoice',
  idField: 'purchaseInvoiceId',
  byBranch: true,
  indexes: ['purchaseOrderId'],
});

export const orderRequests = defineCollection<RequestRecord, 'orderRequestId'>({
  name: 'procurement-requests',
  module: 'procurement',
  noun: 'order request',
  idField: 'orderRequestId',
  byBranch: true,
});

/** PO-2026-00004: each year counts from 1. */
export function nextYearlyNumber(context: TenantContext, prefix: string, day: string): string {
  return nextNumber(context, `${prefix}-${day.slice(0, 4)}-`, 5);
}
