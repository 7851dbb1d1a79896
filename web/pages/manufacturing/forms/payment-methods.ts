/*
 * Ties four payment labels to the shared `PAID_BY` entries as one vocabulary.
 */
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const paymentMethods = vocabulary({
  Cash: PAID_BY.cash,
  'Mobile money': PAID_BY.mobileMoney,
  'Bank transfer': PAID_BY.bankTransfer,
  Card: PAID_BY.card,
});
