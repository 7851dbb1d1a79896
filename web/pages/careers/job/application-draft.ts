/*
 * Keeps one job application from the first answer to the reply. `createApplicationDraft` returns
 * the signals that a form shows and the functions that change them. `answer` and `attach` update
 * one field at a time, and `submit` gathers the answers, checks every field, sends the lot and
 * records the outcome in `progress`. Answers are also kept outside the page under the job's slug
 * until an application succeeds; files are not.
 */
import { signal } from '@preact/signals';
import {
  answerProblem,
  applicantOf,
  collectAnswers,
  fileProblem,
  inFormOrder,
  type Answer,
  type Answers,
  type ApplicationProblem,
  type JobApplication,
} from '#contract/recruiting/application.ts';
import type { FormField } from '#contract/recruiting/library.ts';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { fail } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { applyToJob } from '../site/public-jobs.ts';

type ByField<Value> = Partial<Record<string, Value>>;

/** No state holds our own wording, so a change of language redraws it and loses nothing. */
type Progress =
  | { step: 'filling' | 'invalid' | 'sending' }
  | { step: 'failed'; message?: string }
  | { step: 'sent'; message?: string }
  | { step: 'closed' };

/**
 * A field id containing "resume" or "cv" in any case, such as my_cv, marks the file as a resume. A
 * browser that does not know the file type leaves it empty, and a general binary type then stands
 * in.
 */
async function toAttachment(fieldId: string, file: File): Promise<JobApplication['attachments'][number]> {
  return {
    type: /resume|cv/i.test(fieldId) ? 'resume' : 'other',
    fieldId,
    filename: file.name,
    contentType: file.type || 'application/octet-stream',
    dataBase64: await blobToBase64(file),
  };
}

export function createApplicationDraft(job: PublicJob) {
  const fields = inFormOrder(job.form?.fields ?? []);
  const answers = signal<Answers>({});
  const files = signal<ByField<File>>({});
  const problems = signal<ByField<ApplicationProblem>>({});
  const progress = signal<Progress>({ step: 'filling' });
  const kept = keepSignals(`application:${job.publicSlug}`, { answers });
  // Only answers come back with a restored draft, so the applicant has to choose the files again.
  const lacksFiles = kept.isRestored && fields.some(({ type }) => type === 'file');

  function answer({ fieldId }: FormField, value: Answer) {
    answers.value = { ...answers.value, [fieldId]: value };
    // The old problem goes as soon as the answer changes, and the new answer is not checked until
    // `submit`.
    problems.value = { ...problems.value, [fieldId]: undefined };
  }

  /** A refused file leaves the earlier one in place. */
  function attach(field: FormField, file: File | undefined) {
    // No file means no problem, so passing undefined also clears the file chosen before.
    const problem = file && fileProblem(field, file);
    problems.value = { ...problems.value, [field.fieldId]: problem };
    if (!problem) files.value = { ...files.value, [field.fieldId]: file };
  }

  /** A file that was refused is still missing, and the reason why it was refused says more than that. */
  function missingFile(field: FormField): ApplicationProblem | undefined {
    // After a refused file on a required field nothing is stored, so this check says "required",
    // and the earlier reason is shown in its place.
    const problem = fileProblem(field, files.value[field.fieldId]);
    return problem === 'required' ? (problems.value[field.fieldId] ?? problem) : problem;
  }

  // Checks all fields before giving its verdict, so the form can mark every problem at once.
  // Sections hold no answer and are skipped.
  function passesChecks(given: Answers): boolean {
    const found = fields
      .filter(({ type }) => type !== 'section')
      .map((field) => {
        const id = field.fieldId;
        return [id, field.type === 'file' ? missingFile(field) : answerProblem(field, given[id])] as const;
      });
    // Replaces the whole map, so problems that have since been solved disappear.
    problems.value = Object.fromEntries(found);
    return found.every(([, problem]) => !problem);
  }

  async function send(given: Answers, chosen: ByField<File>) {
    // One unreadable file rejects the whole batch before anything is sent, and `submit` turns that
    // into a failure.
    const attachments = await Promise.all(
      fields.flatMap(({ fieldId }) => {
        const file = chosen[fieldId];
        return file ? [toAttachment(fieldId, file)] : [];
      }),
    );
    const application = { applicant: applicantOf(fields, given), answers: given, attachments };
    // Whoever corrects a number applies again, whatever became of the first: nobody could reach them by that.
    return saveOnce(() => applyToJob(job.publicSlug ?? '', application));
  }

  async function submit() {
    // Stops a double click from sending twice. Nothing is awaited between this test and the change
    // to "sending", so no second call can slip in.
    if (progress.value.step === 'sending') return;
    // The same collected answers are checked and sent, so edits made while sending do not get into
    // the application.
    const given = collectAnswers(fields, answers.value);
    if (!passesChecks(given)) {
      progress.value = { step: 'invalid' };
      return;
    }
    progress.value = { step: 'sending' };
    // A file can become unreadable between being chosen and being sent.
    const result = await send(given, files.value).catch(() => fail(''));
    if (result.ok) {
      // Dropped only after success, so a failed attempt keeps the answers for another try.
      kept.drop();
      progress.value = { step: 'sent', message: result.data.message };
      return;
    }
    console.error('[careers] apply failed', result.status);
    // Closed applications get a step of their own, apart from failures that carry a message.
    progress.value =
      result.data.error === 'applications_closed'
        ? { step: 'closed' }
        : { step: 'failed', message: result.data.message };
  }

  return { fields, lacksFiles, answers, files, problems, progress, answer, attach, submit };
}

export type ApplicationDraft = ReturnType<typeof createApplicationDraft>;
