/*
 * Draws the first wizard step, with the basic facts of the job, its deadline, workplace and
 * salary. DetailsStep splits the details draft into fields and binds each control to one of them,
 * so it keeps no state of its own. Trimming and defaults are left to detailsBody, which runs when
 * the details are saved or previewed.
 */
import { lang } from '#core/language.ts';
import { DepartmentField } from '#features/hr/people-fields.tsx';
import { WORKPLACE_TYPES } from '#features/job-posting/job-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { fieldsOf, type Field } from '#ui/form/field.ts';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { BasicJobFields, JobTitleInput } from '../jobs/job-fields.tsx';
import type { JobDraft } from './job-draft.ts';

/**
 * The labels are in lower case because the preview also sets them after a slash, as in "/ month".
 * The key month must stay, since a new job's draft starts with it.
 */
export const PAY_PERIODS = vocabulary<string>({
  month: ['month', 'mwezi'],
  year: ['year', 'mwaka'],
  week: ['week', 'wiki'],
  day: ['day', 'siku'],
  hour: ['hour', 'saa'],
});

/**
 * Both salary bounds may be null, which means not given. The maximum takes the present minimum as
 * its lower limit: with a minimum of 500 it starts at 500, and with none at 0. A currency that is
 * left blank is accepted here and becomes TZS in detailsBody.
 */
export function DetailsStep({ draft }: { draft: Field<JobDraft['details']> }) {
  const fields = fieldsOf(draft);
  return (
    <FormGrid>
      <JobTitleInput field={fields.title} />
      <DepartmentField id="wz-dept" field={fields.department} />
      <BasicJobFields fields={fields} />
      <DateField label={lang('Application deadline', 'Mwisho wa maombi')} field={fields.applicationDeadline} />
      <RadioField
        wide
        label={lang('Workplace', 'Mfumo wa kazi')}
        options={WORKPLACE_TYPES.options()}
        field={fields.workplaceType}
      />
      <FieldSet legend={lang('Salary', 'Mshahara')} columns={4}>
        <NumberField label={lang('Minimum', 'Kima cha chini')} nullable min={0} field={fields.salaryMin} />
        <NumberField
          label={lang('Maximum', 'Kima cha juu')}
          nullable
          min={fields.salaryMin.value ?? 0}
          field={fields.salaryMax}
        />
        <TextField label={WORDS.currency()} maxLength={3} field={fields.salaryCurrency} />
        <SelectField
          label={lang('Paid per', 'Hulipwa kwa')}
          options={PAY_PERIODS.options()}
          field={fields.salaryInterval}
        />
        <SwitchField
          wide
          label={lang('Show the salary on the careers board', 'Onyesha mshahara kwenye ubao wa matangazo ya kazi')}
          field={fields.showSalaryOnBoard}
        />
      </FieldSet>
    </FormGrid>
  );
}
