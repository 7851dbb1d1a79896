/*
 * Serves HR's stored application forms, pipelines and scorecards as collection routes, and adds
 * three POST routes that have a language model draft such a record from a job title. On a
 * collection route the checked body passes through a prepare hook, where one is given, before it
 * is stored. The generation routes only hand the checked body and a drafting rule to askModel and
 * return its answer; keeping a draft takes a separate save through the collection routes.
 */
import { isDeepStrictEqual } from 'node:util';
import * as v from 'valibot';
import { longText, requiredLongText } from '#contract/field-shapes.ts';
import { applicationFormInput, pipelineInput, scorecardInput } from '#contract/recruiting/library.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { askModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { draftForm, draftPipeline, draftScorecard } from './ai-rules.ts';
import { applicationForms, pipelines, scorecards } from './records.ts';

export const libraryArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(applicationForms, {
      path: '/hr-payroll/application-forms',
      listKey: 'forms',
      omit: ['delete'],
      body: applicationFormInput,
      // A new form has no previous record, so it counts from 0 and starts at version 1. Saving
      // version 3 with deeply equal fields keeps 3, while adding, rewording or reordering a
      // question gives 4. A new title alone changes nothing.
      prepare(_context, input, previous) {
        const version = previous?.version ?? 0;
        return { ...input, version: isDeepStrictEqual(previous?.fields, input.fields) ? version : version + 1 };
      },
    }),
    serveCollection(pipelines, {
      path: '/hr-payroll/pipelines',
      listKey: 'pipelines',
      filters: ['isTemplate'],
      omit: ['delete'],
      body: pipelineInput,
      // A template belongs to no single job, so a requisitionId sent along with one is dropped.
      prepare: (_context, input) => ({ ...input, requisitionId: input.isTemplate ? undefined : input.requisitionId }),
    }),
    serveCollection(scorecards, {
      path: '/hr-payroll/scorecards',
      listKey: 'scorecards',
      omit: ['delete'],
      body: scorecardInput,
    }),
  ],
});

const jobTitle = requiredLongText;

export const generationArea = defineArea({
  modules: HR_AREA.modules,
  routes: [
    serve(
      'POST /ai-agent/recruiting/generate-pipeline',
      { body: v.object({ jobTitle, employmentType: longText }) },
      (context) => askModel(context, context.body, draftPipeline),
    ),
    serve('POST /ai-agent/recruiting/generate-scorecard', { body: v.object({ jobTitle }) }, (context) =>
      askModel(context, context.body, draftScorecard),
    ),
    serve(
      'POST /ai-agent/recruiting/generate-form',
      { body: v.object({ jobTitle, requirements: v.array(longText) }) },
      (context) => askModel(context, context.body, draftForm),
    ),
  ],
});
