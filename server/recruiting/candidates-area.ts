import * as v from 'valibot';
import { candidateInput, candidateStage } from '#contract/recruiting/candidate.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { defineArea } from '#server/platform/area.ts';
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { fileReply } from '#server/platform/files.ts';
import { route } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { activityOf, noteActivity } from './activity.ts';
import { moveCandidate, newCandidateFields } from './hiring.ts';
import { candidates, requisitions } from './records.ts';

export const candidatesArea = defineArea({
  ...HR_AREA,
  routes: [
    collectionRoutes(candidates, {
      path: '/candidates',
      listKey: 'candidates',
      filters: ['requisitionId'],
      omit: ['delete'],
      body: candidateInput,
      prepare(context, input, previous) {
        if (previous) return { ...previous, ...input, requisitionId: previous.requisitionId };
        requisitions.get(context, input.requisitionId);
        return { ...input, ...newCandidateFields() };
      },
      present: (context, candidate) => ({
        ...candidate,
        requisitionTitle: requisitions.find(context, candidate.requisitionId)?.title,
      }),
      afterSave(context, candidate, previous) {
        if (!previous) noteActivity(context, candidate, 'candidate_added', `${candidate.fullName} was added`);
      },
    }),

    route('GET /candidates/:id/activity', (context) => activityOf(context, candidates.get(context, context.params.id))),

    route('GET /candidates/:id/files/:fileName', (context) => {
      const { id, fileName } = context.params;
      const isTheirs = candidates.get(context, id).application?.files.some((file) => file.fileName === fileName);
      return isTheirs ? fileReply(context, fileName) : refuseAsMissing('file');
    }),

    route('POST /candidates/:id/stage', { body: v.object({ stage: candidateStage }) }, (context) => ({
      ok: true,
      ...moveCandidate(context, candidates.get(context, context.params.id), context.body.stage),
    })),

    route('POST /candidates/:id/screen', () => refuseAsNotConfigured('AI screening')),
  ],
});
