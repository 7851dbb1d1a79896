/*
 * Draws the input fields for a template's interview and keeps the replies in a single Field, as a
 * map from question key to text. The caller owns that field; each control reads its own key and
 * writes back a whole new map.
 */
import type { Answers, DocTemplate } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { questionLabel } from './template-words.ts';

/** A template's questions, for the firm and for the public shop. */
export function Interview({ template, answers }: { template: DocTemplate; answers: Field<Answers> }) {
  const questions = template.interviewSchema?.fields ?? [];
  if (questions.length === 0)
    return (
      <p class="muted">{lang('This template has no interview questions yet.', 'Kiolezo hiki bado hakina maswali.')}</p>
    );
  return (
    <>
      {questions.map((question) => {
        const { key, type, required, placeholder } = question;
        // The props that all the control kinds share. An unanswered question shows as empty text,
        // so the inputs stay controlled.
        const control = {
          required,
          label: questionLabel(question),
          value: answers.value[key] ?? '',
          // Reads answers.value at the moment of the change, so replies given since this render
          // are kept when one key is replaced.
          onChange: (answer: string) => (answers.value = { ...answers.value, [key]: answer }),
        };
        if (type === 'date') return <DateField key={key} {...control} />;
        if (type === 'textarea')
          return <TextAreaField key={key} wide rows={3} placeholder={placeholder} {...control} />;
        // Numbers stay in a plain text field with a decimal keypad, and other unknown types fall
        // back to plain text too.
        const inputType = type === 'email' || type === 'tel' ? type : undefined;
        return (
          <TextField
            key={key}
            type={inputType}
            inputMode={type === 'number' ? 'decimal' : undefined}
            placeholder={placeholder}
            {...control}
          />
        );
      })}
    </>
  );
}
