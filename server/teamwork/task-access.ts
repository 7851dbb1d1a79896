import type { ModuleKey } from '#contract/company/module-keys.ts';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { TaskInput, TeamworkTask } from '#contract/teamwork/task.ts';
import { isInScope } from '#server/platform/company/branch-scope.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { projectRights } from './projects/project-access.ts';
import { tasks } from './tasks.ts';

/** By `sourceModule`. */
const RAISING_MODULES = new Map<string | undefined, ModuleKey>([
  [CAPTURE_MODULE, 'tra_vfd'],
  ['filing-pro', 'filing_pro'],
  ['attorneys', 'attorneys'],
  ['farm-manager', 'contract_farming'],
  ['expenses', 'accounting'],
  ['bills', 'accounting'],
]);

export const raisingModule = ({ sourceModule }: Pick<TaskInput, 'sourceModule'>) =>
  RAISING_MODULES.get(sourceModule) ?? 'teamwork';

type HiddenTasks = (context: TenantContext) => string[];

const hiders: HiddenTasks[] = [];

/** Lets a module keep some tasks from a member, even their own, as an ethical wall does. */
export function hideTasks(hiddenIds: HiddenTasks): void {
  hiders.push(hiddenIds);
}

/** Whether no module keeps a task from this member: `planned.filter(isShown(context))`. */
export function isShown(context: TenantContext): (task: Pick<TeamworkTask, 'taskId'>) => boolean {
  const hidden = new Set(hiders.flatMap((hiddenIds) => hiddenIds(context)));
  return ({ taskId }) => !hidden.has(taskId);
}

/** Teamwork's members work with all of the company's tasks, and another module's with those that it raised. */
export function taskAccess(context: MemberContext) {
  const { member, grant } = context;
  const inTeamwork = holdsModule(context, ['teamwork']);
  const rightsOn = projectRights(context);
  const shown = isShown(context);

  function manages(task: TeamworkTask): boolean {
    // A token of the employee portal, HR's or the employee's own, sees that member's tasks alone, whatever their role.
    if (grant.paths || !isInScope(member, task)) return false;
    if (task.projectId) return inTeamwork && rightsOn(task.projectId).includes('view_projects');
    return inTeamwork || holdsModule(context, [raisingModule(task)]);
  }

  const reaches = (task: TeamworkTask) => shown(task) && (task.assignedToUserId === member.userId || manages(task));

  return { manages, reaches };
}

export function reachableTask(context: MemberContext, taskId: string): TeamworkTask {
  const task = tasks.get(context, taskId);
  return taskAccess(context).reaches(task) ? task : refuseAsMissing('task');
}
