/*
 * Checks a job opening and derives the stored record from it, along with the job's statuses and
 * the entries of its activity log. The currency and removable amount are exported because offers
 * and candidates use the same rules. Record types extend the schema's output, in which defaults
 * are already filled in, so a field such as `openings` is always present there.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  longText,
  optionalDay,
  optionalLongText,
  requiredLongText,
  requiredName,
} from '#contract/field-shapes.ts';

/**
 * Lower case is accepted, as `tzs` becomes `TZS` before the pattern runs. Unlike a country code,
 * empty text fails.
 */
export const currencyCode = v.pipe(
  longText,
  v.toUpperCase(),
  v.regex(/^[A-Z]{3}$/u, inBoth(['Enter a currency such as TZS.', 'Weka sarafu kama TZS.'])),
);

/** Null takes a stored amount away. */
export const removableAmount = v.optional(v.nullable(amount));

/**
 * Blank entries are dropped rather than refused: `['Driving licence', '']` becomes `['Driving
 * licence']`.
 */
const lines = v.pipe(
  v.array(longText),
  v.filterItems((line) => line !== ''),
);

/**
 * Defaults stand in for what is left out, not for null, which fails except in the two salary
 * amounts. The last check runs on the whole object, since it compares two fields. It applies only
 * when both amounts are set and not 0: 900 with 500 fails, 500 with 500 passes, and 900 with null
 * passes.
 */
export const requisitionInput = v.pipe(
  v.object({
    title: requiredName(inBoth(['Job title is required.', 'Cheo kinahitajika.'])),
    department: optionalLongText,
    location: optionalLongText,
    employmentType: v.optional(v.picklist(['full-time', 'part-time', 'contract', 'intern']), 'full-time'),
    workplaceType: v.optional(v.picklist(['on_site', 'remote', 'hybrid']), 'on_site'),
    openings: v.optional(v.pipe(v.number(), v.integer(), v.minValue(1)), 1),
    salaryRange: optionalLongText,
    salaryMin: removableAmount,
    salaryMax: removableAmount,
    salaryCurrency: v.optional(currencyCode, 'TZS'),
    salaryInterval: v.optional(requiredLongText, 'month'),
    showSalaryOnBoard: v.optional(v.boolean(), true),
    applicationDeadline: optionalDay,
    description: optionalLongText,
    descriptionHtml: v.optional(v.pipe(v.string(), v.maxLength(100_000))),
    requirements: v.optional(lines, []),
    benefits: v.optional(lines, []),
    applyFormId: optionalLongText,
    hiringManagerUserId: optionalLongText,
  }),
  v.check(
    ({ salaryMin, salaryMax }) => !salaryMin || !salaryMax || salaryMin <= salaryMax,
    inBoth(['The minimum salary is above the maximum.', 'Mshahara wa chini unazidi wa juu.']),
  ),
);

export const requisitionStatus = v.picklist(['open', 'on-hold', 'filled', 'cancelled']);

export type RequisitionStatus = v.InferOutput<typeof requisitionStatus>;

export interface Requisition extends v.InferOutput<typeof requisitionInput> {
  requisitionId: string;
  requisitionNumber: string;
  status: RequisitionStatus;
  hiredCount?: number;
  pipelineId?: string;
  scorecardId?: string;
  featuredImageUrl?: string;
  /** The job is on the careers site while this is set and its status is `open`. */
  publicEnabled?: boolean;
  /** Given at the first publication and never changed, so that shared links keep working. */
  publicSlug?: string;
  publishedAt?: string;
  viewsCount?: number;
  createdAt?: string;
}

export interface RecruitingActivity {
  activityId: string;
  requisitionId: string;
  candidateId?: string;
  type: string;
  message?: string;
  messageSw?: string;
  actorUserId?: string;
  actorName?: string;
  createdAt?: string;
}
