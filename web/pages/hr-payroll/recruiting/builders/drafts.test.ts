/*
 * Checks how drafts of forms, pipelines and scorecards fill the gaps in generated items and tidy
 * what is saved.
 */
import { expect, test } from 'vitest';
import { savedFields, withGeneratedFields } from './form-draft.ts';
import { defaultPipeline, pipelineBody, stageDraft } from './pipeline-draft.ts';
import { criterionDraft } from './scorecard-draft.ts';

test('generated questions repeat no standard one, and the consent stays last', () => {
  const fields = withGeneratedFields([{ label: 'EMAIL' }, { label: 'Notice period', type: 'slider' }]);
  // EMAIL matches a standard question despite its case and is dropped, so one new question joins
  // the six standard ones.
  expect(fields).toHaveLength(7);
  expect(fields.slice(-2)).toMatchObject([{ label: 'Notice period', type: 'short_text' }, { fieldId: 'consent' }]);
});

test('a generated stage or criterion is completed where it is lacking', () => {
  // The index counts from 0, so 1 gives Stage 2. An unknown stage becomes screening.
  expect(stageDraft({ canonicalStage: 'lunch' }, 1)).toMatchObject({ name: 'Stage 2', canonicalStage: 'screening' });
  // A weight that arrives as text is not converted: '40' counts as 0.
  expect(criterionDraft({ weight: '40' })).toEqual({ label: 'Criterion', weight: 0, description: '' });
});

test('a template belongs to no job', () => {
  const template = { ...defaultPipeline(), saveAsTemplate: true };
  expect(pipelineBody(template, 'Cook', 'job-1')).toMatchObject({ name: 'Cook pipeline', requisitionId: undefined });
});

// Options are trimmed before they are compared, so ' Yes, now ' and 'Yes, now' become one. If
// nothing but blanks is left, a single option stands in.
test.each([
  [
    [' Yes, now ', '', 'Yes, now', 'Later'],
    ['Yes, now', 'Later'],
  ],
  [[''], ['Option 1']],
])('the options %j are saved as %j', (options, saved) => {
  expect(savedFields([{ fieldId: 'start', type: 'select', label: 'Start', options }])[0]?.options).toEqual(saved);
});
