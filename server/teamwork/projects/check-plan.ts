/*
 * Checks one task's dates, then follows its parents and its predecessors in two separate walks
 * through the stored tasks, refusing at the first fault it meets.
 */
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { tasks } from '../tasks.ts';

type Links = (task: TeamworkTask) => string[];

const parentOf: Links = ({ parentTaskId }) => (parentTaskId ? [parentTaskId] : []);
const predecessorsOf: Links = ({ predecessorIds = [] }) => predecessorIds;

/** Refuses a stored task whose dates run backwards, or whose links leave its project or lead back to it. */
export function checkPlan(context: TenantContext, task: TeamworkTask): void {
  const { startDate, dueDate, projectId } = task;
  if (startDate && dueDate && dueDate < startDate)
    refuse(400, 'invalid_dates', ['A task cannot be due before it starts.', 'Kazi haiwezi kuisha kabla haijaanza.']);

  for (const linksOf of [parentOf, predecessorsOf]) {
    // The loop also visits ids added while it runs, each once, so it ends even on a ring
    // elsewhere. If A follows B and B follows A, starting at A reaches B, then A, and refuses.
    const reached = new Set(linksOf(task));
    for (const taskId of reached) {
      if (taskId === task.taskId)
        refuse(400, 'circular_link', [
          'A task cannot come under, or after, itself.',
          'Kazi haiwezi kuwa chini yake yenyewe, wala kujifuata.',
        ]);
      const linked = tasks.find(context, taskId);
      // A task without a project can therefore have no links at all.
      if (!projectId || linked?.projectId !== projectId)
        refuse(400, 'invalid_link', ['Link only tasks of the same project.', 'Unganisha kazi za mradi mmoja pekee.']);
      for (const further of linksOf(linked)) reached.add(further);
    }
  }
}
