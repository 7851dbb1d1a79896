/*
 * Holds the lists of choices for savings accounts and complaints, each code with its English and
 * Swahili wording.
 */
import { vocabulary } from '#ui/vocabulary.ts';

export const savingsKinds = vocabulary({
  voluntary: ['Voluntary', 'Hiari'],
  compulsory: ['Compulsory', 'Lazima'],
  fixed_deposit: ['Fixed deposit', 'Amana ya muda'],
  group: ['Group', 'Kikundi'],
});

export const complaintCategories = vocabulary({
  fees_and_interest: ['Fees and interest', 'Ada na riba'],
  repayment: ['Repayments', 'Marejesho'],
  disbursement: ['Disbursement', 'Utoaji wa mkopo'],
  collection: ['Debt collection', 'Ukusanyaji wa madeni'],
  staff_conduct: ['Staff conduct', 'Mwenendo wa wafanyakazi'],
  service: ['Service', 'Huduma'],
  privacy: ['Privacy', 'Faragha'],
  other: ['Other', 'Nyingine'],
});

/**
 * The third item is the tone a status is shown in, so an escalated complaint stands out as danger
 * and a resolved one as success.
 */
export const complaintStatuses = vocabulary({
  open: ['Open', 'Wazi', 'info'],
  investigating: ['Investigating', 'Linachunguzwa', 'warning'],
  escalated: ['Escalated', 'Limepandishwa', 'danger'],
  resolved: ['Resolved', 'Limetatuliwa', 'success'],
});
