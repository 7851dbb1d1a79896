/*
 * Holds the wording shared by the farm pages: plain terms, status vocabularies and small
 * formatters for acres, day rates, calendar days and places. Everything is bilingual through
 * `lang` or `vocabulary`, and the formatters rely on the terms and on the money helpers.
 */
import type { Place } from '#contract/farming/manage/farm-index.ts';
import { DAY_RATE, type Kibarua } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * Each term is a function, so the language is looked up when the text is needed and not once at
 * load. Some callers pick a term by an entity kind, so renaming a key can break them.
 */
export const FARM_WORDS = {
  farm: () => lang('Farm', 'Shamba'),
  farms: () => lang('Farms', 'Mashamba'),
  plot: () => lang('Plot', 'Kitalu'),
  plots: () => lang('Plots', 'Vitalu'),
  subplot: () => lang('Subplot', 'Kitalu kidogo'),
  subplots: () => lang('Subplots', 'Vitalu vidogo'),
  activity: () => lang('Activity', 'Shughuli'),
  activities: () => lang('Activities', 'Shughuli'),
  plant: () => lang('Plant', 'Zao'),
  plants: () => lang('Plants', 'Mazao'),
  sales: () => lang('Sales', 'Mauzo'),
  expense: () => lang('Expense', 'Matumizi'),
  expenses: () => lang('Expenses', 'Matumizi'),
  place: () => lang('Place', 'Mahali'),
  location: () => lang('Location', 'Eneo'),
  acres: () => lang('Acres', 'Ekari'),
  worker: () => lang('Worker', 'Mfanyakazi'),
  kind: () => lang('Kind', 'Aina'),
  unit: () => lang('Unit', 'Kipimo'),
  input: () => lang('Input', 'Pembejeo'),
  cost: () => lang('Cost', 'Gharama'),
  payment: () => lang('Payment', 'Malipo'),
  paymentMethod: () => lang('Payment method', 'Njia ya malipo'),
  invested: () => lang('Invested', 'Iliyowekezwa'),
  revenue: () => lang('Revenue', 'Mapato'),
  expected: () => lang('Expected', 'Yanayotarajiwa'),
  progress: () => lang('Progress', 'Maendeleo'),
  accounting: () => lang('Accounting', 'Uhasibu'),
  unitQuantities: () => lang('Unit quantities', 'Idadi kwa kipimo'),
  library: () => lang('Plant Library', 'Maktaba ya Mazao'),
};

/**
 * Each entry gives the English label, the Swahili label and the tone.
 */
export const activityStatuses = vocabulary({
  pending: ['Pending', 'Inasubiri', 'neutral'],
  'in-progress': ['In progress', 'Inaendelea', 'info'],
  done: ['Done', 'Imekamilika', 'success'],
});

export const flowStages = vocabulary({
  plan: ['Planning', 'Inapangwa', 'neutral'],
  active: ['Active', 'Inaendelea', 'info'],
  done: ['Completed', 'Imekamilika', 'success'],
});

export const paymentStates = vocabulary({
  paid: ['Paid', 'Imelipwa', 'success'],
  unpaid: ['Unpaid', 'Haijalipwa', 'warning'],
});

/**
 * A missing size counts as 0 and reads "0 acres"; only exactly 1 takes the singular.
 */
export function acresText(acres: number | undefined): string {
  const size = formatQuantity(acres ?? 0);
  return lang(`${size} ${acres === 1 ? 'acre' : 'acres'}`, `ekari ${size}`);
}

/**
 * `||` lets a rate of 0 fall back to `DAY_RATE` as well as a missing one.
 */
export function dayRateText({ dailyRate }: Kibarua): string {
  return `${formatMoney(dailyRate || DAY_RATE)}/${lang('day', 'siku')}`;
}

/** A day of the crop calendar. */
export function dayLabel(day = 0, plantingDay = lang('Plant day', 'Siku ya kupanda')): string {
  // Day 0 is planting day, and a missing day counts as 0.
  if (day === 0) return plantingDay;
  // The sign becomes a word: -7 reads "7d before" and 14 reads "14d after".
  return day < 0 ? lang(`${-day}d before`, `Siku ${-day} kabla`) : lang(`${day}d after`, `Siku ${day} baada`);
}

/** The innermost place and the one around it: "Plot: A1 / Farm: North". */
export function placeLabel({ farm, plot, subPlot }: Place): string {
  // The order runs from the innermost place outwards, since the cut below keeps the first two. A
  // record without a name shows its id.
  const named = [
    subPlot && `${FARM_WORDS.subplot()}: ${subPlot.name || subPlot.id}`,
    plot && `${FARM_WORDS.plot()}: ${plot.name || plot.id}`,
    farm && `${FARM_WORDS.farm()}: ${farm.name || farm.id}`,
  ];
  // For a sub-plot with its plot and farm given, the farm is dropped. With no place at all, the
  // fallback text is used.
  return named.filter(Boolean).slice(0, 2).join(' / ') || lang('Unscoped', 'Haina mahali');
}
