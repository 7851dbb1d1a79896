/*
 * Turns sales agreements and payments into short display text, and holds the word lists for
 * pricing methods and payment types. Agreement text comes from the stored fields, except the next
 * due date and amount, which pos works out. Payment text goes through paidBy, so a payment that
 * isFromHeld recognises is shown as held whatever method it records.
 */
import type { SalesAgreement, SalesPayment } from '#contract/fleet/sales/sales-records.ts';
import { pos } from '#contract/fleet/sales/sales-rules.ts';
import { dotted } from '#core/dotted.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { frequencyText, methodName } from '#features/instalments/schedule-terms.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { findRecord } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { isFromHeld } from './sales-figures.ts';

export const VEHICLE_CATEGORIES = ['motorcycle', 'bajaji', 'car', 'pickup', 'truck', 'bus', 'tractor', 'other'];

export const pricingMethods = vocabulary({
  fixed_price: ['Agreed contract price', 'Bei iliyokubaliwa'],
  markup: ['Markup on the cash price', 'Nyongeza kwenye bei ya taslimu'],
  fixed_installment: ['Fixed instalment', 'Rejesho lisilobadilika'],
  none: ['Cash price', 'Bei ya taslimu'],
});

export const paymentTypes = vocabulary({
  installment: ['Instalment', 'Rejesho'],
  deposit: ['Deposit', 'Malipo ya awali'],
  penalty: ['Late fee', 'Ada ya kuchelewa'],
  settlement: ['Payoff', 'Kumaliza deni'],
});

/**
 * A cash sale returns before the instalment fields are read, since it has no schedule to describe.
 * Otherwise a missing instalment count is shown as 0.
 */
export function freqText(agreement: SalesAgreement): string {
  if (agreement.saleType === 'cash') return TRADE.cashSale();
  return `${formatMoney(agreement.installmentAmount)} × ${agreement.installmentCount ?? 0} · ${frequencyText(agreement)}`;
}

export function agreementLabel(agreementId: string): string {
  const agreement = findRecord('sales_agreement', agreementId);
  return dotted(agreement?.agreementNumber, agreement?.customerName);
}

/**
 * Without a next due date the result is that missing value, so neither formatter runs and callers
 * can test for it.
 */
export function nextDueText(agreement: SalesAgreement): string | undefined {
  const { nextDueDate, nextDueAmount } = pos(agreement);
  return nextDueDate && `${formatCalendarDate(nextDueDate)} · ${formatMoney(nextDueAmount)}`;
}

export const paidBy = (payment: SalesPayment) => (isFromHeld(payment) ? 'held' : payment.method);

export const methodText = (payment: SalesPayment) => dotted(methodName(paidBy(payment)), payment.reference);

export function newestReceiptsFirst<Payment extends SalesPayment & { createdAt?: string }>(
  payments: readonly Payment[],
): Payment[] {
  // Both parts are joined and compared as text, so payments with the same paidAt are ordered by
  // createdAt. A missing createdAt counts as empty and ranks as the older of the two.
  const moment = ({ paidAt, createdAt = '' }: Payment) => paidAt + createdAt;
  // toSorted builds a new array, so the caller's list keeps its order.
  return payments.toSorted((one, other) => (moment(one) < moment(other) ? 1 : -1));
}
