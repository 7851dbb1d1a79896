/*
 * Pays a purchase order by spreading one amount over the bills of its invoices, and lists the
 * payments made on them. Payments live on the bills, while the order keeps only the proofs, keyed
 * by payment id. payOrder writes those keys and orderPayments joins them back on.
 */
import { roundMoney, sumBy } from '#contract/money.ts';
import type { OrderPayment, OrderPaymentInput } from '#contract/procurement/purchase-order.ts';
import { payDocument } from '#server/accounting/documents/payments.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { billedInvoices } from './order-standing.ts';
import type { OrderRecord } from './procurement-records.ts';
import { changeOrder } from './save-order.ts';

/** Settles the oldest invoice first. Tax is withheld in step with the cash: half of the one takes half of the other. */
export function payOrder(context: TenantContext, order: OrderRecord, input: OrderPaymentInput): OrderRecord {
  const { attachmentUrl, attachmentName } = input;
  const billed = billedInvoices(context, order.purchaseOrderId);
  let left = roundMoney(input.amount);
  // Checked before the loop, so an amount that is too large is refused before any bill is paid.
  if (left > roundMoney(sumBy(billed, ({ cashOpen }) => cashOpen))) {
    refuse(409, 'overpayment', ['Amount exceeds the outstanding balance', 'Kiasi kinazidi salio linalodaiwa']);
  }

  const paymentProofs = { ...order.paymentProofs };
  // With 100 and 300 open, a payment of 150 puts 100 on the first bill and 50 on the second.
  for (const { bill, cashOpen, taxOpen } of billed) {
    const paidAmount = Math.min(left, cashOpen);
    // Passes over bills with no cash open and those reached after the money has run out. It also
    // keeps the division by cashOpen below from dividing by zero.
    if (paidAmount === 0) continue;
    left = roundMoney(left - paidAmount);
    const { payments } = payDocument(context, bill, {
      paidAmount,
      withholdingTaxAmount: (taxOpen * paidAmount) / cashOpen,
      paymentMethod: input.paymentMethod,
      paymentReference: input.reference,
      exchangeRate: input.exchangeRate,
    });
    // The last payment on the returned bill is taken as the one just made, and the proof is filed
    // under its id. One attachment is thus repeated for each bill that the amount reached.
    const made = payments.at(-1);
    if (made && attachmentUrl) paymentProofs[made.paymentId] = { attachmentUrl, attachmentName };
  }
  return changeOrder(context, order, 'paid', { paymentProofs });
}

/**
 * Payments entered directly in accounting are listed too. They have no entry in paymentProofs, and
 * spreading undefined adds nothing.
 */
export function orderPayments(context: TenantContext, order: OrderRecord): OrderPayment[] {
  return billedInvoices(context, order.purchaseOrderId)
    .flatMap(({ bill }) => bill.payments)
    .map(({ paymentId, paymentDate, amount, exchangeRate, paymentMethod, paymentReference: reference }) => ({
      paymentId,
      paymentDate,
      amount,
      exchangeRate,
      paymentMethod,
      reference,
      ...order.paymentProofs?.[paymentId],
    }));
}
