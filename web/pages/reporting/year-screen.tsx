/*
 * Frames a reporting page with its title, the label of the year on show and the picker for that
 * year. The picker writes straight to the shared chosenYear, so the choice belongs to the
 * reporting pages together and is not lost on moving from one to another.
 */
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { currentFiscalYear, previousFiscalYear } from '#core/time/fiscal-year.ts';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { chosenYear, fiscalYear } from './chosen-year.ts';

/** A screen about the chosen fiscal year, with the picker that changes it. */
export function YearScreen({ title, children }: { title: string; children: ComponentChildren }) {
  // The values are relative, "current" or "previous", and only the labels name actual years.
  const picker = (
    <FilterSelect
      id="reportingFySelect"
      label={lang('Fiscal year', 'Mwaka wa fedha')}
      options={[
        { value: 'current', label: currentFiscalYear().label },
        { value: 'previous', label: previousFiscalYear().label },
      ]}
      value={chosenYear.value}
      onChange={(year) => (chosenYear.value = year)}
    />
  );
  const description = lang('Executive overview and drill-down reports', 'Muhtasari wa uongozi na ripoti za kina');
  return (
    <Screen title={title} description={`${description} · ${fiscalYear().label}`} controls={picker}>
      {children}
    </Screen>
  );
}
