/*
 * Supplies the inputs for logging an activity on a lead, along with the blank values that such a
 * form starts from. The blank object also gives the fields their type, so an input added here
 * needs its key there.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { activityTypes } from '../crm-data.ts';

/**
 * An empty nextFollowUpAt stands for no follow-up date.
 */
export const BLANK_ACTIVITY = { leadId: '', activityType: 'call', summary: '', note: '', nextFollowUpAt: '' };

/** All of an activity but its lead. */
export function ActivityInputs({ fields }: { fields: Fields<typeof BLANK_ACTIVITY> }) {
  const type = fields.activityType.value;
  const known: { value: string; label: string }[] = activityTypes.options();
  // An activity type missing from the known options is appended with its raw value as label, so
  // the select can still show it instead of losing the current choice.
  const types = known.some(({ value }) => value === type) ? known : [...known, { value: type, label: type }];
  return (
    <>
      <SelectField field={fields.activityType} label={WORDS.type()} options={types} />
      <DateField field={fields.nextFollowUpAt} label={lang('Next follow-up', 'Ufuatiliaji ujao')} />
      <TextField wide required field={fields.summary} label={lang('Summary', 'Muhtasari')} />
      <TextAreaField wide field={fields.note} label={WORDS.notes()} />
    </>
  );
}
