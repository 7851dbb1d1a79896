import { today } from '#contract/calendar-day.ts';
import { type Period, periodAround, periodBetween } from '#contract/ledger/report-period.ts';
import {
  chosenPeriod,
  initialPeriod,
  type PeriodChoice,
  type PeriodOption,
  PERIODS,
} from '#ui/period/period-options.ts';

function rangeOrMonth({ start, end, anchor }: PeriodChoice): Period | null {
  return start && end ? periodBetween(start, end) : periodAround('month', anchor || today());
}

/** What a report center offers unless its module says otherwise. */
export function usualPeriods(): PeriodOption[] {
  const { anyMonth, anyDay, anyWeek, anyYear, custom, all } = PERIODS;
  return [anyMonth(), anyDay(), anyWeek(), anyYear(), custom({ days: rangeOrMonth }), all()];
}

/** Null for all time. An unknown type is the anchor's month. */
export function periodRange(type: string, anchor = ''): Period | null {
  return chosenPeriod([...usualPeriods(), PERIODS.fiscalYear()], { ...initialPeriod(type), anchor, start: '' });
}
