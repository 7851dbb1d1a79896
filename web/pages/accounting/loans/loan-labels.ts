import type { LoanCharge, LoanTerms } from '#contract/accounting/loan.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { Tone } from '#ui/theme/tone.ts';

type Choices<Value> = { value: Value; label: string; tone?: Tone }[];

export const percentText = (percent: number | undefined) => `${formatNumber(percent, 1)}%`;

export const interestMethods = (): Choices<LoanTerms['interestMethod']> => [
  { value: 'reducing_balance', label: lang('Reducing balance', 'Salio linalopungua') },
  { value: 'equal_principal', label: lang('Equal principal', 'Mtaji sawa kila rejesho') },
  { value: 'flat', label: lang('Flat rate', 'Riba isiyobadilika') },
  { value: 'interest_only', label: lang('Interest only', 'Riba pekee') },
];

export const frequencies = (): Choices<LoanTerms['repaymentFrequency']> => [
  { value: 'weekly', label: lang('Weekly', 'Kila wiki') },
  { value: 'fortnightly', label: lang('Fortnightly', 'Kila wiki mbili') },
  { value: 'monthly', label: lang('Monthly', 'Kila mwezi') },
  { value: 'quarterly', label: lang('Quarterly', 'Kila robo mwaka') },
  { value: 'half_yearly', label: lang('Half-yearly', 'Kila nusu mwaka') },
  { value: 'yearly', label: lang('Yearly', 'Kila mwaka') },
];

export const loanStatuses = (): Choices<LoanTerms['status']> => [
  { value: 'pending', label: lang('Not yet drawn', 'Haujapokelewa'), tone: 'warning' },
  { value: 'active', label: lang('Active', 'Unaendelea'), tone: 'info' },
  { value: 'settled', label: lang('Settled', 'Umemalizika'), tone: 'success' },
  { value: 'cancelled', label: lang('Cancelled', 'Umeghairiwa'), tone: 'neutral' },
];

export const chargeTimings = (): Choices<LoanCharge['timing']> => [
  { value: 'upfront', label: lang('Deducted upfront', 'Hukatwa mwanzoni') },
  { value: 'capitalised', label: lang('Added to the loan', 'Huongezwa kwenye mkopo') },
  { value: 'periodic', label: lang('Every repayment', 'Kila rejesho') },
];
