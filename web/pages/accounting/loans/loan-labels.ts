/*
 * Gives the loan screens their bilingual wording: each code a loan or charge can carry is paired
 * with an English and a Swahili label. The vocabularies are typed by the contract's own fields, so
 * their keys are the codes stored in the record and must not be translated or renamed here alone.
 */
import type { LoanCharge, LoanTerms } from '#contract/accounting/loan.ts';
import { formatNumber } from '#core/money.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Takes a figure that is already a percentage, such as 42.5. A fraction like 0.425 has to be
 * converted first, since nothing is multiplied here.
 */
export const percentText = (percent: number | undefined) => `${formatNumber(percent, 1)}%`;

export const interestMethods = vocabulary<LoanTerms['interestMethod']>({
  reducing_balance: ['Reducing balance', 'Salio linalopungua'],
  equal_principal: ['Equal principal', 'Mtaji sawa kila rejesho'],
  flat: ['Flat rate', 'Riba isiyobadilika'],
  interest_only: ['Interest only', 'Riba pekee'],
});

export const frequencies = vocabulary<LoanTerms['repaymentFrequency']>({
  weekly: ['Weekly', 'Kila wiki'],
  fortnightly: ['Fortnightly', 'Kila wiki mbili'],
  monthly: ['Monthly', 'Kila mwezi'],
  quarterly: ['Quarterly', 'Kila robo mwaka'],
  half_yearly: ['Half-yearly', 'Kila nusu mwaka'],
  yearly: ['Yearly', 'Kila mwaka'],
});

/**
 * The third entry is the tone that the loan card hands to its badge.
 */
export const loanStatuses = vocabulary<LoanTerms['status']>({
  pending: ['Not yet drawn', 'Haujapokelewa', 'warning'],
  active: ['Active', 'Unaendelea', 'info'],
  settled: ['Settled', 'Umemalizika', 'success'],
  cancelled: ['Cancelled', 'Umeghairiwa', 'neutral'],
});

export const chargeTimings = vocabulary<LoanCharge['timing']>({
  upfront: ['Deducted upfront', 'Hukatwa mwanzoni'],
  capitalised: ['Added to the loan', 'Huongezwa kwenye mkopo'],
  periodic: ['Every repayment', 'Kila rejesho'],
});
