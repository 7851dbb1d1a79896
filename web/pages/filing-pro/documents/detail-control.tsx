/*
 * Maps the declared type of a document detail to a matching form field. Callers only ever see
 * strings, so the number field is the one case that converts on the way in and out.
 */
import type { DetailField } from '#contract/filing-pro/detail-fields.ts';
import { lang } from '#core/language.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';

interface DetailControlProps extends Omit<DetailField, 'key' | 'labelSw' | 'required'> {
  required?: boolean | string;
  value: string;
  onChange: (value: string) => void;
}

/**
 * Options may carry a separate label after an equals sign: "ltd=Limited company" stores "ltd" and
 * shows the rest. Without the sign the text serves as both.
 */
function optionOf(text: string) {
  const [value = '', label = value] = text.split('=');
  return { value, label };
}

/** One detail of a document, asked by the wizard or by the AI. Every kind keeps its value as text. */
export function DetailControl({
  type,
  options = [],
  label,
  required,
  placeholder,
  value,
  onChange,
}: DetailControlProps) {
  const frame = { label, required, placeholder };
  const control = { ...frame, value, onChange };
  switch (type) {
    case 'textarea':
      return <TextAreaField wide rows={4} {...control} />;
    case 'date':
      return <DateField {...control} />;
    case 'number':
      // Separators are stripped first, so "1,500" becomes 1500. Empty or unreadable text becomes
      // null, and clearing the field reports an empty string.
      return (
        <NumberField
          nullable
          min={0}
          {...frame}
          value={Number(value.replaceAll(',', '')) || null}
          onChange={(number) => onChange(String(number ?? ''))}
        />
      );
    case 'select':
      return (
        <SelectField<string>
          {...control}
          options={[{ value: '', label: placeholder ?? lang('Select...', 'Chagua...') }, ...options.map(optionOf)]}
        />
      );
    default:
      // Here options are only suggestions beside free text, unlike the closed choice of a select.
      return options.length > 0 ? (
        <SuggestField {...control} options={toOptions(options)} />
      ) : (
        <TextField {...control} type={type === 'email' ? 'email' : 'text'} />
      );
  }
}
