import type { Signal } from '@preact/signals';
import { NumberField } from '#ui/form/number-field.tsx';
import { minimumLabel } from '../frame/ageing.ts';
import { DueRange } from '../frame/due-range.tsx';

interface OwedFieldsProps {
  dueFrom: Signal<string>;
  dueTo: Signal<string>;
  minOwed: Signal<number | null>;
}

export function OwedFields({ dueFrom, dueTo, minOwed }: OwedFieldsProps) {
  const minimum = minimumLabel();
  return (
    <>
      <DueRange from={dueFrom} to={dueTo} />
      <NumberField field={minOwed} nullable min={0} aria-label={minimum} placeholder={minimum} />
    </>
  );
}
