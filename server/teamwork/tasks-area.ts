/*
 * Serves the routes for tasks, their attachments, farm notices and the shared calendar. The area
 * is open to any member, so the routes narrow access themselves: `named` needs a task within
 * reach, `movable` needs its assignee or a manager, and `managed` needs a manager who may also
 * edit the plan of its project. Once a task has passed, the writing is left to the functions of
 * `task-writes.ts`.
 */
import * as v from 'valibot';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import { actionNotice, taskAttachment, taskChanges, taskInput, type TeamworkTask } from '#contract/teamwork/task.ts';
import { fetchPortalReceipt } from '#server/fiscal/capture-tasks.ts';
import { openCaptureTasks } from '#server/fiscal/receipt-index.ts';
import { tasksByDay } from '#server/fiscal/receipt-sums.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditChange } from '#server/platform/audit.ts';
import { inView } from '#server/platform/company/branch-scope.ts';
import { holdsModule, requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { openProject } from './projects/project-access.ts';
import { sharedBookings } from './shared-bookings.ts';
import { raisingModule, reachableTask, taskAccess } from './task-access.ts';
import { taskContext } from './task-context.ts';
import { attachFile, changeTask, createTask, deleteTask, keepFarmTask, moveTask } from './task-writes.ts';
import { tasks } from './tasks.ts';

type OneTask = MemberContext & { params: { taskId: string } };

/**
 * The code is trimmed and put in capitals, so ` ab12 ` is looked up as `AB12`. The time is passed
 * on as typed.
 */
const portalLookUp = v.object({ verificationCode: v.pipe(v.string(), v.trim(), v.toUpperCase()), time: v.string() });

/**
 * A task out of reach is refused as missing, so the answer does not give away that it exists.
 */
const named = (context: OneTask) => reachableTask(context, context.params.taskId);

/** Being given a task is enough to move it on, but not to rewrite or delete it. */
function managed(context: OneTask): TeamworkTask {
  // The refusals go from missing, to not permitted, to the project's own right, so a member who
  // sees the task learns that its status is what they may change.
  const task = named(context);
  if (!taskAccess(context).manages(task))
    refuse(403, 'permission_denied', [
      'You can only change the status of this task.',
      'Kwenye kazi hii unaweza kubadilisha hali tu.',
    ]);
  if (task.projectId) openProject(context, task.projectId, 'edit_plan');
  return task;
}

/** A project's plan is its planners' to move on, besides the person whose task it is. */
function movable(context: OneTask): TeamworkTask {
  const task = named(context);
  // The assignee passes without any right on the project, and anyone else must meet the full test
  // of `managed`.
  return task.assignedToUserId === context.userId ? task : managed(context);
}

/**
 * Replaces the attachments with their number, which keeps the file contents out of the answer: two
 * files give 2, none give 0.
 */
const withFileCount = (task: TeamworkTask) => ({ ...task, attachments: task.attachments?.length ?? 0 });

/** Open to every member, since the employee portal shows each their own tasks. */
export const tasksArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /teamwork/tasks', (context) => {
      const { assignedToUserId, sourceModule, sourceEntityId, open, summed } = context.query;
      // Sums by day leave before the filters below are applied, hence the module test. A member
      // who fails it gets the ordinary list instead.
      if (summed && sourceModule === CAPTURE_MODULE && holdsModule(context, ['tra_vfd', 'teamwork']))
        return { tasks: tasksByDay(context) };
      // `open` has an effect for captured receipts alone, and there the assignee and source id of
      // the query are not used.
      const found =
        open && sourceModule === CAPTURE_MODULE
          ? openCaptureTasks(context)
          : tasks.list(context, { assignedToUserId, sourceModule, sourceEntityId });
      const listed = inView(context, found);
      // Branch scope is applied first and the member's reach second, and a task must pass both to
      // be listed.
      const reached = listed.filter(taskAccess(context).reaches);
      // A list for one source module keeps its attachments whole, while the general list carries
      // just their count.
      return { tasks: sourceModule ? reached : reached.map(withFileCount) };
    }),

    serve('POST /teamwork/tasks', { body: taskInput }, (context) => {
      const { body } = context;
      // A project task raised by `bills` needs both Teamwork and Accounting. Without a project the
      // same task needs Accounting alone.
      requireModule(context, [body.projectId ? 'teamwork' : raisingModule(body)]);
      if (body.sourceModule) requireModule(context, [raisingModule(body)]);
      if (body.projectId) openProject(context, body.projectId, 'edit_plan');
      return reply(201, auditChange(context, tasks, 'created', createTask(context, body)));
    }),

    serve('GET /teamwork/tasks/:taskId', named),

    serve('PUT /teamwork/tasks/:taskId', { body: taskChanges }, (context) => {
      // A body with just `status` is a move, and adding a title makes it a rewrite that needs
      // `managed`. An empty body counts as a move as well.
      const onlyMoves = Object.keys(context.body).every((field) => field === 'status');
      const { taskId } = onlyMoves ? movable(context) : managed(context);
      return withFileCount(auditChange(context, tasks, 'updated', changeTask(context, taskId, context.body)));
    }),

    serve('DELETE /teamwork/tasks/:taskId', (context) => {
      // The innermost call runs first: the right is checked, then the deletion is audited while
      // the task is still stored, and then it is removed.
      deleteTask(context, auditChange(context, tasks, 'deleted', managed(context)));
      return { ok: true };
    }),

    serve('POST /teamwork/tasks/:taskId/complete', (context) =>
      withFileCount(auditChange(context, tasks, 'completed', moveTask(context, movable(context), 'completed'))),
    ),

    serve('POST /teamwork/tasks/:taskId/attachments', { body: taskAttachment }, (context) =>
      attachFile(context, named(context), context.body),
    ),

    serve('POST /teamwork/tasks/:taskId/fetch-tra-receipt', { body: portalLookUp }, (context) => {
      const task = named(context);
      // The fetched receipt is attached like an upload, so the same size limit applies and it
      // becomes the newest file.
      return attachFile(context, task, fetchPortalReceipt(context, task, context.body));
    }),

    serve('GET /teamwork/tasks/:taskId/context', (context) => taskContext(context, named(context))),

    serve('POST /teamwork/actions', { body: actionNotice, modules: ['contract_farming'] }, (context) => {
      // The kind of action is tested before its details are used, because `keepFarmTask` would
      // treat them as a farm activity whatever they were.
      if (context.body.actionType !== 'farm-task-sync')
        refuse(400, 'unknown_action', ['Teamwork has no such action.', 'Kazi za Timu haina hatua hiyo.']);
      return { taskId: keepFarmTask(context, context.body.details).taskId };
    }),

    serve('GET /teamwork/bookings', { modules: ['teamwork'] }, (context) => ({
      bookings: sharedBookings(context, context.query),
    })),
  ],
});
