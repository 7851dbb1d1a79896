import type { Requisition } from '#contract/recruiting/requisition.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { filledIn, hrApi } from '#features/hr/hr-api.ts';
import { DepartmentField } from '#features/hr/people-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { recordPath, recruitingRecords } from '../recruiting-records.ts';
import { editWording, JOB_STATUSES } from '../recruiting-terms.ts';
import { BasicJobFields, basicValues, JobTitleInput, wholeOpenings } from './job-fields.tsx';

const quickValues = (job?: Requisition) => ({
  ...basicValues(job),
  salaryRange: job?.salaryRange ?? '',
  description: job?.description ?? '',
});

function QuickFields({ fields }: { fields: Fields<ReturnType<typeof quickValues>> }) {
  return (
    <>
      <BasicJobFields fields={fields} />
      <TextField
        label={lang('Salary Range', 'Kiwango cha Mshahara')}
        placeholder={lang('e.g. 800k – 1.2M', 'mf. 800k – 1.2M')}
        field={fields.salaryRange}
      />
      <TextAreaField
        label={WORDS.description()}
        placeholder={lang('Role summary, responsibilities…', 'Muhtasari wa kazi, majukumu…')}
        field={fields.description}
      />
    </>
  );
}

export function openNewRequisition(): void {
  void openFormDialog({
    title: lang('New Requisition', 'Ombi Jipya la Ajira'),
    submitLabel: lang('Create Requisition', 'Unda Ombi'),
    busyLabel: lang('Creating…', 'Inaunda…'),
    initial: { ...quickValues(), department: '' },
    submit: (values) =>
      hrApi.post(
        '/hr-payroll/requisitions',
        filledIn({ ...values, openings: wholeOpenings(values.openings), createdByUserId: actingUserId() }),
      ),
    failure: lang('Could not create.', 'Imeshindwa kuunda.'),
    success: lang('Job created', 'Kazi imeundwa'),
    onSaved: () => recruitingRecords.invalidate(),
    body: ({ fields }) => (
      <>
        <JobTitleInput field={fields.title} />
        <DepartmentField field={fields.department} />
        <QuickFields fields={fields} />
      </>
    ),
  });
}

export function editRequisition(job: Requisition): void {
  const path = recordPath('requisitions', job.requisitionId);
  void openFormDialog({
    ...editWording(),
    title: lang('Edit Job', 'Hariri Kazi'),
    description: `#${job.requisitionNumber}`,
    initial: { ...quickValues(job), status: job.status },
    async submit({ status, ...details }) {
      const saved = await hrApi.patch(path, { ...details, openings: wholeOpenings(details.openings) });
      if (!saved.ok || status === job.status) return saved;
      const moved = await hrApi.post(`${path}/status`, { status });
      if (moved.ok) return moved;
      recruitingRecords.invalidate();
      const outcome = lang('The details were saved, but not the status.', 'Maelezo yamehifadhiwa, lakini si hali.');
      return `${outcome} ${failureText(moved)}`;
    },
    success: lang('Job updated', 'Kazi imesasishwa'),
    onSaved: () => recruitingRecords.invalidate(),
    body: ({ fields }) => (
      <>
        <JobTitleInput field={fields.title} />
        <SelectField label={WORDS.status()} options={JOB_STATUSES.options()} field={fields.status} />
        <QuickFields fields={fields} />
      </>
    ),
  });
}
