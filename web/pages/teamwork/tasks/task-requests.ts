/*
 * Reads, creates, changes and deletes tasks on the server, and splits each save between two
 * stores. Fields the server knows go in a POST or PUT holding only the differences, and completion
 * goes in a request of its own; project, tags and the review and urgent marks go into taskDetails.
 * A save runs in that order: server fields, completion, then details, stopping at the first
 * failure. After a successful PUT or completion the listed task is patched at once and the list is
 * marked for rereading.
 */
import type { TaskChanges, TeamworkTask } from '#contract/teamwork/task.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import { type LocalTask, type PageStatus, SERVER_PRIORITIES, SERVER_STATUSES, type TaskDetails } from './local-task.ts';
import { serverTasks, taskDetails } from './task-store.ts';
import { findTeammate } from './team.ts';

export type TaskValues = Pick<
  LocalTask,
  'title' | 'description' | 'project' | 'assignee' | 'priority' | 'status' | 'dueDate' | 'tags'
>;

export const BLANK_TASK: TaskValues = {
  title: '',
  description: '',
  project: '',
  assignee: '',
  priority: 'medium',
  status: 'todo',
  dueDate: '',
  tags: [],
};

export async function readTask(taskId: string): Promise<Result<TeamworkTask>> {
  const result = await companyData.call('GET /teamwork/tasks/:taskId', { params: { taskId } });
  // The server may wrap the task in a "task" field or send it bare; callers get the bare task
  // either way.
  return mapResult(result, (reply) => ('task' in reply ? reply.task : reply));
}

export function changeDetails(taskId: string, change: (details: TaskDetails) => TaskDetails): Promise<Result> {
  // Merges at two levels, so the details of other tasks and the untouched fields of this one are
  // kept. A task without details yet is given to the change function as an empty object.
  return taskDetails.change((all) => ({ ...all, [taskId]: { ...all[taskId], ...change(all[taskId] ?? {}) } }));
}

/**
 * Id and name are always sent as a pair, so the name cannot remain that of the previous assignee.
 */
function assignment(assignee: string): TaskChanges {
  const teammate = findTeammate(assignee);
  // Covers the acting user when the team list does not have them. For someone else who is not
  // found, the name is sent empty.
  const ownName = assignee === actingUserId() ? memberName() : '';
  return { assignedToUserId: teammate?.userId || assignee, assignedToName: teammate?.name ?? ownName };
}

/** Only what differs, so that a colleague's edit of another field stands. Completing has a request of its own. */
function serverChanges(before: TaskValues, after: TaskValues): TaskChanges {
  // Compared in the server's terms. Two page values that map to the same server value count as no
  // change here, and changedDetails records what tells them apart.
  const [priority, status] = [SERVER_PRIORITIES[after.priority], SERVER_STATUSES[after.status]];
  // Spreading false adds no key, so an unchanged field is absent from the body rather than sent
  // with its old value.
  return {
    ...(after.title !== before.title && { title: after.title }),
    ...(after.description !== before.description && { description: after.description }),
    ...(after.dueDate !== before.dueDate && { dueDate: after.dueDate }),
    ...(after.assignee !== before.assignee && assignment(after.assignee)),
    ...(priority !== SERVER_PRIORITIES[before.priority] && { priority }),
    ...(status !== SERVER_STATUSES[before.status] && status !== 'completed' && { status }),
  };
}

function changedDetails(taskId: string, before: TaskValues, after: TaskValues): TaskDetails {
  // Missing marks count as false, so a task that was never in review does not get a needless
  // inReview: false.
  const { inReview = false, isUrgent = false } = taskDetails.data?.[taskId] ?? {};
  const [nowInReview, nowUrgent] = [after.status === 'review', after.priority === 'urgent'];
  return {
    ...(after.project !== before.project && { project: after.project }),
    ...(after.tags.join() !== before.tags.join() && { tags: after.tags }),
    ...(after.status !== before.status && nowInReview !== inReview && { inReview: nowInReview }),
    ...(after.priority !== before.priority && nowUrgent !== isUrgent && { isUrgent: nowUrgent }),
  };
}

/** Shows a change at once, while the list is being read again. */
function showChanges(taskId: string, changes: Partial<TeamworkTask>): void {
  // Only the entry with this id becomes a new object. The others keep theirs, and with it whatever
  // is cached by task object.
  serverTasks.pulled.update((listed) =>
    listed.map((task) => (task.taskId === taskId ? { ...task, ...changes } : task)),
  );
  serverTasks.pulled.invalidate();
}

export async function completeTask(taskId: string): Promise<Result> {
  const result = await companyData.call('POST /teamwork/tasks/:taskId/complete', {
    params: { taskId },
    body: {},
    bare: true,
  });
  // The time comes from this device's clock and serves the display until the list has been read
  // again.
  if (result.ok) showChanges(taskId, { status: 'completed', completedAt: new Date().toISOString() });
  return result;
}

async function finishSave(taskId: string, before: TaskValues, after: TaskValues): Promise<Result<string>> {
  // Only a step into done calls for completion. Editing the title of a finished task does not
  // complete it a second time.
  if (after.status === 'done' && before.status !== 'done') {
    const completed = await completeTask(taskId);
    // Stops before the details are written, so a refused completion does not clear a review mark.
    if (!completed.ok) return completed;
  }
  const details = changedDetails(taskId, before, after);
  // Without differences there is nothing to write, and the save already counts as successful.
  if (Object.keys(details).length === 0) return succeed(taskId);
  return mapResult(await changeDetails(taskId, () => details), () => taskId);
}

async function postTask(values: TaskValues): Promise<Result<string>> {
  const { title } = values;
  // The defaults come first because serverChanges leaves out whatever equals the blank task. A
  // task created as done is posted as pending, and finishSave then completes it. The title comes
  // after the spread, so it is sent even when empty.
  const created = await companyData.call('POST /teamwork/tasks', {
    body: {
      status: 'pending',
      priority: 'normal',
      ...serverChanges(BLANK_TASK, values),
      title,
      createdByUserId: actingUserId(),
    },
  });
  return mapResult(created, ({ taskId }) => taskId);
}

async function putChanges(taskId: string, before: TaskValues, after: TaskValues): Promise<Result<string>> {
  const changes = serverChanges(before, after);
  // An empty difference sends no request but still gives the id, so finishSave can go on to the
  // details.
  if (Object.keys(changes).length === 0) return succeed(taskId);
  const saved = await companyData.call('PUT /teamwork/tasks/:taskId', { params: { taskId }, body: changes });
  if (saved.ok) showChanges(taskId, changes);
  return mapResult(saved, () => taskId);
}

/**
 * Saves one new task, and resolves with its id. That takes several requests, so a second try after a failure
 * carries on with the task that the first one made.
 */
export function newTaskSaver(): (values: TaskValues) => Promise<Result<string>> {
  // Remembers the task created and the values last accepted for it, so a second try sends only
  // what was altered since.
  let made: { taskId: string; values: TaskValues } | undefined;
  return async (values) => {
    const saved = await (made ? putChanges(made.taskId, made.values, values) : postTask(values));
    if (!saved.ok) return saved;
    // Set before finishSave runs. If that fails, the next try finds the task here and uses PUT
    // instead of posting another one.
    made = { taskId: saved.data, values };
    // Compared with the blank task on every try, since the details of an earlier try may not have
    // been written.
    return finishSave(saved.data, BLANK_TASK, values);
  };
}

export async function updateTask(task: LocalTask, values: TaskValues): Promise<Result<string>> {
  // The task itself serves as the earlier values, so it must be as it was before the edit.
  const saved = await putChanges(task.id, task, values);
  return saved.ok ? finishSave(task.id, task, values) : saved;
}

/**
 * Everything but the status is copied unchanged, so only the status and the marks tied to it can
 * differ.
 */
export const setStatus = (task: LocalTask, status: PageStatus) => updateTask(task, { ...task, status });

export function removeTask(task: LocalTask): Promise<Result> {
  return companyData.call('DELETE /teamwork/tasks/:taskId', { params: task, bare: true });
}
