/*
 * Supplies the home page with task counts, sorted by the same taskStanding rules as the dashboard.
 */
import { TriangleAlert } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import { serverTasks, tasks } from '../tasks/task-store.ts';
import { taskStanding } from './task-figures.ts';

export function figures(): HomeFigures {
  const { done, overdue, inProgress } = taskStanding(tasks.all, today());
  // Until the server's tasks are there, this passes on the empty data instead of a formatted '0',
  // so a count still loading is not mistaken for none.
  const count = (counted: unknown[]) => serverTasks.data && formatNumber(counted.length);
  return {
    headline: { label: lang('Total tasks', 'Jumla ya kazi'), value: count(tasks.all) },
    pill: {
      label: lang('overdue', 'zimechelewa'),
      value: count(overdue),
      icon: TriangleAlert,
      tone: overdue.length > 0 ? 'neg' : 'pos',
    },
    ticker: [
      { label: lang('In progress', 'Zinaendelea'), value: count(inProgress) },
      { label: lang('Completed', 'Zimekamilika'), value: count(done) },
    ],
  };
}
