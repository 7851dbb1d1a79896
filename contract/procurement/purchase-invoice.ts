import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay, fraction, optionalText, requiredText } from '../field-shapes.ts';
import { lineList, quantity } from './order-fields.ts';
import type { PaymentStatus } from './purchase-order.ts';

const requiredDay = v.pipe(
  documentDay,
  v.nonEmpty(inBoth(['Fill in the invoice and due dates', 'Jaza tarehe ya ankara na ya kulipa'])),
);

const charge = v.object({
  kind: v.picklist(['freight', 'insurance', 'customs_duty', 'excise_duty', 'clearing', 'other']),
  amount: v.pipe(amount, v.gtValue(0)),
  taxRate: v.optional(fraction, 0),
  description: optionalText,
});

export const purchaseInvoiceInput = v.object({
  supplierInvoiceNumber: requiredText(
    inBoth(["Enter the supplier's invoice number", 'Weka namba ya ankara ya msambazaji']),
  ),
  supplierInvoiceDate: requiredDay,
  dueDate: requiredDay,
  inputVatRecoverable: v.optional(v.boolean(), true),
  withholdingTaxRate: v.optional(v.pipe(fraction, v.ltValue(1)), 0),
  /** How the charges are shared among the stock lines; `none` books them as an expense. */
  landedCostMethod: v.optional(v.picklist(['value', 'quantity', 'none']), 'value'),
  lines: lineList(
    v.object({ purchaseOrderLineId: v.string(), quantity, unitPrice: amount, taxRate: v.optional(fraction, 0) }),
  ),
  charges: v.optional(v.array(charge), []),
  notes: optionalText,
});

export type PurchaseInvoiceInput = v.InferOutput<typeof purchaseInvoiceInput>;
export type InvoiceLine = PurchaseInvoiceInput['lines'][number];
export type Charge = v.InferOutput<typeof charge>;

/** In the invoice's currency. */
export interface LandedCostAllocation {
  itemId: string;
  toInventory: number;
  /** The share of the units that were no longer in stock. */
  toCostOfSales: number;
}

export interface LandedCost {
  status: 'none' | 'applied' | 'failed';
  error?: string;
  allocations?: LandedCostAllocation[];
}

/** A supplier's invoice against an order. What is paid on it is kept on its bill in accounting. */
export interface PurchaseInvoice extends PurchaseInvoiceInput {
  purchaseInvoiceId: string;
  purchaseOrderId: string;
  purchaseOrderNumber: string;
  branchId: string;
  accountingBillId: string;
  accountingBillNumber: string;
  currencyCode: string;
  totalAmount: number;
  withholdingTaxAmount: number;
  amountPaid: number;
  withholdingTaxPaid: number;
  paymentStatus: PaymentStatus;
  landedCost?: LandedCost;
}
