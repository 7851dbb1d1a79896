/*
 * Lists the periods that a report can be read for and holds the chosen one in a signal outside any
 * component.
 */
import { signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { currentFiscalYear } from '#core/time/fiscal-year.ts';
import { initialPeriod, PERIODS } from '#ui/period/period-options.ts';

export const reportPeriods = () => [
  PERIODS.fiscalYear({
    label: lang('Fiscal year to date', 'Mwaka wa fedha hadi leo'),
    // Worked out when called, so the end moves on with the calendar.
    days: () => ({ start: currentFiscalYear().start, end: today() }),
  }),
  PERIODS.anyDay(),
  PERIODS.anyWeek(),
  PERIODS.anyMonth(),
  PERIODS.anyYear(),
  PERIODS.custom(),
  PERIODS.all(),
];

/** Kept from one report to the next. */
export const periodChoice = signal(initialPeriod('fy'));
