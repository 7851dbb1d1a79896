/**
 * How money changes hands, in English and in Swahili. Each module offers some of these, under the codes that its records
 * hold.
 */
export const PAID_BY = {
  cash: ['Cash', 'Taslimu'],
  mobileMoney: ['Mobile money', 'Pesa kwa simu'],
  bank: ['Bank', 'Benki'],
  bankTransfer: ['Bank transfer', 'Uhamisho wa benki'],
  card: ['Card', 'Kadi'],
  cheque: ['Cheque', 'Hundi'],
  standingOrder: ['Standing order', 'Agizo la kudumu'],
  directDebit: ['Direct debit', 'Makato ya benki'],
  credit: ['On credit', 'Kwa mkopo'],
} as const;
