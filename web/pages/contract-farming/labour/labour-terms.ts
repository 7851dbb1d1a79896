/*
 * Gathers the two-language wording of the labour screens, with small functions that turn pay,
 * quantities and dates into text. The vocabularies tie the keys found in records to labels, and
 * the status ones add a tone such as success or warning. The text functions build on one another:
 * payLabel uses rateText when there is an amount to show and payBases when there is not.
 */
import type { FarmWorker } from '#contract/farming/labour/labour-records.ts';
import { PAID_BY } from '#contract/payments/payment-methods.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { word } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const LABOUR_WORDS = {
  group: word('Group', 'Kikundi'),
  subject: word('Worker / Group', 'Mfanyakazi / Kikundi'),
  job: word('Job', 'Kazi'),
  rate: word('Rate', 'Kiwango'),
  quality: word('Quality', 'Ubora'),
  role: word('Role', 'Jukumu'),
  pay: word('Pay', 'Malipo'),
  schedule: word('Schedule', 'Ratiba'),
  project: word('Project', 'Mradi'),
  workLog: word('Work Log', 'Kumbukumbu za Kazi'),
  gross: word('Gross', 'Jumla'),
  advances: word('Advances', 'Mikopo ya Awali'),
  net: word('Net', 'Halisi'),
  create: word('Create', 'Unda'),
  none: word('— none —', '— hakuna —'),
};

/** How a refusal's reason is introduced. */
export const FAILED = {
  // These are functions so that the language is looked up at the time of the call, not once when
  // the module loads. The space at the end of each opening separates it from the reason that
  // follows.
  action: () => ({ opening: lang('Failed: ', 'Imeshindikana: ') }),
  save: () => ({ opening: lang('Save failed: ', 'Imeshindwa kuhifadhi: ') }),
  create: () => ({ opening: lang('Create failed: ', 'Imeshindwa kuunda: ') }),
  update: () => ({ opening: lang('Update failed: ', 'Imeshindwa kusasisha: ') }),
};

/**
 * The third entry of each status is its tone, so a new status needs one to match the others.
 */
export const workerStatuses = vocabulary({
  active: ['Active', 'Hai', 'success'],
  on_leave: ['On leave', 'Likizoni', 'info'],
  suspended: ['Suspended', 'Amesimamishwa', 'warning'],
  terminated: ['Terminated', 'Ameachishwa', 'neutral'],
});

/**
 * The key 'piece_rate' is also payLabel's default, and 'salary' and 'daily' are tested there by
 * name, so a renamed key must be changed in both places.
 */
export const payBases = vocabulary({
  piece_rate: ['Piece rate', 'Kwa kipande'],
  daily: ['Day rate', 'Kwa siku'],
  salary: ['Salary', 'Mshahara'],
});

/**
 * frequencyOf falls back on 'weekly' and 'monthly', so those two keys have to stay.
 */
export const payFrequencies = vocabulary({
  daily: ['Daily', 'Kila siku'],
  weekly: ['Weekly', 'Kila wiki'],
  monthly: ['Monthly', 'Kila mwezi'],
});

export const groupStatuses = vocabulary({
  active: ['Active', 'Hai', 'success'],
  suspended: ['Suspended', 'Kimesimamishwa', 'warning'],
  dissolved: ['Dissolved', 'Kimevunjwa', 'neutral'],
});

export const splitRules = vocabulary({
  equal: ['Equal (per member)', 'Sawa kwa kila mwanachama'],
  by_qty: ['By quantity contributed', 'Kwa kiasi alichofanya'],
  by_days: ['By days worked', 'Kwa siku alizofanya kazi'],
  custom: ['Custom weights', 'Kwa uzito maalum'],
});

export const entryStatuses = vocabulary({
  logged: ['Logged', 'Imerekodiwa', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  disputed: ['Disputed', 'Inapingwa', 'danger'],
  settled: ['Settled', 'Imejumuishwa', 'success'],
});

export const advanceStatuses = vocabulary({
  outstanding: ['Outstanding', 'Haijarejeshwa', 'warning'],
  partially_recovered: ['Partly recovered', 'Imerejeshwa kiasi', 'info'],
  recovered: ['Recovered', 'Imerejeshwa', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
});

export const advancePurposes = vocabulary({
  food: ['Food', 'Chakula'],
  transport: ['Transport', 'Usafiri'],
  medical: ['Medical', 'Matibabu'],
  school_fees: ['School fees', 'Ada ya shule'],
  other: ['Other', 'Nyingine'],
});

/**
 * The wording comes from PAID_BY, so a change of label is made there; the keys here are this
 * vocabulary's own.
 */
export const advanceMethods = vocabulary({
  cash: PAID_BY.cash,
  mobile_money: PAID_BY.mobileMoney,
  bank_transfer: PAID_BY.bankTransfer,
});

/**
 * Plain strings without a translation, as these are product names.
 */
export const MOBILE_WALLETS = ['M-Pesa', 'Tigo Pesa', 'Airtel Money', 'HaloPesa'];

/** Of a weekly settlement, and of an expense group. */
export const postingStatuses = vocabulary({
  draft: ['Draft', 'Rasimu', 'neutral'],
  approved: ['Approved', 'Imeidhinishwa', 'info'],
  posted: ['Posted', 'Imeingizwa', 'info'],
  paid: ['Paid', 'Imelipwa', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
});

/**
 * The new expense group form starts at 'farm_inputs', so that key must remain.
 */
export const expenseCategories = vocabulary({
  farm_inputs: ['Farm inputs', 'Pembejeo'],
  labor: ['Labor', 'Vibarua'],
  transport: ['Transport', 'Usafiri'],
  equipment: ['Equipment', 'Vifaa'],
  rent: ['Rent', 'Kodi ya pango'],
  fuel: ['Fuel', 'Mafuta'],
  repairs: ['Repairs', 'Matengenezo'],
  irrigation: ['Irrigation', 'Umwagiliaji'],
  security: ['Security', 'Ulinzi'],
  utilities: ['Utilities', 'Umeme na maji'],
  other: ['Other', 'Nyingine'],
});

/**
 * A stored frequency wins if it is a non-empty string; the type check is needed because a custom
 * field may hold another kind of value. Otherwise a permanent worker is monthly, and everyone
 * else, including a worker with no type, is weekly.
 */
export function frequencyOf({ customFields, workerType }: Partial<FarmWorker>): string {
  const stored = customFields?.paymentFrequency;
  return (typeof stored === 'string' && stored) || (workerType === 'permanent' ? 'monthly' : 'weekly');
}

/**
 * Without a unit the slash goes too: a unit of 'kg' ends the text in '/kg', and an empty one
 * leaves just the amount.
 */
export const rateText = (rate: number | undefined, unit = '') =>
  unit ? `${formatMoney(rate)}/${unit}` : formatMoney(rate);
/**
 * Trimming removes the space that is left over when there is no unit.
 */
export const quantityIn = (quantity: number | undefined, unit = '') => `${formatQuantity(quantity)} ${unit}`.trim();
/**
 * Rounds to a whole percent, so 87.6 reads '88%'. Zero is falsy and reads as a dash, just like a
 * missing value.
 */
export const qualityText = (percent: number | null | undefined) => (percent ? `${Math.round(percent)}%` : '—');
/**
 * Every day keeps its place, so a span with no end date reads as the start, an arrow and a dash.
 */
export const spanText = (...days: (string | null | undefined)[]) =>
  days.map((day) => formatCalendarDate(day) || '—').join(' → ');

/**
 * A salary or day rate is shown only if its amount is set and not zero; otherwise the name of the
 * basis stands in. A salaried worker without a salary amount reads 'Salary' even if a day rate is
 * present, because the second test is for 'daily'. A missing basis is treated as piece rate, which
 * is shown by name alone.
 */
export function payLabel({ paymentBasis = 'piece_rate', baseSalaryTzs, dailyRateTzs }: FarmWorker): string {
  if (paymentBasis === 'salary' && baseSalaryTzs) return rateText(baseSalaryTzs, lang('month', 'mwezi'));
  return paymentBasis === 'daily' && dailyRateTzs
    ? rateText(dailyRateTzs, lang('day', 'siku'))
    : payBases.label(paymentBasis);
}
