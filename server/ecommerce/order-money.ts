import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Order, products } from './store-records.ts';

/** What was returned counts neither as paid nor as sold, whenever its money goes back. */
const keptOf = ({ paidAmount, totalAmount, creditedAmount }: AccountingDocument) =>
  roundMoney(Math.min(paidAmount, totalAmount - creditedAmount));

export function paymentStatusOf(invoice: AccountingDocument): string {
  if (!isInForce(invoice)) return 'voided';
  if (invoice.outstandingAmount > 0) return invoice.paidAmount > 0 ? 'partially_paid' : 'pending';
  return keptOf(invoice) > 0 || invoice.creditedAmount === 0 ? 'paid' : 'credited';
}

/** How Accounting has an order by now, where it still has its invoice. */
export function inAccounting(context: TenantContext, { invoiceId, total, paymentStatus }: Order) {
  const invoice = documents.find(context, invoiceId);
  if (!invoice) return { total, paymentStatus, kept: paymentStatus === 'paid' ? total : 0 };
  const isValid = isInForce(invoice);
  return {
    total: invoice.totalAmount,
    paymentStatus: paymentStatusOf(invoice),
    kept: isValid ? keptOf(invoice) : 0,
  };
}

/** What to pack and how it leaves, by the invoice: a customer who changes her mind is served there. */
export function contentsOf(context: TenantContext, { invoiceId, lines }: Order) {
  const invoice = documents.find(context, invoiceId);
  if (!invoice) return { goods: lines, services: [] };
  const goods = invoice.lines.filter(({ productId }) => productId);
  return {
    goods: goods.map(({ productId = '', itemName, quantity }) => ({
      productId: products.findBy(context, { inventoryItemId: productId })?.productId ?? '',
      title: itemName,
      quantity,
    })),
    services: invoice.lines.filter(({ productId }) => !productId).map(({ description }) => description),
  };
}

/** What of an order's money has neither gone back to the customer nor paid for something else. */
export function leftToRefund(context: TenantContext, { invoiceId }: Order): number {
  const invoice = documents.find(context, invoiceId);
  if (!invoice || !isInForce(invoice)) return 0;
  const credits = documents
    .list(context, { linkedDocumentId: invoiceId, documentType: 'credit_note' })
    .filter(isInForce);
  return roundMoney(invoice.paidAmount - sumBy(credits, (credit) => credit.paidAmount));
}
