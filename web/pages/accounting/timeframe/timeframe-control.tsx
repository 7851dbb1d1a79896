import { today } from '#contract/calendar-day.ts';
import { formatMonth } from '#core/dates.ts';
import { currentFiscalYear } from '#core/fiscal-year.ts';
import { lang } from '#core/language.ts';
import { FilterSelect } from '#ui/filter-select.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf } from '#ui/form/field.ts';
import { customDays, timeframe, timeframeOptions } from './timeframe.ts';
import './timeframe-control.css';

const custom = fieldsOf(customDays);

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
    <>
      {timeframe.value === 'custom' && (
        <div id="accCustomRange" class="timeframe-days">
          <DateField id="accCustomStart" aria-label={lang('From', 'Kuanzia')} field={custom.start} />
          <DateField id="accCustomEnd" aria-label={lang('To', 'Hadi')} field={custom.end} />
        </div>
      )}
      <FilterSelect
        id="accountingFySelect"
        label={lang('Filter all accounting data by timeframe', 'Chuja data zote za uhasibu kwa kipindi')}
        options={timeframeOptions()}
        value={timeframe.value}
        onChange={(choice) => (timeframe.value = choice)}
      />
    </>
  );
}
