import { isSameName } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { employees, findEmployee, jobAndNumber } from '#features/hr/people.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { candidates, findCandidate } from '../recruiting-records.ts';

/**
 * A hire is linked to whoever works here under a like name and the same e-mail address or phone number. Two people of one
 * family may share both, and only a person can know. `formerId` is the employee that the candidate had before.
 */
export async function tellColleague(candidateId: string, formerId: string | undefined): Promise<void> {
  await Promise.all([candidates.load(), employees.load()]);
  const { employeeId, fullName = '' } = findCandidate(candidateId) ?? {};
  const colleague = findEmployee(employeeId);
  if (!colleague || employeeId === formerId || isSameName(colleague.fullName, fullName)) return;
  const known = dotted(colleague.fullName, jobAndNumber(colleague));
  await vxAlert(
    lang(
      `${fullName} was taken for your employee “${known}”, who has a similar name and the same e-mail address or phone number. If they are two people, add ${fullName} in HR with “Add Employee”, or payroll will never pay them.`,
      `${fullName} amechukuliwa kuwa mfanyakazi wako “${known}”, mwenye jina linalofanana na barua pepe au namba ya simu hiyo hiyo. Kama ni watu wawili, mweke ${fullName} kwenye HR kwa “Ongeza Mfanyakazi”, la sivyo hatalipwa mshahara kamwe.`,
    ),
  );
}
