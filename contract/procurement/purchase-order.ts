import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, fraction, optionalText, requiredText } from '../field-shapes.ts';
import type { Stamps } from '../record-stamps.ts';
import { day, exchangeRate, lineList, quantity, signedQuantity } from './order-fields.ts';

const orderLineInput = v.object({
  /** On an edit, the stored line that this one continues. */
  purchaseOrderLineId: optionalText,
  /** The item's name and, after a line feed, its detail. */
  description: requiredText(inBoth(['Every line needs a description.', 'Kila mstari unahitaji maelezo.'])),
  quantity,
  unitCost: amount,
  taxRate: v.optional(fraction),
  itemId: optionalText,
  unitOfMeasure: optionalText,
});

export const orderInput = v.object({
  /** In the supplier book, or else the supplier's name as typed. */
  supplierId: requiredText(inBoth(['Select a supplier.', 'Chagua msambazaji.'])),
  supplierName: optionalText,
  branchId: optionalText,
  warehouseId: optionalText,
  orderDate: day,
  expectedDeliveryDate: day,
  currencyCode: v.optional(v.pipe(v.string(), v.toUpperCase(), v.regex(/^[A-Z]{3}$/u))),
  exchangeRate,
  paymentTerms: optionalText,
  terms: optionalText,
  /** The quarry's process that bears this cost. */
  crushingProcessId: optionalText,
  notes: optionalText,
  lines: lineList(orderLineInput),
});

export const receiptInput = v.object({
  receivedByUserId: optionalText,
  /** What came now, not a running total. A minus takes back what was recorded by mistake. */
  lines: lineList(v.object({ purchaseOrderLineId: v.string(), quantityReceived: signedQuantity })),
});

export const orderPaymentInput = v.object({
  amount: v.pipe(amount, v.minValue(0.01)),
  paymentMethod: optionalText,
  reference: optionalText,
  attachmentUrl: optionalText,
  attachmentName: optionalText,
  exchangeRate,
});

export type OrderLineInput = v.InferOutput<typeof orderLineInput>;
export type OrderInput = v.InferOutput<typeof orderInput>;
export type ReceiptInput = v.InferOutput<typeof receiptInput>;
export type OrderPaymentInput = v.InferOutput<typeof orderPaymentInput>;

export type OrderStatus = 'draft' | 'approved' | 'sent' | 'partially_received' | 'fully_received' | 'cancelled';
export type PaymentStatus = 'unpaid' | 'partially_paid' | 'paid';

export interface OrderLine {
  purchaseOrderLineId: string;
  /** Absent on a one-off line. */
  itemId?: string;
  itemName: string;
  description: string;
  sku?: string;
  note?: string;
  unitOfMeasure?: string;
  imageUrl?: string;
  quantityOrdered: number;
  quantityReceived: number;
  quantityInvoiced?: number;
  /** In the order's currency, before tax. */
  unitCost: number;
  taxRate: number;
  /** With its tax. */
  lineTotal: number;
  orderRequestLineId?: string;
}

export interface PurchaseOrder extends Omit<OrderInput, 'lines'>, Omit<Stamps, 'tenantId'> {
  purchaseOrderId: string;
  purchaseOrderNumber: string;
  supplierName: string;
  supplierEmail?: string;
  supplierPhone?: string;
  supplierAddress?: string;
  branchId: string;
  orderDate: string;
  currencyCode: string;
  exchangeRate: number;
  status: OrderStatus;
  approvedByUserId?: string;
  receivedAt?: string;
  lastSentAt?: string;
  orderRequestId?: string;
  orderRequestNumber?: string;
  lines: OrderLine[];
  totalAmount: number;
  /** Absent on an order from before invoices were recorded against orders, which owes its total. */
  invoicedAmount?: number | null;
  withholdingTaxAmount?: number;
  amountPaid?: number;
  paymentStatus?: PaymentStatus;
}

export interface GoodsReceipt {
  receiptId: string;
  purchaseOrderId: string;
  purchaseOrderNumber: string;
  supplierName: string;
  receivedAt: string;
  receivedByUserId: string;
  status?: string;
}

export interface OrderPayment extends OrderPaymentInput {
  paymentId: string;
  paymentDate: string;
}
