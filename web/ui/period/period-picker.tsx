import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { WORDS } from '../common-words.ts';
import type { DateField as DateFieldComponent } from '../form/date-field.tsx';
import { FilterSelect } from '../screen/filter-select.tsx';
import { chosenOption, type PeriodChoice, type PeriodOption } from './period-options.ts';

interface PeriodPickerProps {
  options: readonly PeriodOption[];
  value: PeriodChoice;
  onChange: (choice: PeriodChoice) => void;
  /** Spoken, not shown. */
  label?: string;
  ids?: Partial<Record<'type' | 'start' | 'end', string>>;
}

const dateField = signal<typeof DateFieldComponent>();

async function loadDateField(): Promise<void> {
  dateField.value = (await import('../form/date-field.tsx')).DateField;
}

/** A choice of period for a toolbar, with the days that the choice asks for. `chosenPeriod` gives its days. */
export function PeriodPicker({ options, value, onChange, label = WORDS.period(), ids }: PeriodPickerProps) {
  const option = chosenOption(options, value);
  const DateField = dateField.value;
  // The form kit weighs more than most lists, so it waits for the page's data unless a day is asked for.
  useEffect(() => {
    Promise.resolve(option?.asks ?? afterFirstReads())
      .then(loadDateField)
      .catch((error: unknown) => console.warn('[period] the date fields did not load', error));
  }, [option?.asks]);
  const bind = (part: keyof PeriodChoice) => ({
    value: value[part],
    onChange: (next: string) => onChange({ ...value, [part]: next }),
  });

  return (
    <>
      <FilterSelect id={ids?.type} label={label} options={options} {...bind('type')} />
      {DateField && option?.asks === 'range' && (
        <div class="period-days">
          <DateField id={ids?.start} aria-label={lang('From', 'Kuanzia')} {...bind('start')} />
          <DateField id={ids?.end} aria-label={lang('To', 'Hadi')} {...bind('end')} />
        </div>
      )}
      {DateField && option?.asks === 'day' && (
        <div class="period-days">
          <DateField aria-label={lang('A day in the period', 'Siku ndani ya kipindi')} {...bind('anchor')} />
        </div>
      )}
    </>
  );
}
