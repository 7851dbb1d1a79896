import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { mirrored } from '../tasks/device-copy.ts';
import type { LocalTask } from '../tasks/local-task.ts';
import { findTask, logActivity } from '../tasks/task-store.ts';
import { myAssigneeId } from '../tasks/team.ts';
import type { TimeEntry } from './time-rules.ts';

export const timeEntries = mirrored<TimeEntry[]>('time', []);

/** The member's own. An entry that names nobody goes with its task, as far as that is somebody's. */
export const ownEntries = partOf(timeEntries, (all) =>
  all.filter(({ userId, taskId }) => {
    if (userId) return userId === actingUserId();
    const assignee = findTask(taskId)?.assignee;
    return !assignee || assignee === myAssigneeId();
  }),
);

/** Logging again under the same id, as after a lost reply, replaces the entry. */
export async function logTime(
  task: LocalTask,
  logged: Pick<TimeEntry, 'id' | 'hours' | 'date' | 'description'>,
): Promise<Result> {
  const entry = {
    ...logged,
    taskId: task.id,
    taskTitle: task.title,
    project: task.project,
    createdAt: new Date().toISOString(),
    userId: actingUserId(),
  };
  const result = await timeEntries.change((all) => [...all.filter(({ id }) => id !== entry.id), entry]);
  if (result.ok)
    logActivity(
      'create',
      lang(`Logged ${entry.hours}h for ${task.title}`, `Saa ${entry.hours} zimerekodiwa kwa ${task.title}`),
    );
  return result;
}
