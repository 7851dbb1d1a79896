import * as v from 'valibot';
import { taskInput, taskStatus, type TeamworkTask } from '#contract/teamwork/task.ts';
import { defineArea } from '#server/platform/area.ts';
import { members } from '#server/platform/company/members.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply, route } from '#server/platform/route.ts';
import { refuseAsMissing, type Changes } from '#server/platform/store/collection.ts';
import { tasks } from './tasks.ts';

/** A session that only looks through a member's portal sees that member's own tasks, whatever their role. */
function mayReach({ member, grant }: MemberContext, task: TeamworkTask): boolean {
  return task.assignedToUserId === member.userId || (isAdmin(member) && !grant.readOnly);
}

function change(context: MemberContext, taskId: string, changes: Changes<TeamworkTask>): TeamworkTask {
  if (!mayReach(context, tasks.get(context, taskId))) refuseAsMissing('task');
  return tasks.update(context, taskId, changes);
}

/** Open to every member, since the employee portal shows each their own tasks. */
export const tasksArea = defineArea({
  prefix: '/api/teamwork/tasks',
  routes: [
    route('GET /', (context) => ({
      tasks: tasks
        .list(context, { assignedToUserId: context.query.assignedToUserId })
        .filter((task) => mayReach(context, task)),
    })),

    route('POST /', { body: taskInput, admin: true }, (context) => {
      members.get(context, context.body.assignedToUserId);
      return reply(201, tasks.insert(context, { ...context.body, status: 'pending' }));
    }),

    route('PUT /:taskId', { body: v.object({ status: taskStatus }) }, (context) =>
      change(context, context.params.taskId, context.body),
    ),

    route('POST /:taskId/complete', (context) =>
      change(context, context.params.taskId, { status: 'completed', completedByUserId: context.userId }),
    ),
  ],
});
