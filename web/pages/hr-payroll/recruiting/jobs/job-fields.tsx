/*
 * Supplies the fields and starting values common to the ways of entering a job. basicValues gives
 * the form its shape, and the type of BasicJobFields follows from it, so a value added there is
 * available to the inputs. The title has its own component, which lets a dialog put other fields
 * between it and the rest.
 */
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { lang } from '#core/language.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { EMPLOYMENT_TYPES } from '#features/job-posting/job-terms.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';

/** What the quick dialogs and the wizard all ask of a job. */
export function basicValues(job?: ServedJob) {
  return {
    title: job?.title ?? '',
    location: job?.location ?? '',
    employmentType: job?.employmentType ?? 'full-time',
    openings: job?.openings ?? 1,
    hiringManagerUserId: job?.hiringManagerUserId ?? '',
  };
}

/**
 * Drops any fraction and replaces zero or NaN with one: 2.9 becomes 2, while 0.5 and 0 become 1.
 * The field below accepts 0, so bodies should take the number through here.
 */
export const wholeOpenings = (openings: number) => Math.trunc(openings) || 1;

/**
 * The required text doubles as the message for an empty title.
 */
export function JobTitleInput({ field }: { field: Field<string> }) {
  return (
    <TextField
      wide
      label={lang('Title', 'Cheo')}
      placeholder={lang('e.g. Accountant', 'mf. Mhasibu')}
      required={lang('A job title is required', 'Cheo cha kazi kinahitajika')}
      field={field}
    />
  );
}

export function BasicJobFields({ fields }: { fields: Fields<ReturnType<typeof basicValues>> }) {
  return (
    <>
      <TextField
        label={lang('Location', 'Mahali')}
        placeholder={lang('e.g. Dar es Salaam', 'mf. Dar es Salaam')}
        field={fields.location}
      />
      <SelectField
        label={lang('Employment Type', 'Aina ya Ajira')}
        options={EMPLOYMENT_TYPES.options()}
        field={fields.employmentType}
      />
      <NumberField label={lang('Openings', 'Nafasi')} min={0} placeholder="1" field={fields.openings} />
      <EmployeeField id="wz-mgr" label={lang('Hiring Manager', 'Meneja Mwajiri')} field={fields.hiringManagerUserId} />
    </>
  );
}
