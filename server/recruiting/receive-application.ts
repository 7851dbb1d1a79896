/*
 * Turns an application from the careers page into a candidate. The schema checks the shape of the
 * body, and receiveApplication then checks the deadline, reads the job's form and judges each
 * answer and file against its field. The first fault ends the request with a refusal that names
 * the field. The candidate is inserted only once every check has passed, and the activity note
 * follows because it needs the stored record.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import {
  answerProblem,
  applicantOf,
  collectAnswers,
  fileProblem,
  inFormOrder,
  isUnanswered,
  MAX_FILE_MEGABYTES,
  takesAnswer,
  type Answer,
  type ApplicationProblem,
} from '#contract/recruiting/application.ts';
import type { CandidateFile } from '#contract/recruiting/candidate.ts';
import type { FormField } from '#contract/recruiting/library.ts';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import type { Words } from '#contract/wording.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { noteActivity } from './activity.ts';
import { base64Bytes } from './base64-bytes.ts';
import { newCandidateFields } from './hiring.ts';
import { applicationForms, candidates } from './records.ts';

/**
 * The limit holds for each text on its own, so also for each entry of an answer that is a list.
 */
const answerText = v.pipe(
  v.string(),
  v.maxLength(20_000, inBoth(['An answer is longer than 20,000 characters.', 'Jibu moja linazidi herufi 20,000.'])),
);

/** The `applicant` that a page sends is not read: who applies is worked out from the checked answers. */
export const applicationInput = v.object({
  answers: v.record(v.string(), v.union([answerText, v.number(), v.boolean(), v.array(answerText)])),
  attachments: v.optional(
    v.array(
      v.object({
        fieldId: requiredLongText,
        filename: requiredLongText,
        contentType: optionalLongText,
        dataBase64: base64Bytes,
      }),
    ),
    [],
  ),
});

/**
 * The shape after parsing: attachments is always a list, empty when the page sent none, and
 * dataBase64 holds the bytes that base64Bytes gives, so its length is the file's size.
 */
type ApplicationInput = v.InferOutput<typeof applicationInput>;

/**
 * Sentence endings in English and Swahili, which refuseField puts after the quoted label. The
 * Record type makes a problem without wording a type error; 'misfit' is added here for answers
 * that fitsField turns down.
 */
const PROBLEMS: Record<ApplicationProblem | 'misfit', Words> = {
  required: ['is required', 'haijajazwa'],
  invalidEmail: ['is not an e-mail address', 'si barua pepe'],
  invalidPhone: ['is not a phone number', 'si namba ya simu'],
  invalidUrl: ['is not a web address', 'si anwani ya tovuti'],
  fileTooBig: [`is larger than ${MAX_FILE_MEGABYTES} MB`, `inazidi MB ${MAX_FILE_MEGABYTES}`],
  fileType: ['is not an accepted kind of file', 'si aina ya faili inayokubaliwa'],
  misfit: ['has an answer that does not fit the question', 'ina jibu lisilolingana na swali'],
};

/**
 * Never returns, so callers can treat what follows as checked. The fieldId goes with the refusal
 * to tell which question it concerns.
 */
function refuseField({ fieldId, label }: FormField, problem: keyof typeof PROBLEMS): never {
  const [english, swahili] = PROBLEMS[problem];
  refuse(422, 'invalid_application', [`"${label}" ${english}.`, `Sehemu ya "${label}" ${swahili}.`], { fieldId });
}

/** Whether the field's own control could have given this answer. */
function fitsField({ type, options = [], maxLength }: FormField, answer: Answer | undefined): boolean {
  // Settled before the text check further down, which would turn any list away. Every chosen
  // option must be one the field offers.
  if (type === 'multiselect') return Array.isArray(answer) && answer.every((option) => options.includes(option));
  // Strict equality lets the number 4 through, but neither the text '4' nor 4.5.
  if (type === 'rating') return [1, 2, 3, 4, 5].some((stars) => stars === answer);
  // Only a true boolean is consent; a text such as 'no' would otherwise pass as truthy.
  if (type === 'consent') return answer === true;
  if (type === 'yes_no') return answer === 'yes' || answer === 'no';
  // The remaining types all answer in text.
  if (typeof answer !== 'string') return false;
  // Types other than select are bound only by length: with a maxLength of 200, 200 characters pass
  // and 201 do not. An absent or zero maxLength sets no limit.
  return type === 'select' ? options.includes(answer) : !maxLength || answer.length <= maxLength;
}

function keepFile(context: TenantContext, field: FormField, { attachments }: ApplicationInput): CandidateFile[] {
  // The first attachment for the field counts; attachments that name no file field of the form are
  // ignored.
  const sent = attachments.find(({ fieldId }) => fieldId === field.fieldId);
  // Called even when nothing was sent, since a missing file may itself be the problem.
  const problem = fileProblem(
    field,
    sent && { name: sent.filename, type: sent.contentType ?? '', size: sent.dataBase64.length },
  );
  // Must come before storeFile, so that a refused file is not kept.
  if (problem) refuseField(field, problem);
  return sent ? [{ label: field.label, ...storeFile(context, { name: sent.filename, bytes: sent.dataBase64 }) }] : [];
}

/** Checks an application against the job's form once more, and makes it a candidate in the first stage. */
export function receiveApplication(context: TenantContext, job: Requisition, input: ApplicationInput): void {
  // The deadline day itself still counts: a deadline on the 10th refuses from the 11th.
  if (job.applicationDeadline && job.applicationDeadline < today()) {
    refuse(409, 'applications_closed', [
      'Applications for this job have closed.',
      'Muda wa kuomba kazi hii umekwisha.',
    ]);
  }
  const form = applicationForms.get(context, job.applyFormId ?? '');
  const fields = inFormOrder(form.fields);
  const questions = fields.filter(takesAnswer);
  const answers = collectAnswers(fields, input.answers);
  // answerProblem goes first and catches a required question left empty. An optional one left
  // empty then skips fitsField, which would refuse a missing answer as a misfit.
  for (const field of questions) {
    const answer = answers[field.fieldId];
    const problem = answerProblem(field, answer);
    if (problem) refuseField(field, problem);
    if (!isUnanswered(answer) && !fitsField(field, answer)) refuseField(field, 'misfit');
  }

  const applicant = applicantOf(fields, answers);
  // Later keys win, so the applicant's details override the defaults for new candidates, and
  // fullName falls back to e-mail, then phone, then a fixed word. Each answer is stored with its
  // label and the form's version, so it stays readable after the form changes. Files are checked
  // and stored while this object is built, so a refused file stops the insert.
  const candidate = candidates.insert(context, {
    ...newCandidateFields(),
    ...applicant,
    fullName: applicant.fullName || applicant.email || applicant.phone || 'Applicant',
    requisitionId: job.requisitionId,
    source: 'career_page',
    application: {
      formVersion: form.version ?? 1,
      answers: questions.map(({ fieldId, label }) => ({ label, value: answers[fieldId] ?? '' })),
      files: fields.filter(({ type }) => type === 'file').flatMap((field) => keepFile(context, field, input)),
    },
  });
  noteActivity(context, candidate, 'application_received', [
    `${candidate.fullName} applied on the careers page`,
    `${candidate.fullName} ameomba kupitia ukurasa wa kazi`,
  ]);
}
