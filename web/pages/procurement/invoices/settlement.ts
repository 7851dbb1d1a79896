/*
 * Works out what was paid and what is still owed, in one common shape, for an accounting document,
 * a purchase invoice or a purchase order. Each source has its own function, as each records
 * payments differently. For documents and invoices a full credit is checked before anything else,
 * and a balance worked out here does not go below zero.
 */
import { isWhollyCredited } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { roundMoney } from '#contract/money.ts';
import { poPayable } from '#contract/procurement/order-progress.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PaymentStatus, PurchaseOrder } from '#contract/procurement/purchase-order.ts';

export interface Settlement {
  total: number;
  paid: number;
  balance: number;
  status: PaymentStatus | 'draft' | 'credited';
}

/**
 * Overpaying or crediting too much gives 0, not a negative balance.
 */
const left = (total: number, settled: number) => Math.max(roundMoney(total - settled), 0);

type Owed = Partial<Pick<AccountingDocument, 'totalAmount' | 'paidAmount' | 'creditedAmount'>> & { status?: string };

/** A supplier's credit lowers what is owed without being a payment. */
export function documentSettlement({
  status: stored = '',
  totalAmount: total = 0,
  paidAmount: paid = 0,
  creditedAmount = 0,
}: Owed): Settlement {
  const status = stored.toLowerCase();
  // What the supplier's credit leaves: 500 with 200 credited leaves 300, and paying 300 then
  // settles it in full.
  const owed = left(total, creditedAmount);
  if (isWhollyCredited({ totalAmount: total, creditedAmount })) return { total, paid, balance: 0, status: 'credited' };
  // The total must be above zero, or an empty bill would count as paid because 0 covers 0. A bill
  // stored as paid without an amount shows what was owed as paid, while an overpayment keeps its
  // real amount.
  if (status === 'paid' || (total > 0 && paid >= owed))
    return { total, paid: Math.max(paid, owed), balance: 0, status: 'paid' };
  // A draft with 200 of 500 paid lands here too: the money outweighs the stored status.
  if (status === 'partially_paid' || paid > 0)
    return { total, paid, balance: left(owed, paid), status: 'partially_paid' };
  return { total, paid: 0, balance: owed, status: status === 'draft' ? 'draft' : 'unpaid' };
}

/** Withheld tax settles an invoice as cash does. */
export function invoiceSettlement(
  invoice: Pick<PurchaseInvoice, 'totalAmount' | 'amountPaid' | 'withholdingTaxPaid' | 'paymentStatus'>,
  creditedAmount = 0,
): Settlement {
  const { totalAmount: total, paymentStatus: status } = invoice;
  const paid = roundMoney(invoice.amountPaid + invoice.withholdingTaxPaid);
  if (isWhollyCredited({ totalAmount: total, creditedAmount })) return { total, paid, balance: 0, status: 'credited' };
  // The credit lowers the balance but is kept out of the paid amount. The status is the stored
  // one, and 'paid' forces the balance to 0 whatever the amounts say.
  return { total, paid, balance: status === 'paid' ? 0 : left(total, paid + creditedAmount), status };
}

export function poSettlement(order: PurchaseOrder): Settlement {
  const { net: total, paid, balance } = poPayable(order);
  // Any payment makes the order partially paid, even if its stored status lags behind. Only the
  // stored status can make it paid.
  const unsettled = paid > 0 || order.paymentStatus === 'partially_paid' ? 'partially_paid' : 'unpaid';
  return { total, paid, balance, status: order.paymentStatus === 'paid' ? 'paid' : unsettled };
}
