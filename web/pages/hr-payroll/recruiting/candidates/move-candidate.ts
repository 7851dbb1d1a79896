import type { CandidateStage } from '#contract/recruiting/candidate.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { candidates } from '../recruiting-records.ts';
import { failed, STAGES } from '../recruiting-terms.ts';

/** Settles once the list shows the move, so that a dragged card does not jump back in between. */
export async function moveCandidate(candidateId: string, stage: CandidateStage): Promise<void> {
  const moved = await runRequest({
    request: () =>
      hrData.call('POST /hr-payroll/candidates/:candidateId/stage', { params: { candidateId }, body: { stage } }),
    success: ({ createdEmployee }) =>
      stage === 'hired' && createdEmployee
        ? lang('Hired → employee created', 'Ameajiriwa → mfanyakazi ameundwa')
        : lang('Moved to ', 'Amehamishiwa: ') + STAGES.label(stage),
    failure: failed(),
  });
  if (moved) await candidates.load();
}
