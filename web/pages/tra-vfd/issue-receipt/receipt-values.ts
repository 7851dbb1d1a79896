/*
 * Holds what the receipt form collects and turns it into the request. Blank lines are dropped
 * before the total is taken, so the payment amount belongs to exactly the lines that are sent.
 */
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { ManualReceiptInput, ReceiptLine, ReceiptPayment } from '#contract/fiscal/receipt.ts';

export const STANDARD_VAT = 0.18;

export interface ReceiptValues {
  profileId: string;
  customerName: string;
  customerTin: string;
  lines: ReceiptLine[];
  paymentType: ReceiptPayment['paymentType'];
  channel: string;
  /** For a mobile money provider that the list of channels lacks. */
  providerCode: string;
  transactionReference: string;
}

/**
 * A function, so that each row gets its own object. The quantity of 1 does not make the row count
 * as filled.
 */
export const blankLine = (): ReceiptLine => ({ description: '', quantity: 1, unitPrice: 0, taxRate: STANDARD_VAT });

/**
 * A description or a price is enough to keep a line, so a half-filled one reaches the check
 * instead of vanishing.
 */
export const filledLines = (lines: readonly ReceiptLine[]) =>
  lines.filter(({ description, unitPrice }) => description.trim() || unitPrice);

/**
 * A typed provider code wins over the channel. A code of spaces trims to nothing, so with 'MPESA'
 * chosen 'MPESA' is sent.
 */
function paymentOf(values: ReceiptValues, amount: number): ReceiptPayment {
  const { paymentType, providerCode, channel, transactionReference } = values;
  if (paymentType !== 'EMONEY') return { paymentType, amount };
  return {
    paymentType,
    amount,
    channel: providerCode.trim() || channel,
    transactionReference: transactionReference.trim(),
  };
}

export function receiptRequest(values: ReceiptValues): ManualReceiptInput {
  const { profileId, customerName, customerTin } = values;
  const lines = filledLines(values.lines);
  return { profileId, customerName, customerTin, lines, payment: paymentOf(values, documentTotals(lines).totalAmount) };
}
