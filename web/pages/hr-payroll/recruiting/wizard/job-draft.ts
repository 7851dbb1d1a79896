import type { JobDetails, ServedJob } from '#contract/recruiting/job-requests.ts';
import { listItemText, type ListItem } from '#contract/recruiting/public-job.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { htmlToText } from '#core/outside-text/sanitise.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { formDraft } from '../builders/form-draft.ts';
import type { JobBrief } from '../builders/generate-button.tsx';
import { defaultPipeline } from '../builders/pipeline-draft.ts';
import { defaultCriteria } from '../builders/scorecard-draft.ts';
import { basicValues, wholeOpenings } from '../jobs/job-fields.tsx';

function detailsOf(job?: ServedJob) {
  return {
    ...basicValues(job),
    department: job?.department ?? '',
    workplaceType: job?.workplaceType ?? 'on_site',
    salaryMin: job?.salaryMin ?? null,
    salaryMax: job?.salaryMax ?? null,
    salaryCurrency: job?.salaryCurrency ?? 'TZS',
    salaryInterval: job?.salaryInterval ?? 'month',
    showSalaryOnBoard: job?.showSalaryOnBoard ?? true,
    applicationDeadline: job?.applicationDeadline?.slice(0, 10) ?? '',
  };
}

const linesOf = (items: ListItem[] = []) => (items.length > 0 ? items.map(listItemText) : ['']);

function postingOf(job?: ServedJob) {
  return {
    // A job begun in the quick dialog brings its plain description along.
    descriptionHtml: job?.descriptionHtml ?? escapeHtml(job?.description).replaceAll('\n', '<br>'),
    requirements: linesOf(job?.requirements),
    benefits: linesOf(job?.benefits),
  };
}

/** The picture that is stored, and one that waits to replace it. With neither, the job has none. */
interface Picture {
  url: string;
  pending?: { previewUrl: string; file: File };
}

/** Everything that the wizard edits, a member for each step. */
export function jobDraft(job?: ServedJob) {
  const picture: Picture = { url: job?.featuredImageUrl ?? '' };
  return {
    details: detailsOf(job),
    posting: postingOf(job),
    picture,
    pipeline: defaultPipeline(),
    scorecard: { name: '', criteria: defaultCriteria() },
    form: formDraft(),
  };
}

export type JobDraft = ReturnType<typeof jobDraft>;

/** What each step saves. */
export const STEP_FIELDS: readonly (readonly (keyof JobDraft)[])[] = [
  ['details'],
  ['posting', 'picture'],
  ['pipeline'],
  ['scorecard'],
  ['form'],
];

/** What Reset puts back on a step, counted from 0. Names and the picture stay. */
export function stepDefaults({ details, scorecard, form }: JobDraft, step: number): Partial<JobDraft> {
  const fresh = jobDraft();
  const defaults = [
    { details: { ...fresh.details, title: details.title } },
    { posting: fresh.posting },
    { pipeline: fresh.pipeline },
    { scorecard: { ...fresh.scorecard, name: scorecard.name } },
    { form: { ...fresh.form, title: form.title } },
  ];
  return defaults[step] ?? {};
}

/** What was emptied since it was `stored` is sent empty: left out, a removed salary would stay public. */
export function detailsBody(details: JobDraft['details'], stored?: Partial<JobDraft['details']>): JobDetails {
  const { title, employmentType, workplaceType, openings, salaryCurrency, salaryInterval, ...others } = details;
  const { showSalaryOnBoard, ...optional } = others;
  return {
    title: title.trim(),
    employmentType,
    workplaceType,
    openings: wholeOpenings(openings),
    salaryCurrency: salaryCurrency.trim().toUpperCase() || 'TZS',
    salaryInterval,
    showSalaryOnBoard,
    ...filledIn(optional, stored),
  };
}

export function postingBody({ descriptionHtml, requirements, benefits }: JobDraft['posting']) {
  const written = (lines: string[]) => lines.filter((line) => line.trim());
  return { descriptionHtml, requirements: written(requirements), benefits: written(benefits) };
}

export function briefOf({ details, posting }: JobDraft): JobBrief & { employmentType: string } {
  return {
    jobTitle: details.title.trim(),
    employmentType: details.employmentType,
    jobDescription: htmlToText(posting.descriptionHtml),
    requirements: postingBody(posting).requirements,
  };
}
