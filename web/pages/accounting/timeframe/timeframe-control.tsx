/*
 * Shows and changes the page's timeframe. TimeframeControl writes the picker's choice to the
 * timeframe signal, activeRange follows from it, and FiscalEyebrow reads that range, so its text
 * changes with the picker.
 */
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { currentFiscalYear } from '#core/time/fiscal-year.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { activeRange, timeframe, timeframeName, timeframeOptions } from './timeframe.ts';

/** Names the days that the figures below it cover: "This Year" is the calendar's, whenever the books begin theirs. */
export function FiscalEyebrow() {
  // Drops the prefix, so FY 2026 gives 2026, because each language puts its own words before the
  // year.
  const year = currentFiscalYear().label.replace('FY ', '');
  const range = activeRange.value;
  // All time has no range, so no days are named then.
  const days = range ? `: ${formatCalendarDate(range.start)} – ${formatCalendarDate(range.end)}` : '';
  return (
    <p id="accHeroEyebrow">
      {lang(
        `Financial year ${year} · Figures of ${timeframeName()}${days}`,
        `Mwaka wa fedha ${year} · Takwimu za ${timeframeName()}${days}`,
      )}
    </p>
  );
}

export function TimeframeControl() {
  return (
    <PeriodPicker
      ids={{ type: 'accountingFySelect', start: 'accCustomStart', end: 'accCustomEnd' }}
      label={lang('Filter all accounting data by timeframe', 'Chuja data zote za uhasibu kwa kipindi')}
      options={timeframeOptions()}
      value={timeframe.value}
      onChange={(choice) => (timeframe.value = choice)}
    />
  );
}
