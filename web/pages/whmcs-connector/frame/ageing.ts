/*
 * Builds the choices for how long a debt is overdue, and handles a range of due dates held as two
 * text signals. An empty text leaves that side of the range open, so removing a filter means
 * emptying its signal.
 */
import type { Signal } from '@preact/signals';
import { OVERDUE_BUCKETS } from '#contract/hosting/billing.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

export function ageingOptions(counts?: Partial<Record<string, number>>) {
  return OVERDUE_BUCKETS.map((value) => {
    const days = value.replace('-', '–');
    // Without `counts` no brackets appear; with them, a bucket that has no entry shows (0).
    return { value, label: lang(`${days} days`, `Siku ${days}`) + (counts ? ` (${counts[value] ?? 0})` : '') };
  });
}

export const minimumLabel = () => lang('Minimum owed', 'Deni la chini');

/** For `ActiveFilters`. */
export const dueFilters = (from: Signal<string>, to: Signal<string>) => [
  {
    label: lang('Due from', 'Deni tangu'),
    value: from.value && formatCalendarDate(from.value),
    remove: () => (from.value = ''),
  },
  {
    label: lang('Due to', 'Deni hadi'),
    value: to.value && formatCalendarDate(to.value),
    remove: () => (to.value = ''),
  },
];

/**
 * Compared as text, so all three must be written year first with padded digits. An empty `day`
 * passes only while both bounds are empty.
 */
export const isDueBetween = (day: string, from: string, to: string) =>
  (!from && !to) || (day !== '' && day >= from && (!to || day <= to));
