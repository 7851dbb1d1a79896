/*
 * Serves HR's routes for the candidates of a job: adding and editing them, their history and
 * files, moves between stages, and screening. A move is handed to `moveCandidate`, which also
 * recounts the job's hires and may create an employee; writing the stage directly would skip both.
 * Additions, moves and screenings each leave an entry in the history.
 */
import * as v from 'valibot';
import { candidateInput, candidateStage } from '#contract/recruiting/candidate.ts';
import { HR_AREA } from '#server/hr-payroll/hr-access.ts';
import { askModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { fileReply } from '#server/platform/files.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { activityOf, noteActivity } from './activity.ts';
import { screenCandidate } from './ai-rules.ts';
import { moveCandidate, newCandidateFields } from './hiring.ts';
import { candidates, requisitions } from './records.ts';

export const candidatesArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(candidates, {
      path: '/hr-payroll/candidates',
      listKey: 'candidates',
      filters: ['requisitionId'],
      omit: ['delete'],
      body: candidateInput,
      prepare(context, input, previous) {
        // An edit cannot move a candidate to another job: the earlier `requisitionId` is put back
        // last, over whatever the input says. Hire counts and history are kept per job and would
        // no longer agree.
        if (previous) return { ...previous, ...input, requisitionId: previous.requisitionId };
        // The result is not used; the call is here to check that the job exists in this company
        // before a candidate is added to it.
        requisitions.get(context, input.requisitionId);
        // The new fields come last, so the fresh id and the stage 'applied' win over anything of
        // the same name in the input.
        return { ...input, ...newCandidateFields() };
      },
      // The title is looked up for each reply and not stored with the candidate, so a renamed job
      // shows its new title.
      present: (context, candidate) => ({
        ...candidate,
        requisitionTitle: requisitions.find(context, candidate.requisitionId)?.title,
      }),
      afterSave(context, candidate, previous) {
        const { fullName } = candidate;
        if (!previous) {
          noteActivity(context, candidate, 'candidate_added', [`${fullName} was added`, `${fullName} ameongezwa`]);
        }
      },
    }),

    serve('GET /hr-payroll/candidates/:candidateId/activity', (context) =>
      activityOf(context, candidates.get(context, context.params.candidateId)),
    ),

    serve('GET /hr-payroll/candidates/:candidateId/files/:fileName', (context) => {
      const { candidateId, fileName } = context.params;
      // The file name comes from the address, so it must be among this candidate's own application
      // files before it is served. A candidate without an application gets the same refusal as a
      // wrong name.
      const isTheirs = candidates
        .get(context, candidateId)
        .application?.files.some((file) => file.fileName === fileName);
      return isTheirs ? fileReply(context, fileName) : refuseAsMissing('file');
    }),

    serve(
      'POST /hr-payroll/candidates/:candidateId/stage',
      { body: v.object({ stage: candidateStage }) },
      (context) => ({
        ok: true,
        ...moveCandidate(context, candidates.get(context, context.params.candidateId), context.body.stage),
      }),
    ),

    serve('POST /hr-payroll/candidates/:candidateId/screen', (context) => {
      const candidate = candidates.get(context, context.params.candidateId);
      const prompt = { candidate, job: requisitions.get(context, candidate.requisitionId) };
      const { score, summary, sandboxNote } = askModel(context, prompt, screenCandidate);
      // The note from the sandbox is stored inside the summary, so it stays with the result
      // wherever that is shown.
      const screening = { score, summary: `${summary} ${sandboxNote}` };
      noteActivity(context, candidate, 'candidate_screened', [
        `${candidate.fullName} was screened by AI`,
        `${candidate.fullName} amechujwa na AI`,
      ]);
      return candidates.update(context, candidate.candidateId, { screening });
    }),
  ],
});
