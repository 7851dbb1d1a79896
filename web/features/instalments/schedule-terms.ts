/*
 * Puts the terms of an instalment sale into words for cards and printed papers. `instalmentsText`
 * joins the count, the amount and the rhythm that `frequencyText` words.
 */
import type { Frequency, Quote, ReceiptMethod } from '#contract/accounting/instalment-sale.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const frequencies = vocabulary<Frequency>({
  daily: ['Daily', 'Kila siku'],
  weekly: ['Weekly', 'Kila wiki'],
  biweekly: ['Every two weeks', 'Kila wiki mbili'],
  monthly: ['Monthly', 'Kila mwezi'],
  quarterly: ['Every three months', 'Kila miezi mitatu'],
  custom_days: ['Every N days', 'Kila siku N'],
});

export const methods = vocabulary<ReceiptMethod>({
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  bank_transfer: PAID_BY.bankTransfer,
  card: PAID_BY.card,
  cheque: PAID_BY.cheque,
});

/**
 * 'held' is not among `methods`, so it is caught before the lookup.
 */
export const methodName = (method: string | undefined) =>
  method === 'held' ? lang('Money held', 'Pesa zilizoshikiliwa') : methods.label(method);

interface Interval {
  frequency?: Frequency | undefined;
  intervalDays?: number | null | undefined;
}

export function frequencyText({ frequency, intervalDays }: Interval): string {
  // An interval of 10 reads "Kila siku 10". Without a number, or with 0, the general label with
  // its N is used.
  return frequency === 'custom_days' && intervalDays
    ? lang(`Every ${counted(intervalDays, 'day')}`, `Kila siku ${intervalDays}`)
    : frequencies.label(frequency);
}

type SignedTerms = Pick<Quote, 'schedule' | 'currency'> &
  Interval &
  Partial<Pick<Quote, 'installmentCount' | 'installmentAmount'>>;

/** 6 × TSh 190,000 · Monthly */
export function instalmentsText(terms: SignedTerms): string {
  const { schedule, currency } = terms;
  // Terms without a count or an amount take the length of the schedule and the amount of its first
  // line. With an empty schedule the amount stays undefined.
  const { installmentCount = schedule.length, installmentAmount = schedule[0]?.amount } = terms;
  return `${installmentCount} × ${formatMoney(installmentAmount, currency)} · ${frequencyText(terms)}`;
}
