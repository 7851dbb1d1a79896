import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { UNKNOWN_PAYER as PAYER_NAMES } from '#contract/accounting/held-money.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { inBoth } from '#contract/both-languages.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { payDocument, payFromAdvances } from '#server/accounting/documents/payments.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { attempt } from '#server/platform/scheduler.ts';

interface Receipt {
  amount: number;
  paymentMethod: string;
  reference: string | undefined;
  branchId: string | undefined;
  day?: string | undefined;
  /** The payment link that brought it. */
  sessionId?: string | undefined;
  /** The module that hears what becomes of the money, and its own record. */
  source?: { sourceModule: string; sourceRecordId: string };
  payer?: Partial<Pick<AccountingDocument, 'customerId' | 'customerName' | 'customerPhone'>>;
  isVatFree?: boolean;
}

export const UNKNOWN_PAYER = inBoth(PAYER_NAMES);

/** Shillings that belong to no invoice are owed to the payer, so they are booked as an advance. */
export function holdAsAdvance(context: TenantContext, receipt: Receipt): AccountingDocument {
  return createDocument(context, {
    documentType: 'customer_advance',
    customerId: receipt.payer?.customerId,
    customerName: receipt.payer?.customerName || UNKNOWN_PAYER,
    customerPhone: receipt.payer?.customerPhone,
    branchId: receipt.branchId,
    issueDate: receipt.day,
    subject: inBoth(['Payment received', 'Malipo yamepokelewa']),
    totalAmount: receipt.amount,
    paymentMethod: receipt.paymentMethod,
    orderNumber: receipt.reference,
    isVatFree: receipt.isVatFree,
    sourceModule: 'payments',
    sourceRecordId: receipt.sessionId,
    ...receipt.source,
  });
}

/** A gateway has the money already, so nothing may be refused: what the invoice no longer needs is held. */
export function settleOrHold(context: TenantContext, invoice: AccountingDocument | undefined, receipt: Receipt): void {
  const owed = invoice && isInForce(invoice) && invoice.currencyCode === BASE_CURRENCY ? invoice.outstandingAmount : 0;
  // Gateways bring whole shillings, and whoever pays the sum shown has paid.
  const received = exactPayment(receipt.amount, owed, BASE_CURRENCY);
  const paidAmount = Math.min(owed, received);
  const { paymentMethod, reference: paymentReference } = receipt;
  const refusal =
    invoice && paidAmount > 0
      ? attempt(context, () => payDocument(context, invoice, { paidAmount, paymentMethod, paymentReference }))
      : undefined;
  const amount = roundMoney(received - (refusal ? 0 : paidAmount));
  if (amount <= 0) return;
  const advance = holdAsAdvance(context, { ...receipt, amount, payer: invoice ?? receipt.payer });
  // The invoice of a contract sale is paid only through its contract, or from what is held.
  if (invoice && refusal) attempt(context, () => payFromAdvances(context, invoice, [advance]));
}
