import { signal } from '@preact/signals';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { currentFiscalYear } from '#core/fiscal-year.ts';
import { lang } from '#core/language.ts';
import { chosenRange, initialPeriod } from '#documents/reports/period-controls.tsx';
import type { ReportRange } from '#documents/reports/periods.ts';
import { ALL_TIME } from '../timeframe/timeframe-range.ts';

export const reportPeriods = (): [type: string, label: string][] => [
  ['fy', lang('Fiscal year to date', 'Mwaka wa fedha hadi leo')],
  ['day', lang('Day', 'Siku')],
  ['week', lang('Week', 'Wiki')],
  ['month', lang('Month', 'Mwezi')],
  ['year', lang('Year', 'Mwaka')],
  ['custom', lang('Custom range', 'Kipindi maalum')],
  ['all', lang('All time', 'Muda wote')],
];

/** Kept from one report to the next. */
export const periodChoice = signal(initialPeriod(reportPeriods()));

/** Null for all time. */
export function reportRange(): ReportRange | null {
  const { type, first, last } = periodChoice.value;
  if (type === 'fy') return { from: currentFiscalYear().start, to: addDays(today(), 1) };
  return chosenRange({ ...periodChoice.value, first: first || ALL_TIME.start, last: last || ALL_TIME.end });
}

export function daysOf(range: ReportRange | null): Period {
  return range ? { start: range.from, end: addDays(range.to, -1) } : ALL_TIME;
}
