import { lang } from '#core/language.ts';

/** Said beside a cost, so that nobody enters it in Accounting as well. */
export const BOOKED = {
  onceCompleted: () => lang('Booked in Accounting once completed.', 'Huingizwa Uhasibu baada ya kukamilika.'),
  asPaid: () => lang('Booked in Accounting as a paid expense.', 'Huingizwa Uhasibu kama matumizi yaliyolipwa.'),
};
