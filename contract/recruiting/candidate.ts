/*
 * Checks what is entered for a candidate and derives the stored record's type from that check. The
 * output of candidateInput is the base of Candidate, so a field added to the schema reaches the
 * record by itself. What the input does not accept, such as the id, the stage and the application,
 * is declared on Candidate alone.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import type { Answer } from './application.ts';
import { removableAmount } from './requisition.ts';

/**
 * Upper-casing comes before the pattern, so `tz` passes as `TZ`. The group is optional, so empty
 * text passes too; a field that must have a country needs a further check.
 */
export const countryCode = v.pipe(
  longText,
  v.toUpperCase(),
  v.regex(
    /^([A-Z]{2})?$/u,
    inBoth(['Enter a two-letter country code such as TZ.', 'Weka msimbo wa nchi wa herufi mbili kama TZ.']),
  ),
);

export const candidateStage = v.picklist(['applied', 'screening', 'interview', 'offer', 'hired', 'rejected']);

export type CandidateStage = v.InferOutput<typeof candidateStage>;

/**
 * A source that is left out becomes `manual`. A rating is a whole number from 0 to 5, so 4.5
 * fails.
 */
export const candidateInput = v.object({
  requisitionId: requiredLongText,
  fullName: requiredLongText,
  email: optionalLongText,
  phone: optionalLongText,
  source: v.optional(v.picklist(['manual', 'agency', 'career_page']), 'manual'),
  gender: v.optional(v.picklist(['', 'male', 'female', 'other'])),
  experienceYears: removableAmount,
  nationality: v.optional(countryCode),
  candidateLocation: v.optional(countryCode),
  locationCity: optionalLongText,
  expectedSalary: removableAmount,
  rating: v.optional(v.pipe(v.number(), v.integer(), v.minValue(0), v.maxValue(5))),
  notes: optionalLongText,
});

export interface CandidateFile {
  label: string;
  fileName: string;
  originalName: string;
  size: number;
}

/** Each answer is kept with its question, since the form may be edited afterwards. */
export interface SubmittedApplication {
  formVersion: number;
  answers: { label: string; value: Answer }[];
  files: CandidateFile[];
}

export interface Candidate extends v.InferOutput<typeof candidateInput> {
  candidateId: string;
  requisitionTitle?: string;
  stage: CandidateStage;
  /** The employee that the first hire made. */
  employeeId?: string;
  hiredAt?: string;
  application?: SubmittedApplication;
  screening?: { score: number; summary: string };
  createdAt?: string;
}
