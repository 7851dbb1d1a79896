import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { wantedQty } from '#contract/procurement/order-progress.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PaymentStatus, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { STOCK_RETURN } from '#server/inventory/dispose-stock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { holdings } from '#server/stock/stock-records.ts';
import { type InvoiceRecord, type OrderRecord, purchaseInvoices } from './procurement-records.ts';

/** A purchase invoice as its bill has it, so that a payment or a credit entered in accounting counts as well. */
export interface BilledInvoice {
  invoice: PurchaseInvoice;
  bill: AccountingDocument;
  /** The tax still to be withheld, and the cash still to be paid. Together they are the bill's balance. */
  taxOpen: number;
  cashOpen: number;
}

function paymentStatusOf(paid: number, isSettled: boolean): PaymentStatus {
  if (isSettled) return 'paid';
  return paid > 0 ? 'partially_paid' : 'unpaid';
}

/** How much of what it added still lies in stock, and how much of it went with what was sold. */
function presentLandedCost(context: TenantContext, { landedCost, addedCosts: added = [] }: InvoiceRecord) {
  if (landedCost?.status !== 'applied' || added.length === 0) return landedCost;
  const allocations = added.map(({ itemId, quantity, amount }) => {
    const held = sumBy(holdings.list(context, { itemId }), (holding) => Math.max(holding.quantity, 0));
    const toInventory = roundMoney(amount * Math.min(held / quantity, 1));
    return { itemId, toInventory, toCostOfSales: roundMoney(amount - toInventory) };
  });
  return { ...landedCost, allocations };
}

function withBill(context: TenantContext, record: InvoiceRecord, bill: AccountingDocument): BilledInvoice {
  const { addedCosts: _added, ...invoice } = record;
  const amountPaid = roundMoney(sumBy(bill.payments, (payment) => payment.amount));
  const withholdingTaxPaid = roundMoney(bill.paidAmount - amountPaid);
  const toWithhold = Math.max(roundMoney(record.withholdingTaxAmount - withholdingTaxPaid), 0);
  const taxOpen = Math.min(toWithhold, bill.outstandingAmount);
  const paymentStatus = paymentStatusOf(amountPaid, bill.outstandingAmount === 0);
  return {
    invoice: {
      ...invoice,
      landedCost: presentLandedCost(context, record),
      accountingBillNumber: bill.referenceNumber,
      amountPaid,
      withholdingTaxPaid,
      paymentStatus,
    },
    bill,
    taxOpen,
    cashOpen: roundMoney(bill.outstandingAmount - taxOpen),
  };
}

/**
 * Whether the bill stands for its goods. One that was paid is taken back by a credit for all of it, and then counts as
 * never recorded, unless the credit is for goods that went back to the supplier.
 */
export function isRecorded(context: TenantContext, bill: AccountingDocument | undefined): bill is AccountingDocument {
  if (!bill || !isInForce(bill)) return false;
  if (bill.totalAmount === 0 || bill.creditedAmount < bill.totalAmount) return true;
  const credits = documents.list(context, { linkedDocumentId: bill.invoiceId, documentType: 'vendor_credit' });
  return credits.some((credit) => isInForce(credit) && credit.sourceModule === STOCK_RETURN);
}

/** Oldest first. `current` is a bill that is just being saved. */
export function billedInvoices(
  context: TenantContext,
  purchaseOrderId?: string,
  current?: AccountingDocument,
): BilledInvoice[] {
  return purchaseInvoices.list(context, { purchaseOrderId }).flatMap((record) => {
    const isCurrent = current?.invoiceId === record.accountingBillId;
    const bill = isCurrent ? current : documents.find(context, record.accountingBillId);
    return isRecorded(context, bill) ? [withBill(context, record, bill)] : [];
  });
}

/** The order as pages get it. It is paid once all of it is invoiced and those invoices are settled. */
export function presentOrder(
  context: TenantContext,
  { paymentProofs: _proofs, statusBeforeCancel: _status, isPaidAsExpense, ...order }: OrderRecord,
  billed = billedInvoices(context, order.purchaseOrderId),
): PurchaseOrder {
  if (isPaidAsExpense) {
    const lines = order.lines.map((line) => ({ ...line, quantityInvoiced: line.quantityOrdered }));
    const { totalAmount } = order;
    return { ...order, lines, invoicedAmount: totalAmount, amountPaid: totalAmount, paymentStatus: 'paid' };
  }
  const invoiced = Map.groupBy(
    billed.flatMap(({ invoice }) => invoice.lines),
    (line) => line.purchaseOrderLineId,
  );
  const lines = order.lines.map((line) => ({
    ...line,
    quantityInvoiced: roundQuantity(sumBy(invoiced.get(line.purchaseOrderLineId) ?? [], ({ quantity }) => quantity)),
  }));
  const total = (amountOf: (entry: BilledInvoice) => number) => roundMoney(sumBy(billed, amountOf));
  const amountPaid = total(({ invoice }) => invoice.amountPaid);
  const isAllInvoiced = lines.every((line) => line.quantityInvoiced >= wantedQty(order, line));
  return {
    ...order,
    lines,
    amountPaid,
    invoicedAmount: total(({ bill }) => bill.paidAmount + bill.outstandingAmount),
    withholdingTaxAmount: total(({ invoice, taxOpen }) => invoice.withholdingTaxPaid + taxOpen),
    paymentStatus: paymentStatusOf(amountPaid, isAllInvoiced && billed.every(({ cashOpen }) => cashOpen === 0)),
  };
}
