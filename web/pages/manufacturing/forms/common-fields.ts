/*
 * Provides the fields and option lists that several forms share.
 */
import { today } from '#contract/calendar-day.ts';
import type { Option } from '#ui/form/options/options.ts';
import { paymentMethods } from './payment-methods.ts';
import type { FormField } from './plain-form.ts';

/** Each text once, as its own label. */
export function textOptions(texts: readonly (string | undefined)[]): Option[] {
  // The set removes repeats and keeps the first occurrence's place; the flatMap drops undefined
  // and empty texts.
  return [...new Set(texts)].flatMap((value) => (value ? { value, label: value } : []));
}

export const NOTES: FormField = { key: 'Notes', sw: 'Maelezo', kind: 'long' };

/**
 * A function and not a constant like `NOTES`, because the initial date must be taken when the
 * fields are built.
 */
export const dateField = (): FormField => ({
  key: 'Date',
  sw: 'Tarehe',
  kind: 'date',
  initial: today(),
  required: true,
});

export const paymentField = (): FormField => ({
  key: 'Payment method',
  sw: 'Njia ya kulipa',
  kind: 'select',
  options: paymentMethods.options(),
  initial: 'Cash',
});
