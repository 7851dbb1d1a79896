import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { paymentMethods } from '../scheme/scheme-terms.ts';
import { UNITS } from './suggestions.ts';
import { FARM_WORDS } from './terms.ts';

export function UnitField({ field, hint }: { field: Field<string>; hint?: string | undefined }) {
  const placeholder = lang('Search or create unit…', 'Tafuta au unda kipimo…');
  return <SuggestField label={FARM_WORDS.unit()} placeholder={placeholder} options={UNITS} hint={hint} field={field} />;
}

export function PaymentMethodField({ field }: { field: Field<string> }) {
  return (
    <SuggestField
      label={FARM_WORDS.paymentMethod()}
      placeholder={lang('Mobile money, Cash...', 'Pesa kwa simu, Taslimu...')}
      options={paymentMethods.options()}
      field={field}
    />
  );
}
