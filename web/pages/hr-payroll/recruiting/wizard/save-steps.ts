/*
 * Builds the save functions of a job wizard, which share the requisition id, the last saved values
 * and the ids of linked records through one closure. Details must be saved first on a new job,
 * because the later requests put that requisition id in their path. The pipeline and scorecard
 * steps store a record and then attach it to the job. The last step stores the application form,
 * opens the job and publishes it, stopping at the first failure.
 */
import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, mapResult, succeed, type Result } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { defaultFormTitle, savedFields } from '../builders/form-draft.ts';
import { pipelineBody } from '../builders/pipeline-draft.ts';
import { scorecardBody } from '../builders/scorecard-draft.ts';
import { detailsBody, postingBody, type JobDraft } from './job-draft.ts';

/**
 * Also the shape read from a create or replace reply, so an id may be missing there and saveLinked
 * has to allow for it.
 */
type LinkedIds = Partial<Record<'pipelineId' | 'scorecardId' | 'formId', string>>;

/** Only publishing answers with a slug. */
type StepResult = Result<{ publicSlug?: string }>;

/**
 * Drops the reply's data and keeps a failure as it is, so a returned requisition does not end up
 * in a step's result.
 */
const asStep = (result: Result): StepResult => mapResult(result, () => ({}));

/** Says which save failed, and then why if the server tells. */
function worded(result: StepResult, message: string): StepResult {
  if (result.ok) return result;
  const reason = failureText(result, '');
  // The final full stop is cut before the reason is joined on. "Could not save pipeline" with the
  // reason "Name taken" gives "Could not save pipeline. Name taken", and a message that already
  // ends in a stop does not get two.
  return fail(reason ? `${message.replace(/\.$/, '')}. ${reason}` : message);
}

/**
 * The save of each step, in order. What a step made is remembered, so that going through it again,
 * or trying again after a failure, replaces that record instead of adding another.
 */
export function createStepSaves(job?: ServedJob): ((draft: JobDraft) => Promise<StepResult>)[] {
  // An empty id means that the job does not exist yet, which makes saveDetails create it. The
  // other steps read this variable when they run, so they see the id set by that creation.
  let params = { requisitionId: job?.requisitionId ?? '' };
  let savedDetails: Partial<JobDraft['details']> | undefined = job;
  let savedPipeline: JobDraft['pipeline'] | undefined;
  // Tells savePicture whether there is anything to remove on the server. It starts from the job
  // being edited and follows each successful upload or removal.
  let hasStoredPicture = Boolean(job?.featuredImageUrl);
  let uploaded: File | undefined;
  const linked: LinkedIds = {};

  // Replaces the record when its id is known from an earlier run and creates it otherwise. The id
  // is stored only on success, so a failed creation is followed by another creation, not by a
  // replacement.
  async function saveLinked(
    idField: keyof LinkedIds,
    create: () => Promise<Result<LinkedIds>>,
    replace: (id: string) => Promise<Result<LinkedIds>>,
  ): Promise<StepResult> {
    const id = linked[idField];
    const result = await (id ? replace(id) : create());
    if (!result.ok) return result;
    // A reply to a replacement may leave the id out, and then the known one stays.
    linked[idField] = result.data[idField] ?? id;
    return succeed({});
  }

  async function saveDetails({ details }: JobDraft): Promise<StepResult> {
    // The body is built from the new details together with those last stored, so savedDetails may
    // move on only after a successful save.
    const body = detailsBody(details, savedDetails);
    if (params.requisitionId) {
      const changed = await hrData.call('PATCH /hr-payroll/requisitions/:requisitionId', { params, body });
      if (changed.ok) savedDetails = details;
      return worded(asStep(changed), lang('Could not save details', 'Imeshindwa kuhifadhi taarifa'));
    }
    const created = await hrData.call('POST /hr-payroll/requisitions', {
      body: { ...body, createdByUserId: actingUserId() },
    });
    if (created.ok) {
      // The reply carries the requisition either nested or as the data itself, and both shapes are
      // accepted.
      const { requisitionId } = 'requisition' in created.data ? created.data.requisition : created.data;
      // From here on, going through this step again takes the PATCH branch above.
      [params, savedDetails] = [{ requisitionId }, details];
    }
    return worded(asStep(created), lang('Could not create job', 'Imeshindwa kuunda kazi'));
  }

  // Uploads a newly chosen file, removes a stored picture that the draft no longer has, or does
  // nothing. It needs the requisition id, so it runs from savePosting and not with the details.
  async function savePicture({ url, pending }: JobDraft['picture']): Promise<StepResult> {
    // Compared by object identity: repeating the step with the File that was just uploaded does
    // not send it again.
    if (pending && pending.file !== uploaded) {
      // A read error and an empty file both end as an empty string, and so give the same message
      // without a request.
      const dataBase64 = await blobToBase64(pending.file).catch(() => '');
      if (!dataBase64) return fail(lang('Could not read image', 'Imeshindwa kusoma picha'));
      const result = await hrData.call('POST /hr-payroll/requisitions/:requisitionId/featured-image', {
        params,
        body: { filename: pending.file.name, dataBase64 },
      });
      if (result.ok) [uploaded, hasStoredPicture] = [pending.file, true];
      return worded(asStep(result), lang('Featured image could not be uploaded', 'Picha kuu haikuweza kupakiwa'));
    }
    // A pending file that reaches this line is already uploaded, and a url means the picture is
    // kept. Removal is left for a draft with neither while the server still holds one.
    if (pending || url || !hasStoredPicture) return succeed({});
    const result = await hrData.call('POST /hr-payroll/requisitions/:requisitionId/featured-image', {
      params,
      body: { remove: true },
    });
    // After a failed removal this stays true, so the next attempt asks for the removal again.
    hasStoredPicture = !result.ok;
    return worded(asStep(result), lang('Featured image could not be removed', 'Picha kuu haikuweza kuondolewa'));
  }

  async function savePosting({ posting, picture }: JobDraft): Promise<StepResult> {
    const saved = await hrData.call('PATCH /hr-payroll/requisitions/:requisitionId', {
      params,
      body: postingBody(posting),
    });
    // The picture follows only once the posting is stored. If the picture fails, repeating the
    // step sends the same posting values again.
    return saved.ok
      ? savePicture(picture)
      : worded(saved, lang('Could not save requirements', 'Imeshindwa kuhifadhi sifa'));
  }

  async function savePipeline({ pipeline, details }: JobDraft): Promise<StepResult> {
    const body = pipelineBody(pipeline, details.title.trim(), params.requisitionId, savedPipeline);
    const saved = await saveLinked(
      'pipelineId',
      () => hrData.call('POST /hr-payroll/pipelines', { body }),
      (pipelineId) => hrData.call('PUT /hr-payroll/pipelines/:pipelineId', { params: { pipelineId }, body }),
    );
    if (!saved.ok) return worded(saved, lang('Could not save pipeline', 'Imeshindwa kuhifadhi mfuatano'));
    // Set before attaching, because the pipeline is stored by now even if the attachment fails. A
    // retry then replaces it, using the draft that was really saved as the earlier state.
    savedPipeline = pipeline;
    const attached = await hrData.call('POST /hr-payroll/requisitions/:requisitionId/pipeline', {
      params,
      body: { pipelineId: linked.pipelineId ?? '' },
    });
    return worded(
      asStep(attached),
      lang('Pipeline saved but not attached', 'Mfuatano umehifadhiwa lakini haujaunganishwa'),
    );
  }

  async function saveScorecard({ scorecard, details }: JobDraft): Promise<StepResult> {
    const body = scorecardBody(scorecard, details.title.trim(), params.requisitionId);
    // Checked before any request, so an empty scorecard is neither stored nor attached.
    if (body.criteria.length === 0) return fail(lang('Add at least one criterion', 'Ongeza angalau kigezo kimoja'));
    const saved = await saveLinked(
      'scorecardId',
      () => hrData.call('POST /hr-payroll/scorecards', { body }),
      (scorecardId) => hrData.call('PUT /hr-payroll/scorecards/:scorecardId', { params: { scorecardId }, body }),
    );
    if (!saved.ok) return worded(saved, lang('Could not save scorecard', 'Imeshindwa kuhifadhi kadi ya alama'));
    const attached = await hrData.call('POST /hr-payroll/requisitions/:requisitionId/scorecard', {
      params,
      body: { scorecardId: linked.scorecardId ?? '' },
    });
    return worded(
      asStep(attached),
      lang('Scorecard saved but not attached', 'Kadi ya alama imehifadhiwa lakini haijaunganishwa'),
    );
  }

  async function saveForm({ form, details }: JobDraft): Promise<StepResult> {
    const body = {
      title: form.title.trim() || defaultFormTitle(details.title),
      requisitionId: params.requisitionId,
      fields: savedFields(form.fields),
      status: 'published' as const,
    };
    const saved = await saveLinked(
      'formId',
      () => hrData.call('POST /hr-payroll/application-forms', { body }),
      (formId) => hrData.call('PUT /hr-payroll/application-forms/:formId', { params: { formId }, body }),
    );
    // A function rather than a started request, so the job is pointed at the form only after the
    // form is stored and linked.formId is set.
    const linkForm = () =>
      hrData.call('PATCH /hr-payroll/requisitions/:requisitionId', {
        params,
        body: { applyFormId: linked.formId ?? '' },
      });
    return worded(
      saved.ok ? asStep(await linkForm()) : saved,
      `${lang('Could not save form', 'Imeshindwa kuhifadhi fomu')}. ${lang(
        'Publish failed — your job is saved; tap Publish to retry.',
        'Imeshindwa kuchapisha — tangazo la kazi limehifadhiwa; gusa Chapisha kujaribu tena.',
      )}`,
    );
  }

  // A retry runs all three requests' stages again: the form is replaced by its remembered id, the
  // job is set to open again, and then publishing is asked for. The last reply is passed on
  // without asStep, which would drop its slug.
  async function publish(draft: JobDraft): Promise<StepResult> {
    const form = await saveForm(draft);
    if (!form.ok) return form;
    const opened = await hrData.call('POST /hr-payroll/requisitions/:requisitionId/status', {
      params,
      body: { status: 'open' },
    });
    if (!opened.ok) {
      return worded(opened, lang('Could not open the job — please retry.', 'Imeshindwa kufungua kazi — jaribu tena.'));
    }
    return worded(
      // Apart from the step's own save: what is corrected after a lost reply is stored first, and then published.
      await askOnce(() =>
        hrData.call('POST /hr-payroll/requisitions/:requisitionId/publish', { params, body: { publicEnabled: true } }),
      ),
      lang(
        'Job saved and open, but not yet live — tap Publish to retry.',
        'Kazi imehifadhiwa na iko wazi, lakini bado haijatangazwa — gusa Chapisha kujaribu tena.',
      ),
    );
  }

  // The position in this array is the step's place in the wizard. The form has no entry of its own
  // and is saved as part of publishing.
  return [saveDetails, savePosting, savePipeline, saveScorecard, publish];
}
