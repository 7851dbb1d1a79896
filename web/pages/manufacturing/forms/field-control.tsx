/*
 * Draws one field of a form from its description and turns what is entered into changes of the
 * form's texts. The field's kind picks the control, while the label, hint and text handling are
 * put together once and shared. The form holds text alone, so numbers are parsed on the way in and
 * turned back on the way out. Changes leave through `set`, and one choice may call it several
 * times, where the later call wins for a shared key.
 */
import { plainNumber } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { FormField, Typed } from './plain-form.ts';

interface Props {
  field: FormField;
  typed: Typed;
  set: (changes: Typed) => void;
}

export function FieldControl({ field, typed, set }: Props) {
  const { key, required, hint, placeholder, wide } = field;
  const value = typed[key] ?? '';
  const look = { label: lang(field.en ?? key, field.sw), required, hint, placeholder, ...(wide && { wide }) };
  // `fills` is asked with the new text already in place, and its answer is spread last, so it can
  // even replace the text of this field.
  const put = (next: string) => set({ [key]: next, ...field.fills?.({ ...typed, [key]: next }) });
  const text = { ...look, value, onChange: put };
  const number = {
    ...look,
    nullable: true as const,
    value: plainNumber(value) ?? null,
    // Clearing the box stores an empty text, which `plainNumber(value) ?? null` has to read as no
    // number on the next drawing.
    onChange: (next: number | null) => put(next === null ? '' : String(next)),
  };
  // `onPick` is written after `put`, so its text stays where `fills` names the same key.
  function pick(next: string) {
    put(next);
    if ('onPick' in field && field.onPick) set(field.onPick(next));
  }
  async function create(name: string) {
    const changes = await field.create?.(name);
    if (changes) set(changes);
    // Without a text under this field's own key there is no option to answer, though the other
    // changes are already written.
    const created = changes?.[key];
    return created ? { value: created, label: created } : undefined;
  }

  switch (field.kind) {
    case 'long':
      return <TextAreaField {...text} rows={2} />;
    case 'date':
      return <DateField {...text} />;
    case 'number':
      return <NumberField {...number} min={field.min ?? 0} max={field.max} whole={field.whole} suffix={field.suffix} />;
    case 'money':
      return <MoneyField {...number} currency={typed.Currency} />;
    case 'select':
      return <SelectField {...text} options={field.options} onChange={pick} />;
    case 'cards':
      return <RadioField {...text} options={field.options} layout="cards" wide onChange={pick} />;
    case 'suggest':
      return (
        <SuggestField
          {...text}
          placeholder={placeholder ?? lang('Type or choose', 'Andika au chagua')}
          options={field.options}
          ofPeople={field.ofPeople}
          create={field.create && create}
          onSelect={(option) => {
            // The option's own details come last, so they win over what `fills` and `onPick`
            // wrote.
            pick(option.value);
            if (option.details) set(option.details);
          }}
        />
      );
    case 'custom':
      // A custom control gets the plain `set`, so its changes do not pass through `put` and
      // `fills` is not run for them here.
      return <field.Control label={look.label} required={required} value={value} typed={typed} set={set} />;
    default:
      return <TextField {...text} type={field.kind === 'phone' ? 'tel' : 'text'} readOnly={field.kind === 'fixed'} />;
  }
}
