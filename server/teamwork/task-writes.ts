/*
 * Creates, changes, moves and deletes tasks, and attaches files to them. Creating and changing
 * store the other fields first, run `checkPlan` on the stored task and leave a requested status to
 * `moveTask`, which records captured receipts and stamps the completion. Farm activities take the
 * same path. Member rights are not checked in these functions, so a caller has to do that first.
 */
import { now } from '#contract/clock.ts';
import { MOST_CAPTURE_BYTES } from '#contract/fiscal/capture.ts';
import { isFiscalTask } from '#contract/teamwork/task-state.ts';
import type {
  ActionNotice,
  TaskAttachment,
  TaskChanges,
  TaskInput,
  TaskStatus,
  TeamworkTask,
} from '#contract/teamwork/task.ts';
import { recordCapturedReceipt } from '#server/fiscal/capture-tasks.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { newId } from '#server/platform/store/ids.ts';
import { checkPlan } from './projects/check-plan.ts';
import { tasks } from './tasks.ts';

const needsReceipt = (task: TeamworkTask) => isFiscalTask(task) && Boolean(task.sourceEntityId);

/** An employee who can sign in holds their tasks under their member id, which is what their portal asks for. */
function assignment(context: TenantContext, { assignedToUserId, assignedToName }: TaskChanges) {
  // An assignee that was not sent yields no fields, so spreading the result leaves the present
  // assignment alone.
  if (assignedToUserId === undefined) return {};
  const employee = employees.find(context, assignedToUserId);
  const person = employee ?? members.find(context, assignedToUserId);
  // An employee without a member id keeps the employee id. A name that was sent wins over the one
  // on file, and an id that matches nobody is stored with the sent name or an empty one.
  return {
    assignedToUserId: employee?.userId || assignedToUserId,
    assignedToName: assignedToName || person?.fullName || '',
  };
}

export function moveTask(context: TenantContext, task: TeamworkTask, status: TaskStatus | undefined): TeamworkTask {
  // Completing a completed task ends here, which keeps its first completion time and records no
  // second receipt.
  if (!status || status === task.status) return task;
  if (status !== 'completed') {
    if (needsReceipt(task) && task.status === 'completed')
      refuse(409, 'task_closed', ['This receipt is recorded already.', 'Risiti hii imesharekodiwa.']);
    return tasks.update(context, task.taskId, { status });
  }
  // The receipt comes before the status, so a task whose receipt cannot be recorded is not marked
  // as completed.
  if (needsReceipt(task)) recordCapturedReceipt(context, task);
  const completedAt = now().toISOString();
  return tasks.update(context, task.taskId, { status, completedAt, completedByUserId: context.userId });
}

/** How any module raises a task. */
export function createTask(context: TenantContext, { status, ...input }: TaskInput): TeamworkTask {
  // The status is forced to `pending` at first, so a task that is sent as `completed` still goes
  // through `moveTask` and gets its receipt and stamps.
  const task = tasks.insert(context, {
    priority: 'normal',
    ...input,
    ...assignment(context, input),
    status: 'pending',
  });
  checkPlan(context, task);
  return moveTask(context, task, status);
}

export function changeTask(context: TenantContext, taskId: string, { status, ...changes }: TaskChanges): TeamworkTask {
  const task = tasks.update(context, taskId, { ...changes, ...assignment(context, changes) });
  checkPlan(context, task);
  return moveTask(context, task, status);
}

/** Its children move up to its parent, and nothing waits for it any more. */
export function deleteTask(context: TenantContext, { taskId, projectId, parentTaskId }: TeamworkTask): void {
  tasks.remove(context, taskId);
  // When B is deleted from A > B > C, C moves under A. A task outside a project has no others to
  // mend.
  for (const other of projectId ? tasks.list(context, { projectId }) : []) {
    if (other.parentTaskId === taskId) tasks.update(context, other.taskId, { parentTaskId });
    // A child may also wait for its parent, so both tests run for each task.
    if (other.predecessorIds?.includes(taskId)) {
      tasks.update(context, other.taskId, { predecessorIds: other.predecessorIds.filter((id) => id !== taskId) });
    }
  }
}

/** The newest comes first, so that a corrected file is the one that is shown and sent. */
export function attachFile(context: TenantContext, task: TeamworkTask, file: TaskAttachment) {
  // Counts the decoded bytes, not the characters: four characters of base64 without padding are
  // three bytes.
  const size = Buffer.byteLength(file.fileData, 'base64');
  if (size > MOST_CAPTURE_BYTES)
    refuse(413, 'file_too_large', ['The file is larger than 7 MB.', 'Faili linazidi MB 7.']);
  const stamps = {
    attachmentId: newId('file'),
    size,
    uploadedAt: now().toISOString(),
    uploadedByUserId: context.userId,
  };
  // The stamps are spread after the file, so an id, size or uploader sent with it cannot replace
  // them.
  tasks.update(context, task.taskId, { attachments: [{ ...file, ...stamps }, ...(task.attachments ?? [])] });
  return { ok: true };
}

const FARM_STATUSES = new Map<unknown, TaskStatus>([
  ['in-progress', 'in_progress'],
  ['done', 'completed'],
  ['cancelled', 'cancelled'],
]);

/** A farm activity has one task, which follows it. */
export function keepFarmTask(context: TenantContext, activity: ActionNotice['details']): TeamworkTask {
  const source = { sourceModule: 'farm-manager', sourceEntityId: activity.sourceId };
  // A notice writes these fields anew, so edits made to them on the task last until the next
  // notice. An unknown activity status becomes `pending`.
  const fields = {
    title: activity.title,
    description: activity.description ?? '',
    assignedToUserId: activity.assignedTo ?? '',
    assignedToName: activity.assignedToName ?? '',
    status: FARM_STATUSES.get(activity.status) ?? 'pending',
  };
  // The module and the activity id together find the task of an earlier notice. Both are stored on
  // creation, and without them the next notice would add a second task.
  const kept = tasks.findBy(context, source);
  return kept
    ? changeTask(context, kept.taskId, fields)
    : createTask(context, { ...fields, ...source, sourceEntityType: 'farm-activity' });
}
