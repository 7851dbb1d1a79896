import type { Requisition } from '#contract/recruiting/requisition.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, succeed, type Result } from '#core/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { defaultFormTitle, savedFields } from '../builders/form-draft.ts';
import { pipelineBody } from '../builders/pipeline-draft.ts';
import { scorecardBody } from '../builders/scorecard-draft.ts';
import { pipelineTemplates, recordPath } from '../recruiting-records.ts';
import { detailsBody, postingBody, type JobDraft } from './job-draft.ts';

type LinkedIds = Partial<Record<'pipelineId' | 'scorecardId' | 'formId', string>>;

/** Only publishing answers with a slug. */
type StepResult = Result<{ publicSlug?: string }>;

/** Says which save failed, and then why if the server tells. */
function worded(result: StepResult, message: string): StepResult {
  if (result.ok) return result;
  const reason = failureText(result, '');
  return fail(reason ? `${message.replace(/\.$/, '')}. ${reason}` : message);
}

/**
 * The save of each step, in order. What a step made is remembered, so that going through it again,
 * or trying again after a failure, replaces that record instead of adding another.
 */
export function createStepSaves(job?: Requisition): ((draft: JobDraft) => Promise<StepResult>)[] {
  let requisitionId = job?.requisitionId ?? '';
  let hasStoredPicture = Boolean(job?.featuredImageUrl);
  let uploaded: File | undefined;
  const linked: LinkedIds = {};

  const jobPath = () => recordPath('requisitions', requisitionId);
  const patchJob = (changes: object) => hrApi.patch<Requisition>(jobPath(), changes);
  const postToJob = (action: string, body: object) => hrApi.post<Requisition>(`${jobPath()}/${action}`, body);

  async function saveLinked(kind: string, idField: keyof LinkedIds, body: object): Promise<StepResult> {
    const id = linked[idField];
    const result = await (id
      ? hrApi.put<LinkedIds>(recordPath(kind, id), body)
      : hrApi.post<LinkedIds>(`/hr-payroll/${kind}`, body));
    if (!result.ok) return result;
    linked[idField] = result.data[idField] ?? id;
    return succeed({});
  }

  async function saveDetails({ details }: JobDraft): Promise<StepResult> {
    const body = detailsBody(details);
    if (requisitionId)
      return worded(await patchJob(body), lang('Could not save details', 'Imeshindwa kuhifadhi taarifa'));
    const created = await hrApi.post<Requisition & { requisition?: Requisition }>('/hr-payroll/requisitions', {
      ...body,
      createdByUserId: actingUserId(),
    });
    if (created.ok) requisitionId = (created.data.requisition ?? created.data).requisitionId;
    return worded(created, lang('Could not create job', 'Imeshindwa kuunda kazi'));
  }

  async function savePicture({ url, pending }: JobDraft['picture']): Promise<StepResult> {
    if (pending && pending.file !== uploaded) {
      const dataBase64 = await blobToBase64(pending.file).catch(() => '');
      if (!dataBase64) return fail(lang('Could not read image', 'Imeshindwa kusoma picha'));
      const result = await postToJob('featured-image', { filename: pending.file.name, dataBase64 });
      if (result.ok) [uploaded, hasStoredPicture] = [pending.file, true];
      return worded(result, lang('Featured image could not be uploaded', 'Picha kuu haikuweza kupakiwa'));
    }
    if (pending || url || !hasStoredPicture) return succeed({});
    const result = await postToJob('featured-image', { remove: true });
    hasStoredPicture = !result.ok;
    return worded(result, lang('Featured image could not be removed', 'Picha kuu haikuweza kuondolewa'));
  }

  async function savePosting({ posting, picture }: JobDraft): Promise<StepResult> {
    const saved = await patchJob(postingBody(posting));
    return saved.ok
      ? savePicture(picture)
      : worded(saved, lang('Could not save requirements', 'Imeshindwa kuhifadhi sifa'));
  }

  async function savePipeline({ pipeline, details }: JobDraft): Promise<StepResult> {
    const saved = await saveLinked(
      'pipelines',
      'pipelineId',
      pipelineBody(pipeline, details.title.trim(), requisitionId),
    );
    if (!saved.ok) return worded(saved, lang('Could not save pipeline', 'Imeshindwa kuhifadhi mfuatano'));
    pipelineTemplates.invalidate();
    return worded(
      await postToJob('pipeline', { pipelineId: linked.pipelineId }),
      lang('Pipeline saved but not attached', 'Mfuatano umehifadhiwa lakini haujaunganishwa'),
    );
  }

  async function saveScorecard({ scorecard, details }: JobDraft): Promise<StepResult> {
    const body = scorecardBody(scorecard, details.title.trim(), requisitionId);
    if (body.criteria.length === 0) return fail(lang('Add at least one criterion', 'Ongeza angalau kigezo kimoja'));
    const saved = await saveLinked('scorecards', 'scorecardId', body);
    if (!saved.ok) return worded(saved, lang('Could not save scorecard', 'Imeshindwa kuhifadhi kadi ya alama'));
    return worded(
      await postToJob('scorecard', { scorecardId: linked.scorecardId }),
      lang('Scorecard saved but not attached', 'Kadi ya alama imehifadhiwa lakini haijaunganishwa'),
    );
  }

  async function saveForm({ form, details }: JobDraft): Promise<StepResult> {
    const saved = await saveLinked('application-forms', 'formId', {
      title: form.title.trim() || defaultFormTitle(details.title),
      requisitionId,
      fields: savedFields(form.fields),
      status: 'published',
    });
    return worded(
      saved.ok ? await patchJob({ applyFormId: linked.formId }) : saved,
      `${lang('Could not save form', 'Imeshindwa kuhifadhi fomu')}. ${lang(
        'Publish failed — your job is saved; tap Publish to retry.',
        'Uchapishaji umeshindikana — kazi yako imehifadhiwa; gusa Chapisha kujaribu tena.',
      )}`,
    );
  }

  async function publish(draft: JobDraft): Promise<StepResult> {
    const form = await saveForm(draft);
    if (!form.ok) return form;
    const opened = await postToJob('status', { status: 'open' });
    if (!opened.ok) {
      return worded(opened, lang('Could not open the job — please retry.', 'Imeshindwa kufungua kazi — jaribu tena.'));
    }
    return worded(
      await postToJob('publish', { publicEnabled: true }),
      lang(
        'Job saved and open, but not yet live — tap Publish to retry.',
        'Kazi imehifadhiwa na iko wazi, lakini bado haijatangazwa — gusa Chapisha kujaribu tena.',
      ),
    );
  }

  return [saveDetails, savePosting, savePipeline, saveScorecard, publish];
}
