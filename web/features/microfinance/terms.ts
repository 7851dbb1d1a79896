/*
 * Holds the module's wording in English and Swahili for the codes that records store, such as
 * statuses, loan terms and payment methods. Each vocabulary maps a stored code to its two labels,
 * and some entries add a look such as 'success' or 'danger'. statusLook reads the status table and
 * falls back to asWords for a code it does not list, and statusOptions builds choices from the
 * same labels. termInWords joins a number with a word from durationUnits. The keys must match the
 * stored codes exactly, while the labels may be reworded.
 */
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { vocabulary } from '#ui/vocabulary.ts';

/** A value that no table lists reads as words: `motor_vehicle` is "Motor vehicle". */
export function asWords(value: string | null | undefined): string {
  // Null and undefined become an empty string, which passes through the next line unchanged.
  const words = (value ?? '').replaceAll('_', ' ');
  // Raises only the first letter and leaves the rest alone, so "pending_KYC" becomes "Pending
  // KYC".
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** Of every kind of record in the module. */
const statuses = vocabulary({
  draft: ['Draft', 'Rasimu'],
  submitted: ['Submitted', 'Imewasilishwa', 'success'],
  under_appraisal: ['Under appraisal', 'Inachambuliwa', 'info'],
  appraised: ['Appraised', 'Imechambuliwa', 'info'],
  under_review: ['Under review', 'Inakaguliwa', 'info'],
  approved: ['Approved', 'Imeidhinishwa', 'highlight'],
  disbursed: ['Disbursed', 'Imetolewa', 'highlight'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  cancelled: ['Cancelled', 'Imesitishwa'],
  withdrawn: ['Withdrawn', 'Imeondolewa'],
  active: ['Active', 'Hai', 'success'],
  closed: ['Closed', 'Imefungwa', 'success'],
  pending: ['Pending', 'Inasubiri'],
  rescheduled: ['Rescheduled', 'Imepangwa upya', 'warning'],
  completed: ['Completed', 'Imekamilika', 'success'],
  defaulted: ['Defaulted', 'Imeshindwa kulipwa', 'danger'],
  written_off: ['Written off', 'Imefutwa', 'danger'],
  pending_kyc: ['Pending KYC', 'Inasubiri KYC'],
  pending_valuation: ['Pending valuation', 'Inasubiri tathmini'],
  blacklisted: ['Blacklisted', 'Orodha nyeusi', 'danger'],
  dormant: ['Dormant', 'Imelala'],
  suspended: ['Suspended', 'Imesimamishwa', 'warning'],
  frozen: ['Frozen', 'Imezuiwa', 'warning'],
  released: ['Released', 'Ameachiwa'],
  declined: ['Declined', 'Amekataa', 'warning'],
  verified: ['Verified', 'Imethibitishwa', 'success'],
  confirmed: ['Confirmed', 'Imethibitishwa', 'success'],
  reversed: ['Reversed', 'Imebatilishwa'],
  paid: ['Paid', 'Imelipwa', 'success'],
  partial: ['Part paid', 'Imelipwa sehemu', 'warning'],
  overdue: ['Overdue', 'Imechelewa', 'danger'],
  waived: ['Waived', 'Imesamehewa', 'warning'],
  sent: ['Sent', 'Imetumwa', 'success'],
  ready: ['Ready', 'Tayari', 'success'],
  running: ['Running', 'Inaendelea', 'info'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  expired: ['Expired', 'Imeisha muda', 'danger'],
  open: ['Open', 'Wazi', 'info'],
  in_progress: ['In progress', 'Inaendelea', 'info'],
  promise_to_pay: ['Promise to pay', 'Ahadi ya kulipa', 'warning'],
  escalated: ['Escalated', 'Imepandishwa', 'warning'],
  legal: ['Legal', 'Kisheria', 'danger'],
  resolved: ['Resolved', 'Imetatuliwa', 'success'],
  kept: ['Kept', 'Imetimizwa', 'success'],
  broken: ['Broken', 'Imevunjwa', 'danger'],
});

/**
 * Gives a badge for a status, whether or not the table above knows it.
 */
export function statusLook(status: string | undefined): BadgeLook {
  const look = statuses.look(status);
  // A label identical to the code is taken to mean that the table has no entry, so "on_hold"
  // becomes "On hold" with no special look. The test relies on listed labels differing from their
  // keys, as "Draft" differs from "draft". An entry whose label equalled its key would lose its
  // look here.
  return look.label === status ? { label: asWords(status) } : look;
}

/**
 * Keeps the order of the given values and their literal type, so a form field gets back a Status
 * and not just any string.
 */
export function statusOptions<Status extends string>(values: readonly Status[]) {
  return values.map((value) => ({ value, label: statusLook(value).label }));
}

/**
 * All levels share the 'info' look, since they tell who decides and not how it went.
 */
export const approvalLevels = vocabulary({
  loan_officer: ['Loan officer', 'Afisa mikopo', 'info'],
  branch_manager: ['Branch manager', 'Meneja wa tawi', 'info'],
  credit_committee: ['Credit committee', 'Kamati ya mikopo', 'info'],
  director: ['Director', 'Mkurugenzi', 'info'],
  ceo: ['CEO', 'Mkurugenzi Mtendaji', 'info'],
  board: ['Board', 'Bodi', 'info'],
});

/**
 * In lower case, unlike the other tables, because termInWords sets these words inside a phrase.
 */
export const durationUnits = vocabulary({
  months: ['months', 'miezi'],
  weeks: ['weeks', 'wiki'],
  days: ['days', 'siku'],
});

/** "6 months", and in Swahili "miezi 6". */
export function termInWords(length: number | string, unit: string | undefined): string {
  const unitWord = durationUnits.label(unit);
  // The number's place depends on the language, so the phrase is written out twice, not joined
  // from fixed parts.
  return lang(`${length} ${unitWord}`, `${unitWord} ${length}`);
}

export const interestMethods = vocabulary({
  flat_rate: ['Flat', 'Riba sawa'],
  declining_balance: ['Reducing balance', 'Salio linalopungua'],
});

/**
 * "bi_weekly" can be read in two ways; the labels settle it as every 2 weeks.
 */
export const frequencies = vocabulary({
  monthly: ['Monthly', 'Kila mwezi'],
  weekly: ['Weekly', 'Kila wiki'],
  bi_weekly: ['Every 2 weeks', 'Kila wiki 2'],
  daily: ['Daily', 'Kila siku'],
});

export const purposes = vocabulary({
  business: ['Business', 'Biashara'],
  agriculture: ['Agriculture', 'Kilimo'],
  education: ['Education', 'Elimu'],
  medical: ['Medical', 'Matibabu'],
  housing: ['Housing', 'Makazi'],
  consumption: ['Consumption', 'Matumizi'],
  other: ['Other', 'Nyingine'],
});

/**
 * Translates between two spellings: the keys here use underscores, while PAID_BY uses camel case.
 * The wording itself comes from PAID_BY, so a label changed there changes here and in
 * payoutMethods as well.
 */
export const paymentMethods = vocabulary({
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  bank_transfer: PAID_BY.bankTransfer,
  cheque: PAID_BY.cheque,
  standing_order: PAID_BY.standingOrder,
  direct_debit: PAID_BY.directDebit,
});

/** By which a loan is paid out, or settled early. */
export const payoutMethods = vocabulary({
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  bank_transfer: PAID_BY.bankTransfer,
});

/**
 * Both names are the same in either language, yet they are listed so that channels can be looked
 * up like the other terms.
 */
export const channels = vocabulary({ sms: ['SMS', 'SMS'], whatsapp: ['WhatsApp', 'WhatsApp'] });
