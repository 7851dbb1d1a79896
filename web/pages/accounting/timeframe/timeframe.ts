import { computed, signal } from '@preact/signals';
import { addMonths, today } from '#contract/calendar-day.ts';
import { inPeriodOrUndated } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { fiscalYearOf } from '#core/time/fiscal-year.ts';
import { chosenPeriod, initialPeriod, type PeriodOption, PERIODS } from '#ui/period/period-options.ts';

/** Not kept between visits. */
export const timeframe = signal(initialPeriod('year'));

const chosenDays = computed(() => chosenPeriod(timeframeOptions(), timeframe.value));
const firstDay = computed(() => chosenDays.value?.start);
const lastDay = computed(() => chosenDays.value?.end);

/**
 * The days that every list and figure of the page is narrowed to. None means all time.
 * It follows the days alone, so that a change of language, which rewords the options, reads nothing again.
 */
export const activeRange = computed(() =>
  firstDay.value && lastDay.value ? { start: firstDay.value, end: lastDay.value } : undefined,
);

/** A record without a date stays in every timeframe. */
export function isInTimeframe(date: string | undefined): boolean {
  return inPeriodOrUndated(date, activeRange.value);
}

/** Quarters and years are the calendar's: fiscal years are choices of their own. */
function runningPeriods(): PeriodOption[] {
  const group = lang('Timeframe', 'Kipindi');
  const options = [PERIODS.today, PERIODS.thisWeek, PERIODS.thisMonth, PERIODS.thisQuarter, PERIODS.thisYear];
  return options.map((option) => option({ group }));
}

function fiscalYearOption(yearsAgo: number): PeriodOption {
  const year = fiscalYearOf(addMonths(today(), -12 * yearsAgo));
  return {
    value: year.label,
    label: yearsAgo === 0 ? year.label + lang(' (current)', ' (wa sasa)') : year.label,
    group: lang('Fiscal Year', 'Mwaka wa Fedha'),
    days: () => year,
  };
}

export function timeframeOptions(): PeriodOption[] {
  return [
    ...runningPeriods(),
    ...[0, 1, 2].map(fiscalYearOption),
    PERIODS.all({ value: '' }),
    PERIODS.custom({ label: lang('Custom range…', 'Kipindi maalum…') }),
  ];
}

/** The chosen period, as it follows a figure's name: Revenue · This Year. */
export function timeframeName(): string {
  const choice = timeframe.value.type;
  if (choice === '') return lang('All Time', 'Muda Wote');
  if (choice === 'custom') return lang('Custom Period', 'Kipindi Maalum');
  const running = runningPeriods().find(({ value }) => value === choice);
  return running?.label ?? lang(choice, choice.replace('FY ', 'Mwaka wa Fedha '));
}
