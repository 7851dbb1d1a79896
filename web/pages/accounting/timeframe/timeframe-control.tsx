import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { currentFiscalYear } from '#core/time/fiscal-year.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { timeframe, timeframeOptions } from './timeframe.ts';

export function FiscalEyebrow() {
  const [year, month] = [currentFiscalYear().label.replace('FY ', ''), formatMonth(today())];
  return (
    <p id="accHeroEyebrow">
      {lang(`Financial year ${year} · Period: ${month}`, `Mwaka wa fedha ${year} · Kipindi: ${month}`)}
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
