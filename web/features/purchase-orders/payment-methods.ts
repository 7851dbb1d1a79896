/*
 * Lists the ways to pay a supplier, with the code sent for each one.
 */
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { vocabulary } from '#ui/vocabulary.ts';

const methods = vocabulary({
  bank_transfer: PAID_BY.bankTransfer,
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  cheque: PAID_BY.cheque,
});
export const paymentMethods = methods.options;
