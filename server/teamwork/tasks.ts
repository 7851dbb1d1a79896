import type { SharedBooking } from '#contract/hr-payroll/leave.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const tasks = defineCollection<TeamworkTask, 'taskId'>({
  name: 'teamwork-tasks',
  module: 'teamwork',
  noun: 'task',
  idField: 'taskId',
});

/** The tasks that fall due between two days, as entries of the company's calendar. */
export function taskBookings(context: TenantContext, from: string, to: string): SharedBooking[] {
  return tasks
    .list(context)
    .filter(({ dueDate, status }) => dueDate && dueDate >= from && dueDate <= to && status !== 'cancelled')
    .map(({ taskId, title, dueDate, status }) => ({
      sourceId: taskId,
      kind: 'task',
      sourceModule: 'teamwork',
      title,
      status,
      startsAt: dueDate,
    }));
}
