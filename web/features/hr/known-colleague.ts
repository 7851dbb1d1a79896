import type { Employee } from '#contract/hr-payroll/employee.ts';
import { hasSameWords } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { isSentBefore } from '#core/saves/save.ts';
import { askSamePerson } from '../namesakes/ask-same-person.ts';
import { employees, isActive, jobAndNumber } from './people.ts';

export const isEmployedText = ({ fullName }: Employee) =>
  lang(`${fullName} is on the payroll already.`, `${fullName} tayari yupo kwenye mishahara.`);

/** Whoever is entered twice is paid twice: answers the employee of this name, if that is the same person. */
export async function knownColleague(fullName: string): Promise<Employee | undefined> {
  if (isSentBefore()) return undefined;
  const staff = await employees.load();
  const namesakes = staff.ok ? staff.data.filter((one) => isActive(one) && hasSameWords(one.fullName, fullName)) : [];
  for (const one of namesakes)
    // oxlint-disable-next-line no-await-in-loop -- one question after the other
    if (await askSamePerson(one.fullName, jobAndNumber(one), one.phone)) return one;
  return undefined;
}
