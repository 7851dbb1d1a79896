import type { AccountingDocument, PaymentInput } from '#contract/accounting/document.ts';
import { isFromHeld } from '#contract/accounting/holding-accounts.ts';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import type { Held } from '#features/held-money/held-books.ts';

export interface PaymentValues {
  invoiceId: string;
  amount: number;
  /** It was typed, so tax that the customer withheld no longer changes it. */
  hasOwnAmount: boolean;
  /** `account:` and the code of a cash or bank account, or of the account that holds the customer's money. */
  source: string;
  paymentDate: string;
  paymentReference: string;
  exchangeRate: number;
  /** The rate was typed, so that of the payment's day no longer replaces it. */
  hasOwnRate: boolean;
  hasWithholding: boolean;
  withholdingTaxAmount: number;
  vatWithheldAmount: number;
  /** What is to be withheld when the rest of the document is paid: a part of the money takes the same part of the tax. */
  taxDue: number;
}

const NO_WITHHOLDING = { hasWithholding: false, withholdingTaxAmount: 0, vatWithheldAmount: 0, taxDue: 0 };

/** What follows from the choice of a document: all that is left on it, at its own rate. */
export function valuesForDocument(document: AccountingDocument | undefined) {
  const { invoiceId = '', outstandingAmount: amount = 0, exchangeRate = 1 } = document ?? {};
  return { invoiceId, amount, hasOwnAmount: false, exchangeRate, hasOwnRate: false, ...NO_WITHHOLDING };
}

export function paymentValues(document: AccountingDocument | undefined, source: string): PaymentValues {
  return { ...valuesForDocument(document), source, paymentDate: today(), paymentReference: '' };
}

/** What an advance or a credit filled in goes with it, but for what was changed since. */
export function withoutHeld(
  values: PaymentValues,
  { holder, left }: Pick<Held, 'holder' | 'left'>,
  document: AccountingDocument,
): Partial<PaymentValues> {
  const { outstandingAmount, exchangeRate } = document;
  return {
    exchangeRate,
    ...(values.paymentReference === holder.referenceNumber && { paymentReference: '' }),
    ...(values.amount === Math.min(left, outstandingAmount) && {
      amount: cashAfterWithholding(outstandingAmount, values),
      hasOwnAmount: false,
    }),
  };
}

/** Shillings are usually shown whole, but the 40 cents that keep an invoice open must not read as TSh 0. */
export function exactMoney(amount: number, currencyCode: string): string {
  return currencyCode === BASE_CURRENCY ? `TSh ${formatNumber(amount, 2)}` : formatMoney(amount, currencyCode);
}

/** Cash and withheld tax both come off the debt. */
export function payClearingTotal({ amount, withholdingTaxAmount, vatWithheldAmount }: PaymentValues): number {
  return roundMoney(amount + withholdingTaxAmount + vatWithheldAmount);
}

/** As it is sent: whoever pays the sum that is shown as owed, or takes the sum that is shown as held, has paid it. */
export function exactValues(
  values: PaymentValues,
  { outstandingAmount, currencyCode }: AccountingDocument,
  held = 0,
): PaymentValues {
  const clearing = payClearingTotal(values);
  const rounding = exactPayment(clearing, outstandingAmount, currencyCode) - clearing;
  const amount = roundMoney(values.amount + rounding);
  const fromHeld = isFromHeld({ paymentMethod: values.source }) && exactPayment(values.amount, held, currencyCode);
  return { ...values, amount: fromHeld === held ? Math.min(amount, held) : amount };
}

/**
 * 1,000 owed, with 30 and 18 withheld, leaves 952 in cash, and a certificate over all that is still owed leaves none.
 * Withholding beyond that leaves the amount alone.
 */
export function cashAfterWithholding(outstanding: number, values: PaymentValues): number {
  const cash = roundMoney(outstanding - values.withholdingTaxAmount - values.vatWithheldAmount);
  return cash >= 0 ? cash : values.amount;
}

/** A supplier is paid 95,000 of 100,000 while 5,000 is withheld, and half of that while he gets half. */
export function taxOnPart(cash: number, outstanding: number, taxDue: number): number {
  const wholeCash = outstanding - taxDue;
  return wholeCash > 0 ? roundMoney(Math.min(cash / wholeCash, 1) * taxDue) : taxDue;
}

export function paymentInputOf(values: PaymentValues, currencyCode: string): PaymentInput {
  return {
    paidAmount: values.amount,
    paymentMethod: values.source,
    paymentDate: values.paymentDate || undefined,
    paymentReference: values.paymentReference.trim() || undefined,
    withholdingTaxAmount: values.withholdingTaxAmount || undefined,
    vatWithheldAmount: values.vatWithheldAmount || undefined,
    exchangeRate: currencyCode === BASE_CURRENCY ? undefined : values.exchangeRate,
  };
}
