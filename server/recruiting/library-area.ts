import { isDeepStrictEqual } from 'node:util';
import { applicationFormInput, pipelineInput, scorecardInput } from '#contract/recruiting/library.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { route } from '#server/platform/route.ts';
import { applicationForms, pipelines, scorecards } from './records.ts';

export const libraryArea = defineArea({
  ...HR_AREA,
  routes: [
    collectionRoutes(applicationForms, {
      path: '/application-forms',
      listKey: 'forms',
      omit: ['delete'],
      body: applicationFormInput,
      prepare(_context, input, previous) {
        const version = previous?.version ?? 0;
        return { ...input, version: isDeepStrictEqual(previous?.fields, input.fields) ? version : version + 1 };
      },
    }),
    collectionRoutes(pipelines, {
      path: '/pipelines',
      listKey: 'pipelines',
      filters: ['isTemplate'],
      omit: ['delete'],
      body: pipelineInput,
      prepare: (_context, input) => ({ ...input, requisitionId: input.isTemplate ? undefined : input.requisitionId }),
    }),
    collectionRoutes(scorecards, {
      path: '/scorecards',
      listKey: 'scorecards',
      omit: ['delete'],
      body: scorecardInput,
    }),
  ],
});

export const generationArea = defineArea({
  ...HR_AREA,
  prefix: '/api/ai-agent/recruiting',
  routes: ['pipeline', 'scorecard', 'form'].map((kind) =>
    route(`POST /generate-${kind}`, () => refuseAsNotConfigured('An AI model')),
  ),
});
