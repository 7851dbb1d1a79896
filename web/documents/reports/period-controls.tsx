/*
 * Keeps a report's choice of period and turns it into the days to report on. `initialPeriod` makes
 * the first choice, `PeriodControls` edits it through fields, and `chosenRange` reads it back as a
 * range, or null for all time. All the values of a choice live together, whatever its type, and
 * `type` decides which of them count.
 */
import { addDays, startOfMonth, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { FilterSelect } from '#ui/filter-select.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { type Field, fieldsOf } from '#ui/form/field.ts';
import { periodRange, type ReportRange } from './periods.ts';
import type { ReportCenterConfig } from './report.ts';

type Periods = NonNullable<ReportCenterConfig['periods']>;

export interface PeriodChoice {
  type: string;
  anchor: string;
  /** The first and last days of a custom period. */
  first: string;
  last: string;
}

function usualPeriods(): Periods {
  return [
    ['month', lang('Month', 'Mwezi')],
    ['day', lang('Day', 'Siku')],
    ['week', lang('Week', 'Wiki')],
    ['year', lang('Year', 'Mwaka')],
    ['custom', lang('Custom range', 'Kipindi maalum')],
    ['all', lang('All time', 'Muda wote')],
  ];
}

export function initialPeriod(periods = usualPeriods()): PeriodChoice {
  // An empty list still gives a month. The custom days begin as the month up to today.
  return { type: periods[0]?.[0] ?? 'month', anchor: today(), first: startOfMonth(today()), last: today() };
}

export function chosenRange({ type, anchor, first, last }: PeriodChoice): ReportRange | null {
  // A custom range with an end left blank falls back on the anchor, as the other types do.
  if (type !== 'custom' || !first || !last) return periodRange(type, anchor);
  // The end is the day after the last one: 1 to 31 March gives from 1 March to 1 April. Days
  // entered the wrong way round are swapped.
  return first <= last ? { from: first, to: addDays(last, 1) } : { from: last, to: addDays(first, 1) };
}

export function PeriodControls({
  choice,
  periods = usualPeriods(),
}: {
  choice: Field<PeriodChoice>;
  periods?: Periods;
}) {
  const { type, anchor, first, last } = fieldsOf(choice);
  return (
    <>
      <FilterSelect
        label={lang('Period', 'Kipindi')}
        options={periods.map(([value, label]) => ({ value, label }))}
        value={type.value}
        onChange={(value) => (type.value = value)}
      />
      {type.value === 'custom' && (
        <>
          <DateField class="vrc-date" field={first} aria-label={lang('From', 'Kuanzia')} />
          <DateField class="vrc-date" field={last} aria-label={lang('To', 'Hadi')} />
        </>
      )}
      {!['custom', 'all', 'fy'].includes(type.value) && (
        <DateField class="vrc-date" field={anchor} aria-label={lang('A day in the period', 'Siku ndani ya kipindi')} />
      )}
    </>
  );
}
