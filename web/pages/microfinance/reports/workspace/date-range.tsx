/*
 * Picks the date range for reports, as a named period or as custom days. The dates live in the
 * shared filterState, while datePreset holds just which option is marked. Both are written
 * together, by choose for the picker and by setFilters for the filter drawer; writing new dates to
 * filterState directly would leave the wrong option marked.
 */
import { signal } from '@preact/signals';
import { addMonths, today } from '#contract/calendar-day.ts';
import { periodAround } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { chosenPeriod, lastDays, type PeriodChoice, type PeriodOption, PERIODS } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { type Filters, filterState, rangeProblem, rangeText } from '../report-filters.ts';

const datePreset = signal('all-time');

/**
 * Ends today and not on the last day of the period. It returns a function, so today is read when
 * the option is used.
 */
const soFar = (unit: 'quarter' | 'year') => () => ({ start: periodAround(unit, today()).start, end: today() });

function presets(): PeriodOption[] {
  return [
    PERIODS.all({ value: 'all-time', label: lang('All time', 'Zote') }),
    PERIODS.today(),
    PERIODS.yesterday(),
    PERIODS.weekToDate({ value: 'this-week', label: lang('This Week', 'Wiki Hii') }),
    lastDays(7, { label: lang('Last 7 days', 'Siku 7') }),
    PERIODS.monthToDate({ value: 'this-month', label: lang('This Month', 'Mwezi Huu') }),
    PERIODS.lastMonth({ label: lang('Last Month', 'Mwezi Uliopita') }),
    PERIODS.thisQuarter({ value: 'this-quarter', days: soFar('quarter') }),
    PERIODS.thisYear({ value: 'this-year', days: soFar('year') }),
    {
      value: 'last-year',
      label: lang('Last Year', 'Mwaka Uliopita'),
      // Going back twelve months lands in the previous year, which is then taken whole.
      days: () => periodAround('year', addMonths(today(), -12)),
    },
    PERIODS.custom({ label: lang('Custom', 'Maalum') }),
  ];
}

/** Dates that come with the filters make the range a custom one. */
export function setFilters(filters: Filters): void {
  // Compared before the new filters are stored. If just the branch changed, the range text is
  // equal and a named period stays marked.
  if (rangeText(filters) !== rangeText(filterState.value))
    datePreset.value = rangeText(filters) ? 'custom' : 'all-time';
  filterState.value = filters;
}

function choose(choice: PeriodChoice): void {
  const days = choice.type === 'custom' ? choice : chosenPeriod(presets(), choice);
  datePreset.value = choice.type;
  // A choice that yields no days clears both dates, and the other filters stay as they are.
  filterState.value = { ...filterState.value, dateFrom: days?.start ?? '', dateTo: days?.end ?? '' };
}

export function DateRange() {
  const { dateFrom: start, dateTo: end } = filterState.value;
  // A problem with the range takes the place of the range text below the picker.
  const problem = rangeProblem(filterState.value);
  return (
    <>
      <PeriodPicker
        options={presets()}
        value={{ type: datePreset.value, start, end, anchor: '' }}
        onChange={choose}
        ids={{ start: 'mfRptDateFrom', end: 'mfRptDateTo' }}
      />
      {datePreset.value !== 'all-time' && (
        <Text tone={problem ? 'danger' : 'neutral'} size="small" figure>
          {problem || rangeText(filterState.value) || lang('(All-time)', '(Vipindi vyote)')}
        </Text>
      )}
    </>
  );
}
