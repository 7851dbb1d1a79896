/*
 * Turns the choice held by a period picker into a start and an end day, and into words. Each
 * option carries a rule, `days`, that works out its period from the choice when it is called, so
 * "today" is read at that moment and not when the module loads. `chosenOption` finds the option by
 * the choice's `type`, `chosenPeriod` runs its rule, and `periodLabel` words the result. Null
 * stands for all time throughout.
 */
import { addDays, addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { ALL_TIME, type Period, periodAround, periodBetween, type PeriodUnit } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { currentFiscalYear } from '#core/time/fiscal-year.ts';

/** What a period picker holds. */
export interface PeriodChoice extends Period {
  /** The `value` of the chosen option. */
  type: string;
  /** A day inside the period, for an option that asks for one. `start` and `end` serve one that asks for a range. */
  anchor: string;
}

export interface PeriodOption {
  value: string;
  label: string;
  group?: string;
  asks?: 'day' | 'range';
  /** Null for all time. */
  days: (choice: PeriodChoice) => Period | null;
}

const running = (unit: PeriodUnit) => ({ days: () => periodAround(unit, today()) });
/**
 * Same start as `running`, but the end is today instead of the last day of the unit.
 */
const soFar = (unit: PeriodUnit) => ({ days: () => ({ start: periodAround(unit, today()).start, end: today() }) });
const around = (unit: PeriodUnit): Pick<PeriodOption, 'asks' | 'days'> => ({
  asks: 'day',
  // An empty anchor counts as today.
  days: ({ anchor }) => periodAround(unit, anchor || today()),
});

/**
 * Returns a factory, so `lang` runs when a screen asks for the option. `own` is spread last and
 * can replace any field, the rule included. Several entries share a `value`, such as the three
 * with `week`: in one list, the first of them would answer for all.
 */
function usual(value: string, [english, swahili]: [string, string], rule: Pick<PeriodOption, 'asks' | 'days'>) {
  return (own?: Partial<PeriodOption>): PeriodOption => ({ value, label: lang(english, swahili), ...rule, ...own });
}

/** The usual choices. A screen lists those that it offers, with its own words where they differ: `PERIODS.all({ label })`. */
export const PERIODS = {
  today: usual('today', ['Today', 'Leo'], running('day')),
  yesterday: usual('yesterday', ['Yesterday', 'Jana'], { days: () => periodAround('day', addDays(today(), -1)) }),
  thisWeek: usual('week', ['This Week', 'Wiki Hii'], running('week')),
  thisMonth: usual('month', ['This Month', 'Mwezi Huu'], running('month')),
  thisQuarter: usual('quarter', ['This Quarter', 'Robo Hii'], running('quarter')),
  thisYear: usual('year', ['This Year', 'Mwaka Huu'], running('year')),
  weekToDate: usual('week', ['This week', 'Wiki hii'], soFar('week')),
  monthToDate: usual('month', ['This month', 'Mwezi huu'], soFar('month')),
  lastMonth: usual('last-month', ['Last month', 'Mwezi uliopita'], {
    // Goes to the first of the month before stepping back: from 31 March to 1 March, then 1
    // February, so the step never starts from a day that the shorter month lacks.
    days: () => periodAround('month', addMonths(startOfMonth(today()), -1)),
  }),
  fiscalYear: usual('fy', ['Fiscal year', 'Mwaka wa fedha'], { days: () => currentFiscalYear() }),
  anyDay: usual('day', ['Day', 'Siku'], around('day')),
  anyWeek: usual('week', ['Week', 'Wiki'], around('week')),
  anyMonth: usual('month', ['Month', 'Mwezi'], around('month')),
  anyYear: usual('year', ['Year', 'Mwaka'], around('year')),
  custom: usual('custom', ['Custom range', 'Kipindi maalum'], {
    asks: 'range',
    days: ({ start, end }) => periodBetween(start, end),
  }),
  all: usual('all', ['All time', 'Muda wote'], { days: () => null }),
};

/** Ends today: the last 7 days are today and the six before. */
export function lastDays(count: number, own?: Partial<PeriodOption>): PeriodOption {
  // Both ends count, hence `1 - count`: 7 gives today minus 6.
  const days = () => ({ start: addDays(today(), 1 - count), end: today() });
  return usual(`last-${count}`, [`Last ${count} days`, `Siku ${count} zilizopita`], { days })(own);
}

export function initialPeriod(type: string): PeriodChoice {
  return { type, anchor: today(), start: startOfMonth(today()), end: today() };
}

export function chosenOption(options: readonly PeriodOption[], { type }: PeriodChoice): PeriodOption | undefined {
  // An unknown type falls back to the first option; only an empty list gives undefined.
  return options.find(({ value }) => value === type) ?? options[0];
}

/** Null for all time. */
export function chosenPeriod(options: readonly PeriodOption[], choice: PeriodChoice): Period | null {
  const days = chosenOption(options, choice)?.days(choice);
  // Copies the two days alone, leaving out anything else that the rule's result carries. Without
  // any option the answer is null, the same as for all time.
  return days ? { start: days.start, end: days.end } : null;
}

export function periodLabel(period: Period | null): string {
  if (!period) return lang('All time', 'Muda wote');
  const [start, end] = [formatCalendarDate(period.start), formatCalendarDate(period.end)];
  if (period.start === ALL_TIME.start) return lang(`Up to ${end}`, `Hadi ${end}`);
  if (period.end === ALL_TIME.end) return lang(`From ${start}`, `Kuanzia ${start}`);
  // A period of one day shows its date once.
  return start === end ? start : `${start} – ${end}`;
}
