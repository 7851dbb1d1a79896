/*
 * Holds the labels that the borrower screens, CSV headers and printed packs share, in English and
 * Swahili. Each is a function so that lang runs when the label is used, not once when the module
 * loads.
 */
import { lang } from '#core/language.ts';

export const BORROWER_WORDS = {
  loan: () => lang('Loan', 'Mkopo'),
  dueDate: () => lang('Due Date', 'Tarehe'),
  principal: () => lang('Principal', 'Msingi'),
  interest: () => lang('Interest', 'Riba'),
  totalDue: () => lang('Total Due', 'Jumla'),
  paid: () => lang('Paid', 'Iliyolipwa'),
  repaid: () => lang('Total Repaid', 'Jumla Iliyolipwa'),
  outstanding: () => lang('Outstanding', 'Deni'),
  daysLate: () => lang('Days in Arrears', 'Siku za Kuchelewa'),
  nextPayment: () => lang('Next payment', 'Malipo yajayo'),
  duration: () => lang('Duration', 'Muda'),
  reference: () => lang('Reference', 'Rejea'),
};

/**
 * Titles of the printed documents, shown on the report tiles.
 */
export const PACK_TITLES = {
  pack: () => lang('Complete Client Report Pack', 'Pakiti Kamili ya Ripoti za Mteja'),
  payments: () => lang('Repayment Payment History', 'Historia ya Malipo ya Mkopo'),
  arrears: () => lang('Arrears & Due Analysis', 'Uchambuzi wa Madeni na Malipo'),
  terms: () => lang('Applications & Loan Terms', 'Maombi na Masharti ya Mikopo'),
};
