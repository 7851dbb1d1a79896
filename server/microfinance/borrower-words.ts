import { PAID_BY } from '#contract/payments/payment-methods.ts';

/** Nobody says in which language a borrower reads, so each word of their papers stands in both. */
export const BORROWER_WORDS: Partial<Record<string, string>> = {
  cash: PAID_BY.cash.join(' / '),
  mobile_money: PAID_BY.mobileMoney.join(' / '),
  bank_transfer: PAID_BY.bankTransfer.join(' / '),
  cheque: PAID_BY.cheque.join(' / '),
  standing_order: PAID_BY.standingOrder.join(' / '),
  direct_debit: PAID_BY.directDebit.join(' / '),
  pending: 'Pending / Inasubiri',
  partial: 'Part paid / Sehemu',
  overdue: 'Overdue / Imechelewa',
  paid: 'Paid / Imelipwa',
  active: 'Active / Hai',
  rescheduled: 'Rescheduled / Umepangwa upya',
  completed: 'Repaid / Umelipwa wote',
  written_off: 'Written off / Umefutwa',
};
