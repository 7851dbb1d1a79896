import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { wantedQty } from '#contract/procurement/order-progress.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PaymentStatus, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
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

function withBill(record: InvoiceRecord, bill: AccountingDocument): BilledInvoice {
  const amountPaid = roundMoney(sumBy(bill.payments, (payment) => payment.amount));
  const withholdingTaxPaid = roundMoney(bill.paidAmount - amountPaid);
  const toWithhold = Math.max(roundMoney(record.withholdingTaxAmount - withholdingTaxPaid), 0);
  const taxOpen = Math.min(toWithhold, bill.outstandingAmount);
  const paymentStatus = paymentStatusOf(amountPaid, bill.outstandingAmount === 0);
  return {
    invoice: { ...record, accountingBillNumber: bill.referenceNumber, amountPaid, withholdingTaxPaid, paymentStatus },
    bill,
    taxOpen,
    cashOpen: roundMoney(bill.outstandingAmount - taxOpen),
  };
}

/** Oldest first. An invoice whose bill was voided or deleted no longer counts. */
export function billedInvoices(context: TenantContext, purchaseOrderId?: string): BilledInvoice[] {
  return purchaseInvoices.list(context, { purchaseOrderId }).flatMap((record) => {
    const bill = documents.find(context, record.accountingBillId);
    return bill && isInForce(bill) ? [withBill(record, bill)] : [];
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
