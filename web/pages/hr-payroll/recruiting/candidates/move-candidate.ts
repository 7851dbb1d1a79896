import type { CandidateStage } from '#contract/recruiting/candidate.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { candidates, offers } from '../recruiting-records.ts';
import { failed, STAGES } from '../recruiting-terms.ts';

/** The new employee's pay comes with the offer, so whoever hires ahead of the answer is reminded of it. */
function hiredText(candidateId: string): string {
  const awaits = offers.data?.some((offer) => offer.candidateId === candidateId && offer.status === 'sent');
  return awaits
    ? lang(
        'Hired → employee created. Accept their offer too, so that its pay is entered.',
        'Ameajiriwa → mfanyakazi ameundwa. Kubali pia ofa yake, ili mshahara wake uingizwe.',
      )
    : lang('Hired → employee created', 'Ameajiriwa → mfanyakazi ameundwa');
}

/** Settles once the list shows the move, so that a dragged card does not jump back in between. */
export async function moveCandidate(candidateId: string, stage: CandidateStage): Promise<void> {
  if (stage === 'hired') await offers.load();
  const moved = await runRequest({
    request: () =>
      hrData.call('POST /hr-payroll/candidates/:candidateId/stage', { params: { candidateId }, body: { stage } }),
    success: ({ createdEmployee }) =>
      stage === 'hired' && createdEmployee
        ? hiredText(candidateId)
        : lang('Moved to ', 'Amehamishiwa: ') + STAGES.label(stage),
    failure: failed(),
  });
  if (moved) await candidates.load();
}
