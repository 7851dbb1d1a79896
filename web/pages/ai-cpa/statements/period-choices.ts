import type { Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { fiscalQuarters, type FiscalYear } from '#core/time/fiscal-year.ts';

export interface PeriodChoice extends Period {
  value: string;
  label: string;
}

/** The first choice is the default. */
export type PeriodChoices = [PeriodChoice, ...PeriodChoice[]];

const isCurrent = (year: FiscalYear, today: string) => today <= year.end;

/** For the income statement and the cash flow, which cover a stretch of time. */
export function rangeChoices(year: FiscalYear, today: string): PeriodChoices {
  const { start, end, detailedLabel } = year;
  const soFar = `${formatMonth(start, 'short')} – ${formatMonth(today, 'short')}`;
  const yearToDate = {
    value: 'ytd',
    label: lang(`Year to Date (${soFar})`, `Mwaka Hadi Leo (${soFar})`),
    start,
    end: today,
  };
  const whole = {
    value: 'full-year',
    label: lang(`Full Year (${detailedLabel})`, `Mwaka Mzima (${detailedLabel})`),
    start,
    end,
  };
  const quarters = fiscalQuarters(year).map((quarter) => ({ ...quarter, value: `${quarter.start}|${quarter.end}` }));
  // The statements of a position stop today, and so does what is shown beside them.
  return isCurrent(year, today) ? [yearToDate, whole, ...quarters] : [whole, ...quarters];
}

/** For the balance sheet and the trial balance, which stand at one day. */
export function asAtChoices(year: FiscalYear, today: string): PeriodChoices {
  const { start, end } = year;
  const month = formatMonth(today, 'short');
  return [
    isCurrent(year, today)
      ? { value: 'today', label: lang(`As at ${month}`, `Hadi ${month}`), start, end: today }
      : { value: 'year-end', label: lang(`As at End of FY (${end})`, `Hadi Mwisho wa Mwaka (${end})`), start, end },
    ...fiscalQuarters(year).map((quarter) => ({
      value: quarter.end,
      label: lang(`As at end of ${quarter.label}`, `Hadi mwisho wa ${quarter.label}`),
      start,
      end: quarter.end,
    })),
  ];
}
