/*
 * Condenses the payroll and leave numbers of keyFigures into a headline, a pill and a two-item
 * ticker, and adds a prompt to create the first employee while there is none.
 */
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { seesWholeCompany } from '#core/session/whole-company.ts';
import { employees } from '#features/hr/people.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { keyFigures } from './key-figures.ts';

/** Payroll and leave are about employees. */
export function nextStep(): NextStep | undefined {
  // A list that is still loading gives undefined, which is not 0, so the prompt waits for a list
  // that has loaded empty.
  if (employees.data?.length !== 0 || !seesWholeCompany()) return undefined;
  return {
    text: lang(
      'Add your first employee to run payroll and record leave.',
      'Ongeza mfanyakazi wako wa kwanza ili uandae mishahara na kurekodi likizo.',
    ),
    label: lang('New employee', 'Mfanyakazi mpya'),
    run: () => runPageAction('openNewEmployeeModal'),
  };
}

export function figures(): HomeFigures {
  const { active, payroll, leave, runs } = keyFigures();
  return { headline: payroll, pill: { ...active, tone: 'info' }, ticker: [leave, runs], nextStep: nextStep() };
}
