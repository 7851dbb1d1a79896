import { isDeepStrictEqual } from 'node:util';
import { applicationFormInput, pipelineInput, scorecardInput } from '#contract/recruiting/library.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { applicationForms, pipelines, scorecards } from './records.ts';

export const libraryArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(applicationForms, {
      path: '/hr-payroll/application-forms',
      listKey: 'forms',
      omit: ['delete'],
      body: applicationFormInput,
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

const refuseToGenerate = () => refuseAsNotConfigured('An AI model');

export const generationArea = defineArea({
  modules: HR_AREA.modules,
  routes: [
    serve('POST /ai-agent/recruiting/generate-pipeline', refuseToGenerate),
    serve('POST /ai-agent/recruiting/generate-scorecard', refuseToGenerate),
    serve('POST /ai-agent/recruiting/generate-form', refuseToGenerate),
  ],
});
