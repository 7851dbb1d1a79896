/*
 * Joins three sources into the one list of tasks that pages read: what the server lists, the
 * details kept under the same task id, and the names of teammates and projects. `state` is
 * computed, so a change in a source it has read builds the whole list anew, and `tasks` and
 * `findTask` read from it. Task groups and the activity log are kept apart from that list and do
 * not flow into it.
 */
import { computed } from '@preact/signals';
import { projectName } from '#contract/teamwork/project-name.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { follow } from '#core/requests/changes.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import type { ResourceState } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { memberJson } from '#core/storage/tenant-storage.ts';
import { projects } from '../projects/project-data.ts';
import { mirrored, withDeviceCopy } from './device-copy.ts';
import { fileCount, type LocalTask, type TaskDetails, toLocalTask } from './local-task.ts';
import { team } from './team.ts';

export const serverTasks = withDeviceCopy<ListedTask[]>(
  'tasks',
  async () => mapResult(await companyData.call('GET /teamwork/tasks'), (reply) => rowsOf(reply, 'tasks')),
  (listed) => listed.map((task) => ({ ...task, attachments: fileCount(task) })),
);
follow(serverTasks.pulled, '/teamwork/tasks');

/** By task id. */
export const taskDetails = mirrored<Record<string, TaskDetails>>('taskdetails', {});

/** A colour label for tasks, which name it in their `project`. It is not a project of the projects mode. */
export interface TaskGroup {
  id: string;
  name: string;
  description: string;
  status: 'active' | 'on-hold' | 'completed' | 'archived';
  color: string;
  deadline: string;
  members: string[];
  createdAt: string;
  updatedAt?: string;
}

export const taskGroups = mirrored<TaskGroup[]>('projects', []);

const state = computed((): ResourceState<LocalTask[]> => {
  const details = taskDetails.data;
  // Each teammate is entered under both the employee's id and the login's, as a task may name its
  // holder by either: one with id e1 and userId u7 is found under e1 and u7. Until the team has
  // loaded the map is empty, and tasks are listed without their holder.
  const holders = new Map(
    (team.data ?? []).flatMap((one) => [one.id, one.userId ?? one.id].map((id) => [id, one] as const)),
  );
  const plans = new Map(projects.value.map((project) => [project.projectId, projectName(project)]));
  const listed = serverTasks.state.value;
  if (listed.status !== 'loaded') return listed;
  const local = listed.data.map((task) =>
    toLocalTask(
      task,
      details?.[task.taskId],
      holders.get(task.assignedToUserId ?? ''),
      plans.get(task.projectId ?? ''),
    ),
  );
  // Newest first holds only as long as the server lists the oldest first. `map` has made a new
  // array, so reversing it in place leaves the server's list alone.
  return { status: 'loaded', data: local.reverse() };
});

/** Every task that the member may see, newest first. */
export const tasks = {
  state,
  reload: () => Promise.all([serverTasks.reload(), taskDetails.reload()]),
  get all(): LocalTask[] {
    return state.value.status === 'loaded' ? state.value.data : [];
  },
};

/**
 * Undefined can also mean that the list has not loaded, since `all` is empty until then.
 */
export const findTask = (id: string) => tasks.all.find((task) => task.id === id);

export interface Activity {
  kind: 'create' | 'update' | 'delete' | 'complete';
  text: string;
  at: string;
}

const MOST_ACTIVITY = 50;

/** What was done on this device, latest first. */
export const activityLog = memberJson<Activity[]>('vexla-tw-activity-');

export function logActivity(kind: Activity['kind'], text: string): void {
  // The new entry goes in front before the cut, so the oldest drops out: with 50 held, the next
  // one pushes out the last.
  activityLog.write(
    [{ kind, text, at: new Date().toISOString() }, ...(activityLog.read() ?? [])].slice(0, MOST_ACTIVITY),
  );
}
