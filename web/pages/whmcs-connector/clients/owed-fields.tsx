import type { Signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { DueRange } from '../frame/due-range.tsx';

interface OwedFieldsProps {
  dueFrom: Signal<string>;
  dueTo: Signal<string>;
  minOwed: Signal<number | null>;
}

export function OwedFields({ dueFrom, dueTo, minOwed }: OwedFieldsProps) {
  const minimum = lang('Minimum owed', 'Deni la chini');
  return (
    <>
      <DueRange from={dueFrom} to={dueTo} />
      <NumberField field={minOwed} nullable min={0} aria-label={minimum} placeholder={minimum} />
    </>
  );
}
