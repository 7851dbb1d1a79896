/*
 * Helpers shared by the demo and the tests for publishing a job and applying to it through the
 * API. The job that publishJob returns carries the slug that applyTo needs, and sampleApplication
 * builds a body that passes every check unless it is overridden.
 */
import { defaultFormFields } from '#contract/recruiting/default-form.ts';
import { PUBLIC_JOBS_PATH } from '#contract/recruiting/public-job.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import type { ApiClient } from '#server/platform/api-client.ts';

/** Publishes a job with the default form, as the wizard does. For the demo company and for tests. */
export async function publishJob(api: ApiClient, details: Partial<Requisition> & { title: string }) {
  // The order is fixed: the form needs the job's id, the job then needs the form's, and publishing
  // is refused while no form is linked.
  const { requisitionId } = await api.post<Requisition>('/api/hr-payroll/requisitions', details);
  const path = `/api/hr-payroll/requisitions/${requisitionId}`;
  const { formId } = await api.post('/api/hr-payroll/application-forms', {
    title: `Apply — ${details.title}`,
    requisitionId,
    status: 'published',
    fields: defaultFormFields(),
  });
  await api.patch(path, { applyFormId: formId });
  return api.post<Required<Requisition>>(`${path}/publish`, { publicEnabled: true });
}

/**
 * The overrides come last, so a test can spoil one answer or one property of the CV and keep the
 * rest valid.
 */
export function sampleApplication(fullName: string, answers: object = {}, cv: object = {}) {
  const email = `${fullName.toLowerCase().replaceAll(' ', '.')}@example.test`;
  const dataBase64 = Buffer.from(`{\\rtf1 ${fullName}\\par Curriculum vitae}`).toString('base64');
  return {
    answers: { full_name: fullName, email, consent: true, ...answers },
    attachments: [{ fieldId: 'resume', filename: `${fullName} CV.doc`, dataBase64, ...cv }],
  };
}

export function applyTo(api: ApiClient, job: { publicSlug: string }, application: object) {
  return api.post(`/api${PUBLIC_JOBS_PATH}/${job.publicSlug}/apply`, application);
}
