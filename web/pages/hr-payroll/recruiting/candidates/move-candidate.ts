import type { Employee } from '#contract/hr-payroll/employee.ts';
import type { CandidateStage } from '#contract/recruiting/candidate.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { employees, findEmployee, isActive } from '#features/hr/people.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { candidates, findCandidate, offers } from '../recruiting-records.ts';
import { failed, setActiveText, STAGES } from '../recruiting-terms.ts';
import { tellColleague } from './tell-colleague.ts';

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

/** What recruiting leaves to HR: the pay of a colleague who gets another post, and whoever does not start after all. */
function movedText(stage: CandidateStage, employee: Employee | undefined, isStillPaid: boolean): string {
  const moved = lang('Moved to ', 'Amehamishiwa: ') + STAGES.label(stage);
  if (stage === 'hired' && employee && !isActive(employee)) return `${moved}. ${setActiveText()}.`;
  if (stage === 'hired')
    return `${moved}. ${lang(
      'If their pay changes, enter it on the employee.',
      'Kama mshahara wake unabadilika, uweke kwenye taarifa za mfanyakazi.',
    )}`;
  if (!isStillPaid) return moved;
  return `${moved}. ${lang(
    'Payroll still pays them. If they never started work, delete the employee. If they have left, set the status to “Terminated”.',
    'Bado analipwa mshahara. Kama hakuwahi kuanza kazi, futa mfanyakazi. Kama ameondoka, weka hali “Ameacha kazi”.',
  )}`;
}

/** Settles once the list shows the move, so that a dragged card does not jump back in between. */
export async function moveCandidate(candidateId: string, stage: CandidateStage): Promise<void> {
  const before = findCandidate(candidateId);
  const wasHired = before?.stage === 'hired';
  if (stage === 'hired') await offers.load();
  if (wasHired || stage === 'hired') await employees.load();
  const employee = findEmployee(before?.employeeId);
  const isDeleted = employees.data !== undefined && before?.employeeId && !employee;
  const moved = await runRequest({
    request: () =>
      hrData.call('POST /hr-payroll/candidates/:candidateId/stage', { params: { candidateId }, body: { stage } }),
    success: ({ createdEmployee }) =>
      stage === 'hired' && createdEmployee
        ? hiredText(candidateId)
        : movedText(stage, employee, wasHired && !isDeleted && (!employee || isActive(employee))),
    failure: failed(),
  });
  if (moved) await candidates.load();
  if (moved && stage === 'hired') await tellColleague(candidateId, before?.employeeId);
}
