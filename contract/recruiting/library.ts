/*
 * Checks the three things that can be set up once and used for jobs: application forms, pipelines
 * of stages and scorecards of criteria. Each input schema needs at least one entry in its list,
 * and each record type is the schema's output plus an id. Pipelines and scorecards share the
 * properties in `reusable`, while a form has a status instead of a template flag.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalLongText, requiredLongText, wholeNumber } from '#contract/field-shapes.ts';
import { candidateStage } from './candidate.ts';

/**
 * Shared by the order of fields, the order of stages and the longest answer allowed.
 */
const position = v.optional(wholeNumber(0));

const formField = v.object({
  fieldId: requiredLongText,
  type: v.picklist([
    'short_text',
    'long_text',
    'email',
    'phone',
    'url',
    'number',
    'date',
    'select',
    'multiselect',
    'yes_no',
    'rating',
    'file',
    'consent',
    'section',
  ]),
  label: requiredLongText,
  required: v.optional(v.boolean()),
  order: position,
  placeholder: optionalLongText,
  helpText: optionalLongText,
  options: v.optional(v.array(requiredLongText)),
  accept: optionalLongText,
  maxLength: position,
});

export type FormField = v.InferOutput<typeof formField>;

/**
 * The ids go into a set, which drops repeats: `email`, `phone`, `email` gives a set of 2 against 3
 * fields, so the form is refused. A status that is left out becomes `draft`.
 */
export const applicationFormInput = v.object({
  title: requiredLongText,
  requisitionId: optionalLongText,
  status: v.optional(v.picklist(['draft', 'published']), 'draft'),
  fields: v.pipe(
    v.array(formField),
    v.nonEmpty(inBoth(['A form needs at least one field.', 'Fomu inahitaji angalau sehemu moja.'])),
    v.check(
      (fields) => new Set(fields.map(({ fieldId }) => fieldId)).size === fields.length,
      inBoth(['Two fields have the same id.', 'Sehemu mbili zina utambulisho mmoja.']),
    ),
  ),
});

export interface ApplicationForm extends v.InferOutput<typeof applicationFormInput> {
  formId: string;
  version?: number;
}

/**
 * Spread into both schemas below, so a change here alters pipelines and scorecards alike.
 */
const reusable = {
  name: requiredLongText,
  requisitionId: optionalLongText,
  isTemplate: v.optional(v.boolean(), false),
};

/**
 * The name is free, but each stage must map to one of the fixed candidate stages. Two stages of a
 * pipeline may map to the same one.
 */
const stage = v.object({
  name: requiredLongText,
  color: longText,
  sortOrder: position,
  canonicalStage: candidateStage,
  hiringManagerUserId: optionalLongText,
});

export const pipelineInput = v.object({
  ...reusable,
  description: optionalLongText,
  stages: v.pipe(v.array(stage), v.nonEmpty()),
});

export interface Pipeline extends v.InferOutput<typeof pipelineInput> {
  pipelineId: string;
}

/**
 * A weight may be a fraction or 0, but not negative. No total is enforced across the criteria.
 */
const criterion = v.object({
  label: requiredLongText,
  weight: v.pipe(v.number(), v.minValue(0)),
  description: optionalLongText,
});

export const scorecardInput = v.object({ ...reusable, criteria: v.pipe(v.array(criterion), v.nonEmpty()) });

export interface Scorecard extends v.InferOutput<typeof scorecardInput> {
  scorecardId: string;
}
