import { computed, signal } from '@preact/signals';
import { startOfMonth, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { isInPeriod, rangeOf, recentFiscalYears } from './timeframe-range.ts';

/** A value of `timeframeOptions`. It is not kept between visits. */
export const timeframe = signal('year');
export const customDays = signal({ start: startOfMonth(today()), end: today() });

/** The days that every list and figure of the page is narrowed to, both included. None means all time. */
export const activeRange = computed(() => rangeOf(timeframe.value, customDays.value, today()));

/** A record without a date stays in every timeframe. */
export function isInTimeframe(date: string | undefined): boolean {
  return isInPeriod(date, activeRange.value);
}

const runningPeriods = () => [
  { value: 'today', label: lang('Today', 'Leo') },
  { value: 'week', label: lang('This Week', 'Wiki Hii') },
  { value: 'month', label: lang('This Month', 'Mwezi Huu') },
  { value: 'quarter', label: lang('This Quarter', 'Robo Hii') },
  { value: 'year', label: lang('This Year', 'Mwaka Huu') },
];

export function timeframeOptions() {
  return [
    ...runningPeriods().map((period) => ({ ...period, group: lang('Timeframe', 'Kipindi') })),
    ...recentFiscalYears(today()).map(({ label }, yearsAgo) => ({
      value: label,
      label: yearsAgo === 0 ? label + lang(' (current)', ' (wa sasa)') : label,
      group: lang('Fiscal Year', 'Mwaka wa Fedha'),
    })),
    { value: '', label: lang('All time', 'Muda wote') },
    { value: 'custom', label: lang('Custom range…', 'Kipindi maalum…') },
  ];
}

/** The chosen period, as it follows a figure's name: Revenue · This Year. */
export function timeframeName(): string {
  const choice = timeframe.value;
  if (choice === '') return lang('All Time', 'Muda Wote');
  if (choice === 'custom') return lang('Custom Period', 'Kipindi Maalum');
  const running = runningPeriods().find(({ value }) => value === choice);
  return running?.label ?? lang(choice, choice.replace('FY ', 'Mwaka wa Fedha '));
}
