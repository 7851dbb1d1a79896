import * as v from 'valibot';
import { CAPTURE_MODULE, MOST_CAPTURE_BYTES } from '#contract/fiscal/capture.ts';
import {
  type TaskAttachment,
  taskAttachment,
  taskInput,
  taskStatus,
  type TeamworkTask,
} from '#contract/teamwork/task.ts';
import { fetchPortalReceipt, recordCapturedReceipt } from '#server/fiscal/capture-tasks.ts';
import { defineArea } from '#server/platform/area.ts';
import { inView, isInScope } from '#server/platform/company/branch-scope.ts';
import { members } from '#server/platform/company/members.ts';
import { holdsModule, isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply, route } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { tasks } from './tasks.ts';

type OneTask = MemberContext & { params: { taskId: string } };

const portalLookUp = v.object({ verificationCode: v.pipe(v.string(), v.trim(), v.toUpperCase()), time: v.string() });

const isCapture = (task: TeamworkTask) => task.sourceModule === CAPTURE_MODULE && Boolean(task.sourceEntityId);

/** A session that only looks through a member's portal sees that member's own tasks, whatever their role. */
function mayReach(context: MemberContext, task: TeamworkTask): boolean {
  const { member, grant } = context;
  if (task.assignedToUserId === member.userId) return true;
  if (grant.readOnly) return false;
  return isAdmin(member) || (isCapture(task) && holdsModule(context, [CAPTURE_MODULE]) && isInScope(member, task));
}

function named(context: OneTask): TeamworkTask {
  const task = tasks.get(context, context.params.taskId);
  return mayReach(context, task) ? task : refuseAsMissing('task');
}

function complete(context: OneTask): TeamworkTask {
  const task = named(context);
  if (task.status === 'completed') return task;
  if (isCapture(task)) recordCapturedReceipt(context, task);
  const completedAt = new Date().toISOString();
  return tasks.update(context, task.taskId, { status: 'completed', completedAt, completedByUserId: context.userId });
}

function changeStatus(context: OneTask, status: TeamworkTask['status']): TeamworkTask {
  if (status === 'completed') return complete(context);
  const task = named(context);
  if (isCapture(task) && task.status === 'completed') refuse(409, 'task_closed', 'This receipt is recorded already.');
  return tasks.update(context, task.taskId, { status });
}

/** The newest comes first, so that a corrected file is the one that is shown and sent. */
function attach(context: OneTask, attachment: TaskAttachment) {
  const { taskId, attachments = [] } = named(context);
  if (Buffer.byteLength(attachment.fileData, 'base64') > MOST_CAPTURE_BYTES) {
    refuse(413, 'file_too_large', 'The file is larger than 7 MB.');
  }
  tasks.update(context, taskId, { attachments: [attachment, ...attachments] });
  return { ok: true };
}

/** Open to every member, since the employee portal shows each their own tasks. */
export const tasksArea = defineArea({
  prefix: '/api/teamwork/tasks',
  modules: 'any-member',
  routes: [
    route('GET /', (context) => {
      const { assignedToUserId, sourceModule, sourceEntityId } = context.query;
      const listed = inView(context, tasks.list(context, { assignedToUserId, sourceModule, sourceEntityId }));
      return { tasks: listed.filter((task) => mayReach(context, task)) };
    }),

    route('POST /', { body: taskInput, admin: true }, (context) => {
      members.get(context, context.body.assignedToUserId);
      return reply(201, tasks.insert(context, { ...context.body, status: 'pending' }));
    }),

    route('PUT /:taskId', { body: v.object({ status: taskStatus }) }, (context) =>
      changeStatus(context, context.body.status),
    ),

    route('POST /:taskId/complete', complete),

    route('POST /:taskId/attachments', { body: taskAttachment }, (context) => attach(context, context.body)),

    route('POST /:taskId/fetch-tra-receipt', { body: portalLookUp }, (context) =>
      attach(context, fetchPortalReceipt(context, named(context), context.body)),
    ),
  ],
});
