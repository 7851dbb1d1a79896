import { lang } from '#core/language.ts';
import { WORDS } from '../common-words.ts';
import { FilterSelect } from '../filter-select.tsx';
import { DateField } from '../form/date-field.tsx';
import { chosenOption, type PeriodChoice, type PeriodOption } from './period-options.ts';
import './period-picker.css';

interface PeriodPickerProps {
  options: readonly PeriodOption[];
  value: PeriodChoice;
  onChange: (choice: PeriodChoice) => void;
  /** Spoken, not shown. */
  label?: string;
  ids?: Partial<Record<'type' | 'start' | 'end', string>>;
}

/** A choice of period for a toolbar, with the days that the choice asks for. `chosenPeriod` gives its days. */
export function PeriodPicker({ options, value, onChange, label = WORDS.period(), ids }: PeriodPickerProps) {
  const option = chosenOption(options, value);
  const bind = (part: keyof PeriodChoice) => ({
    value: value[part],
    onChange: (next: string) => onChange({ ...value, [part]: next }),
  });

  return (
    <>
      <FilterSelect id={ids?.type} label={label} options={options} {...bind('type')} />
      {option?.asks === 'range' && (
        <div class="period-days">
          <DateField id={ids?.start} aria-label={lang('From', 'Kuanzia')} {...bind('start')} />
          <DateField id={ids?.end} aria-label={lang('To', 'Hadi')} {...bind('end')} />
        </div>
      )}
      {option?.asks === 'day' && (
        <div class="period-days">
          <DateField aria-label={lang('A day in the period', 'Siku ndani ya kipindi')} {...bind('anchor')} />
        </div>
      )}
    </>
  );
}
