import * as v from 'valibot';
import { optionalText, requiredText, text } from '#contract/hr-payroll/input-fields.ts';
import { wholeNumber } from '../field-shapes.ts';
import { candidateStage } from './candidate.ts';

const position = v.optional(wholeNumber(0));

const formField = v.object({
  fieldId: requiredText,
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
  label: requiredText,
  required: v.optional(v.boolean()),
  order: position,
  placeholder: optionalText,
  helpText: optionalText,
  options: v.optional(v.array(requiredText)),
  accept: optionalText,
  maxLength: position,
});

export type FormField = v.InferOutput<typeof formField>;

export const applicationFormInput = v.object({
  title: requiredText,
  requisitionId: optionalText,
  status: v.optional(v.picklist(['draft', 'published']), 'draft'),
  fields: v.pipe(
    v.array(formField),
    v.nonEmpty('A form needs at least one field.'),
    v.check(
      (fields) => new Set(fields.map(({ fieldId }) => fieldId)).size === fields.length,
      'Two fields have the same id.',
    ),
  ),
});

export interface ApplicationForm extends v.InferOutput<typeof applicationFormInput> {
  formId: string;
  version?: number;
}

const reusable = { name: requiredText, requisitionId: optionalText, isTemplate: v.optional(v.boolean(), false) };

const stage = v.object({
  name: requiredText,
  color: text,
  sortOrder: position,
  canonicalStage: candidateStage,
  hiringManagerUserId: optionalText,
});

export const pipelineInput = v.object({
  ...reusable,
  description: optionalText,
  stages: v.pipe(v.array(stage), v.nonEmpty()),
});

export interface Pipeline extends v.InferOutput<typeof pipelineInput> {
  pipelineId: string;
}

const criterion = v.object({
  label: requiredText,
  weight: v.pipe(v.number(), v.minValue(0)),
  description: optionalText,
});

export const scorecardInput = v.object({ ...reusable, criteria: v.pipe(v.array(criterion), v.nonEmpty()) });

export interface Scorecard extends v.InferOutput<typeof scorecardInput> {
  scorecardId: string;
}
