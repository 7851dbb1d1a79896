import { useContext } from 'preact/hooks';
import { isTanzanianPhone, tanzanianPhone } from '#contract/microfinance/clients/identity.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { FormContext } from '#ui/form/form-context.ts';
import { TextField } from '#ui/form/text-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';

function phoneProblem(text: string): string | undefined {
  if (!text.trim() || isTanzanianPhone(text)) return undefined;
  return lang('Phone number must be 255 followed by 9 digits.', 'Namba ya simu iwe 255 ikifuatiwa na tarakimu 9.');
}

/**
 * Shows the stored form once it is left, but not during a save, which would take that for a correction. Enter saves without
 * leaving it, so send `tanzanianPhone(value)`.
 */
export function TanzanianPhoneField({ field, required, ...props }: FieldProps & { field: Field<string> }) {
  const form = useContext(FormContext);
  return (
    <TextField
      {...props}
      type="tel"
      placeholder="0712 345 678"
      field={field}
      required={required === true ? lang('Phone number is required.', 'Namba ya simu inahitajika.') : required}
      problem={phoneProblem}
      onBlur={() => form?.busy.value || (field.value = tanzanianPhone(field.value) || field.value)}
    />
  );
}
