/*
 * Serves HR's routes for jobs: creating and editing them, changing their status, publishing them
 * on the careers board, and attaching a pipeline, a scorecard and a cover picture. Status and
 * publication are separate: the status route leaves `publicEnabled` alone, and publishing leaves
 * the status alone. A job needs its application form before it can be published, and gets its
 * public slug the first time that happens. Creation, status changes and publication are noted in
 * the history that the activity route reads.
 */
import { posix } from 'node:path';
import * as v from 'valibot';
import { requiredLongText } from '#contract/field-shapes.ts';
import { requisitionInput, requisitionStatus, type Requisition } from '#contract/recruiting/requisition.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { removeFile, storePicture } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInEnglish } from '#server/platform/status-words.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { activityOf, noteActivity, stateInSwahili } from './activity.ts';
import { base64Bytes } from './base64-bytes.ts';
import { applicationForms, pipelines, requisitions, scorecards } from './records.ts';

/**
 * This is 10,485,760 bytes, measured on the decoded picture and not on the base64 text, which is
 * about a third longer.
 */
const MAX_PICTURE_BYTES = 10 * 1024 * 1024;
const MAX_SLUG_WORDS = 10;

const pictureChange = v.union([
  v.object({ remove: v.literal(true) }),
  v.object({ filename: requiredLongText, dataBase64: base64Bytes }),
]);

/** `accountant-azania-ltd`, then `accountant-azania-ltd-2`. The board is shared, so no company may have it yet. */
function freeSlug(context: TenantContext, title: string): string {
  // Only plain letters and digits survive, so "Accountant (Senior)" at "Azania Ltd" becomes
  // `accountant-senior-azania-ltd`. An accented letter splits its word, and a text with nothing
  // usable gives 'job'. The title comes first, so one of ten words or more leaves no room for the
  // company.
  const words = `${title} ${companyOf(context).displayName}`.toLowerCase().match(/[a-z\d]+/gu) ?? ['job'];
  const base = words.slice(0, MAX_SLUG_WORDS).join('-');
  // The loop has no upper limit and ends at the first slug that no job of any company holds. The
  // first attempt tries the bare words; the second adds `-2`.
  for (let attempt = 1; ; attempt += 1) {
    const publicSlug = attempt === 1 ? base : `${base}-${attempt}`;
    if (requisitions.acrossTenants(context, { publicSlug }).length === 0) return publicSlug;
  }
}

function publish(context: TenantContext, job: Requisition): Requisition {
  if (!job.applyFormId)
    refuse(409, 'form_missing', [
      'A job cannot be published without its application form.',
      'Kazi haiwezi kutangazwa bila fomu yake ya maombi.',
    ]);
  // Only the step from hidden to public is noted, so publishing a job that is already public adds
  // no second entry.
  if (!job.publicEnabled) {
    noteActivity(context, job, 'job_published', [
      'Published on the careers board',
      'Imechapishwa kwenye ubao wa matangazo ya kazi',
    ]);
  }
  // A slug and a date that are already set are kept. A job that is taken down and published again
  // keeps its public address, even if its title has changed since.
  return requisitions.update(context, job.requisitionId, {
    publicEnabled: true,
    publicSlug: job.publicSlug ?? freeSlug(context, job.title),
    publishedAt: job.publishedAt ?? new Date().toISOString(),
  });
}

function storeCover(context: TenantContext, name: string, bytes: Uint8Array): string {
  if (bytes.length > MAX_PICTURE_BYTES)
    refuse(413, 'picture_too_large', ['The picture is larger than 10 MB.', 'Picha inazidi MB 10.']);
  return storePicture(context, { name, bytes }).url;
}

export const jobsArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(requisitions, {
      path: '/hr-payroll/requisitions',
      listKey: 'requisitions',
      omit: ['delete'],
      body: requisitionInput,
      prepare(context, input, previous) {
        // The form is optional while a job is being prepared, but one that is named must be found
        // in this company. `publish` later checks only that an id is set.
        if (input.applyFormId) applicationForms.get(context, input.applyFormId);
        // Fields that the input does not carry keep their earlier values.
        if (previous) return { ...previous, ...input };
        // The number is drawn last, after the form has been looked up, so a refused form uses up
        // no number. The hire count starts at 0 and is kept by `countHires` in `hiring.ts`.
        return { ...input, requisitionNumber: nextNumber(context, 'REQ-'), status: 'open' as const, hiredCount: 0 };
      },
      afterSave(context, job, previous) {
        if (!previous) noteActivity(context, job, 'job_created', ['Job created', 'Kazi imeundwa']);
      },
    }),

    serve('GET /hr-payroll/requisitions/:requisitionId/activity', (context) =>
      activityOf(context, requisitions.get(context, context.params.requisitionId)),
    ),

    serve(
      'POST /hr-payroll/requisitions/:requisitionId/status',
      { body: v.object({ status: requisitionStatus }) },
      (context) => {
        const { status } = context.body;
        const job = requisitions.get(context, context.params.requisitionId);
        // Setting the status a job already has is accepted, but leaves no entry in the history.
        if (job.status !== status) {
          noteActivity(context, job, 'status_changed', [
            `Status changed to ${statusInEnglish(status)}`,
            `Hali sasa: ${stateInSwahili(status)}`,
          ]);
        }
        return requisitions.update(context, job.requisitionId, { status });
      },
    ),

    serve(
      'POST /hr-payroll/requisitions/:requisitionId/publish',
      { body: v.object({ publicEnabled: v.boolean() }) },
      (context) =>
        context.body.publicEnabled
          ? publish(context, requisitions.get(context, context.params.requisitionId))
          : requisitions.update(context, context.params.requisitionId, { publicEnabled: false }),
    ),

    serve(
      'POST /hr-payroll/requisitions/:requisitionId/pipeline',
      { body: v.object({ pipelineId: requiredLongText }) },
      (context) => {
        // The id is taken from the pipeline that was found, so the lookup has to succeed before
        // the job can point to it.
        const { pipelineId } = pipelines.get(context, context.body.pipelineId);
        return requisitions.update(context, context.params.requisitionId, { pipelineId });
      },
    ),

    serve(
      'POST /hr-payroll/requisitions/:requisitionId/scorecard',
      { body: v.object({ scorecardId: requiredLongText }) },
      (context) => {
        // As with the pipeline, the scorecard is looked up before its id is stored on the job.
        const { scorecardId } = scorecards.get(context, context.body.scorecardId);
        return requisitions.update(context, context.params.requisitionId, { scorecardId });
      },
    ),

    serve('POST /hr-payroll/requisitions/:requisitionId/featured-image', { body: pictureChange }, (context) => {
      const { body } = context;
      const job = requisitions.get(context, context.params.requisitionId);
      // Files are removed by name, while the job stores an address, so only the part after the
      // last slash is passed on: `/a/b/cover.png` gives `cover.png`.
      if (job.featuredImageUrl) removeFile(context, posix.basename(job.featuredImageUrl));
      // The two shapes of the body are told apart by the presence of the `remove` key, which only
      // the first one declares.
      const featuredImageUrl = 'remove' in body ? undefined : storeCover(context, body.filename, body.dataBase64);
      return requisitions.update(context, job.requisitionId, { featuredImageUrl });
    }),
  ],
});
