/*
 * Creates and edits jobs through two short dialogs that share their fields, starting values and
 * request body. quickValues fills the form from a job or from nothing, QuickFields edits it, and
 * quickBody trims it for sending. Creating adds a department and the acting user in one request;
 * editing adds the status, which travels in a second request after the details.
 */
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { DepartmentField } from '#features/hr/people-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { jobNumber, requisitions } from '../recruiting-records.ts';
import { editWording, JOB_STATUSES } from '../recruiting-terms.ts';
import { BasicJobFields, basicValues, JobTitleInput, wholeOpenings } from './job-fields.tsx';

/**
 * Extends the basic values with the two texts that only the quick dialogs use here. Missing texts
 * become empty ones, so each field starts with a defined value.
 */
const quickValues = (job?: ServedJob) => ({
  ...basicValues(job),
  salaryRange: job?.salaryRange ?? '',
  description: job?.description ?? '',
});

type QuickValues = ReturnType<typeof quickValues>;

/** An emptied text is sent empty, which clears it. */
const quickBody = ({ title, location, employmentType, openings, salaryRange, description }: QuickValues) => ({
  title: title.trim(),
  location: location.trim(),
  employmentType,
  openings: wholeOpenings(openings),
  salaryRange: salaryRange.trim(),
  description: description.trim(),
});

/**
 * With a job whose posting has HTML of its own, the description gets a hint that the public text
 * is edited elsewhere. A new requisition passes no job and so gets no hint.
 */
function QuickFields({ fields, job }: { fields: Fields<QuickValues>; job?: ServedJob }) {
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
        hint={
          job?.descriptionHtml &&
          lang(
            'The public page has a text of its own: change that one with “Edit posting”.',
            'Ukurasa wa umma una maelezo yake: yabadilishe kwa “Hariri tangazo”.',
          )
        }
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
    // The manager is taken out to go through filledIn with the department, then put back for
    // quickBody only because its parameter type asks for it; quickBody doesn't copy it into its
    // result.
    submit({ department, hiringManagerUserId, ...values }) {
      const body = {
        ...quickBody({ ...values, hiringManagerUserId }),
        ...filledIn({ department, hiringManagerUserId }),
        createdByUserId: actingUserId(),
      };
      return hrData.call('POST /hr-payroll/requisitions', { body });
    },
    failure: lang('Could not create.', 'Imeshindwa kuunda.'),
    success: lang('Job created', 'Kazi imeundwa'),
    body: ({ fields }) => (
      <>
        <JobTitleInput field={fields.title} />
        <DepartmentField field={fields.department} />
        <QuickFields fields={fields} />
      </>
    ),
  });
}

/**
 * Used both for the starting values and by editedRecord, so the form and the record it is compared
 * with are derived in the same way, including "open" for a job without a status.
 */
const jobValues = (job: ServedJob) => ({ ...quickValues(job), status: job.status ?? 'open' });

export function editRequisition(job: ServedJob): void {
  void openFormDialog({
    ...editWording(),
    title: lang('Edit Job', 'Hariri Kazi'),
    description: jobNumber(job),
    initial: jobValues(job),
    record: editedRecord(requisitions, 'requisitionId', job, jobValues),
    // Saves in two steps, as the status has its own request. The order matters: a failed save of
    // the details returns at once and leaves the status alone, so the message about a partial save
    // below is true whenever it is shown.
    async submit({ status, ...values }, stored) {
      const saved = await hrData.call('PATCH /hr-payroll/requisitions/:requisitionId', {
        params: job,
        body: { ...quickBody(values), hiringManagerUserId: values.hiringManagerUserId },
      });
      // Compares with the stored status, so an edit that doesn't touch it sends one request
      // instead of two.
      if (!saved.ok || status === stored.status) return saved;
      const moved = await hrData.call('POST /hr-payroll/requisitions/:requisitionId/status', {
        params: job,
        body: { status },
      });
      if (moved.ok) return moved;
      const outcome = lang('The details were saved, but not the status.', 'Maelezo yamehifadhiwa, lakini si hali.');
      // Returns a text rather than the failed reply, because the reply alone wouldn't say that the
      // first half went through.
      return `${outcome} ${failureText(moved)}`;
    },
    success: lang('Job updated', 'Kazi imesasishwa'),
    body: ({ fields }) => (
      <>
        <JobTitleInput field={fields.title} />
        <SelectField label={WORDS.status()} options={JOB_STATUSES.options()} field={fields.status} />
        <QuickFields fields={fields} job={job} />
      </>
    ),
  });
}
