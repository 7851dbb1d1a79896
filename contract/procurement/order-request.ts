/*
 * Describes a request for goods and its conversion into purchase orders. `orderRequestInput`
 * checks the request as it is saved, and `conversionInput` checks the supplier, quantities and
 * costs with which its lines are ordered. A conversion line points to its request line by
 * `orderRequestLineId`, which the input lacks and `RequestedLine` adds.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, optionalText, requiredText } from '../field-shapes.ts';
import { day, lineList, quantity } from './order-fields.ts';
import type { PurchaseInvoice } from './purchase-invoice.ts';
import type { PurchaseOrder } from './purchase-order.ts';

const requestLineInput = v.object({
  itemId: optionalText,
  itemName: requiredText(inBoth(['Every line needs an item.', 'Kila mstari unahitaji bidhaa.'])),
  quantityRequested: quantity,
  unitOfMeasure: optionalText,
  note: optionalText,
});

/**
 * Without a status or priority, the result is a normal draft. The later states of `OrderRequest`
 * are refused here.
 */
export const orderRequestInput = v.object({
  branchId: optionalText,
  /** `submitted` hands the request to the buyers with the same save. */
  status: v.optional(v.picklist(['draft', 'submitted']), 'draft'),
  priority: v.optional(v.picklist(['normal', 'urgent']), 'normal'),
  neededBy: day,
  department: optionalText,
  notes: optionalText,
  lines: lineList(requestLineInput),
});

export const conversionInput = v.object({
  supplierId: requiredText(inBoth(['Select a supplier', 'Chagua msambazaji'])),
  supplierName: optionalText,
  lines: lineList(v.object({ orderRequestLineId: v.string(), quantity, unitCost: v.pipe(amount, v.gtValue(0)) })),
  expectedDeliveryDate: day,
  notes: optionalText,
});

/**
 * These are the types after parsing: defaults are filled in and quantities are already rounded.
 */
export type OrderRequestInput = v.InferOutput<typeof orderRequestInput>;
export type ConversionInput = v.InferOutput<typeof conversionInput>;

export interface RequestedLine extends v.InferOutput<typeof requestLineInput> {
  orderRequestLineId: string;
  sku?: string;
}

type OrderName = Pick<PurchaseOrder, 'purchaseOrderId' | 'purchaseOrderNumber' | 'supplierName'>;

export interface RequestLine extends RequestedLine {
  quantityOrdered: number;
  quantityOpen: number;
  allocations: OrderName[];
}

/** An order made from a request, and how far it is paid. */
export interface OrderGroup
  extends OrderName, Pick<PurchaseOrder, 'totalAmount' | 'currencyCode' | 'paymentStatus' | 'amountPaid'> {
  /**
   * Stays optional because `requestFrom` fills in a group's total, currency and bills, but not its
   * status or balance.
   */
  status?: PurchaseOrder['status'];
  balance?: number;
  bills: Pick<PurchaseInvoice, 'accountingBillId' | 'accountingBillNumber'>[];
}

/**
 * `status` and `lines` are left out of the input type because an interface cannot widen an
 * inherited field, and the record has more states than the input.
 */
export interface OrderRequest extends Omit<OrderRequestInput, 'status' | 'lines'> {
  orderRequestId: string;
  orderRequestNumber: string;
  branchId: string;
  status: 'draft' | 'submitted' | 'partially_ordered' | 'ordered' | 'cancelled';
  requestedByName: string;
  createdAt: string;
  lines: RequestLine[];
  purchaseOrders: OrderGroup[];
}
