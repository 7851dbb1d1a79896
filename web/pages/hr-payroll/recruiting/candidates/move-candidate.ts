import type { CandidateStage, HireReply } from '#contract/recruiting/candidate.ts';
import { lang } from '#core/language.ts';
import { hrApi } from '#features/hr/hr-api.ts';
import { employees } from '#features/hr/people.ts';
import { runRequest } from '#ui/run-request.ts';
import { candidates, recordPath, recruitingRecords } from '../recruiting-records.ts';
import { failed, STAGES } from '../recruiting-terms.ts';

/** Settles once the list shows the move, so that a dragged card does not jump back in between. */
export async function moveCandidate(candidateId: string, stage: CandidateStage): Promise<void> {
  const moved = await runRequest({
    request: () => hrApi.post<HireReply>(`${recordPath('candidates', candidateId)}/stage`, { stage }),
    success: ({ createdEmployee }) =>
      createdEmployee
        ? lang('Hired → employee created', 'Ameajiriwa → mfanyakazi ameundwa')
        : lang('Moved to ', 'Amehamishiwa: ') + STAGES.label(stage),
    failure: failed(),
    reload: stage === 'hired' ? [recruitingRecords, employees] : recruitingRecords,
  });
  if (moved) await candidates.load();
}
