/*
 * Form fields that suggest values but also take free text. WordField is the general one: it shows
 * labels in the reader's language while the form keeps the stored value, and PaymentMethodField is
 * that field with the payment methods filled in.
 */
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { type Option, toOptions } from '#ui/form/options/options.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { inReadersWords } from '../frame/readers-words.ts';
import { paymentMethods } from '../scheme/scheme-terms.ts';
import { UNITS } from './suggestions.ts';
import { FARM_WORDS } from './terms.ts';

export function UnitField({ field, hint }: { field: Field<string>; hint?: string | undefined }) {
  const placeholder = lang('Search or create unit…', 'Tafuta au unda kipimo…');
  return <SuggestField label={FARM_WORDS.unit()} placeholder={placeholder} options={UNITS} hint={hint} field={field} />;
}

interface WordFieldProps {
  label: string;
  placeholder?: string;
  hint?: string | undefined;
  options: Option[];
  field: Field<string>;
}

/** Listed words, which the box shows as the list does. Any other text stays as typed. */
export function WordField({ options, field, ...look }: WordFieldProps) {
  // Translates both ways. With an option of value "cash" and label "Taslimu", a stored "cash"
  // shows as "Taslimu", and typing "Taslimu" stores "cash". Text that matches no option passes
  // through unchanged in both directions.
  const words = {
    label: (stored = '') => options.find(({ value }) => value === stored)?.label ?? stored,
    stored: (typed = '') => options.find(({ label }) => isSameName(label, typed))?.value ?? typed,
  };
  // The suggestions are labels only, so the box never handles stored values; the wrapped field
  // turns them back.
  return (
    <SuggestField
      {...look}
      options={toOptions(options.map(({ label }) => label))}
      field={inReadersWords(field, words)}
    />
  );
}

export function PaymentMethodField({ field }: { field: Field<string> }) {
  return (
    <WordField
      label={FARM_WORDS.paymentMethod()}
      placeholder={lang('Mobile money, Cash...', 'Pesa kwa simu, Taslimu...')}
      options={paymentMethods.options()}
      field={field}
    />
  );
}
