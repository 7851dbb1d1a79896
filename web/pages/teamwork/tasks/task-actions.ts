/*
 * Carries out what a user does to tasks: changing status, quick adding, deleting, and the bulk
 * forms of these. Each action sends its request through a shared runner, which receives the
 * failure wording, and writes to the activity log only after the request went through. Single
 * status changes all pass through moveTask, which turns fiscal tasks over to the receipt flow when
 * they are to be completed. Bulk actions go through forEachTask, which sends one request after
 * another and reports refusals in a single toast.
 */
import { isFiscalTask } from '#contract/teamwork/task-state.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Failure, failureText, type Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { completeEfdTask, needsReceiptText } from '../receipts/send-run.ts';
import { isDone, type LocalTask, type PageStatus } from './local-task.ts';
import { BLANK_TASK, newTaskSaver, removeTask, setStatus } from './task-requests.ts';
import { logActivity } from './task-store.ts';
import { statuses } from './task-terms.ts';

/**
 * Built on each call, so the wording follows the language in use at that moment. The code is the
 * server's refusal to complete a fiscal task that has no receipt attached.
 */
export const taskFailure = () => ({
  fallback: lang('Could not save the task', 'Imeshindwa kuhifadhi kazi'),
  codes: { efd_task_requires_attachment: needsReceiptText() },
});

export function logCreated(title: string): void {
  logActivity('create', lang(`Created task: ${title}`, `Kazi imeundwa: ${title}`));
}

export function logUpdated(title: string): void {
  logActivity('update', lang(`Updated task: ${title}`, `Kazi imesasishwa: ${title}`));
}

export async function moveTask(task: LocalTask, status: PageStatus): Promise<void> {
  const { title } = task;
  // This must come before the request: a fiscal task is completed by completeEfdTask, so neither
  // setStatus nor the logging below runs for it.
  if (status === 'done' && isFiscalTask(task)) return completeEfdTask(task.id);
  if (!(await runRequest({ request: () => setStatus(task, status), failure: taskFailure() }))) return;
  if (status === 'done') logActivity('complete', lang(`Completed: ${title}`, `Imekamilika: ${title}`));
  else if (isDone(task)) logActivity('update', lang(`Reopened: ${title}`, `Imefunguliwa tena: ${title}`));
  else logUpdated(title);
}

export const toggleTaskDone = (task: LocalTask) => moveTask(task, isDone(task) ? 'todo' : 'done');

export function stepStatus(task: LocalTask): Promise<void> {
  return moveTask(task, statuses.values[statuses.values.indexOf(task.status) + 1] ?? 'todo');
}

export async function quickAddToColumn(status: PageStatus): Promise<void> {
  // Made once, outside the request callback. If the request is sent again after a failure, the
  // same saver continues with the task it already created instead of creating a second one.
  const createTask = newTaskSaver();
  const created = await askAndSend({
    question: lang('Task title:', 'Jina la kazi:'),
    request: (title) => createTask({ ...BLANK_TASK, title, status, assignee: actingUserId() }),
    failure: taskFailure(),
  });
  if (created) logCreated(created.answer);
}

export async function deleteTask(task: LocalTask): Promise<boolean> {
  const isDeleted = await runRequest({
    confirm: { message: lang('Delete this task?', 'Futa kazi hii?'), danger: true, okText: WORDS.delete() },
    request: () => removeTask(task),
  });
  // The log entry waits for the outcome, so a declined question or a failed request leaves no
  // trace of a deletion.
  if (isDeleted) logActivity('delete', lang(`Deleted task: ${task.title}`, `Kazi imefutwa: ${task.title}`));
  return isDeleted;
}

/** Resolves with the tasks that went through. One refusal does not stop the others. */
async function forEachTask(chosen: LocalTask[], request: (task: LocalTask) => Promise<Result>): Promise<LocalTask[]> {
  const changed: LocalTask[] = [];
  let refusal: Failure | undefined;
  await writeInBulk(async () => {
    // One at a time, each awaited before the next, so the result keeps the order in which the
    // tasks were chosen.
    for (const task of chosen) {
      const result = await request(task);
      if (result.ok) changed.push(task);
      else refusal ??= result;
    }
  });
  // With 5 chosen and 2 refused, the toast opens with "2 of 5 not changed." and then gives the
  // reason for the first refusal only.
  const left = chosen.length - changed.length;
  const opening = lang(
    `${left} of ${chosen.length} not changed. `,
    `${left} kati ya ${chosen.length} hazijabadilika. `,
  );
  if (refusal) toast(opening + failureText(refusal, taskFailure()), 'error');
  return changed;
}

export async function bulkChangeStatus(chosen: LocalTask[], status: PageStatus): Promise<LocalTask[]> {
  // Uses setStatus directly rather than moveTask, so the batch gets one log entry instead of one
  // for each task, and completeEfdTask is not called here.
  const changed = await forEachTask(chosen, (task) => setStatus(task, status));
  const [count, label] = [changed.length, statuses.label(status)];
  if (count > 0)
    logActivity(
      'update',
      lang(`Bulk updated ${counted(count, 'task')} to ${label}`, `Kazi ${count} ${haveBeen(count, 'wekwa')} ${label}`),
    );
  return changed;
}

export async function bulkDelete(chosen: LocalTask[]): Promise<LocalTask[]> {
  const question = lang(`Delete ${counted(chosen.length, 'task')}?`, `Futa kazi ${chosen.length}?`);
  // Declining gives an empty list, the same answer as when every deletion was refused.
  if (!(await vxConfirm(question, { danger: true, okText: WORDS.delete() }))) return [];
  const deleted = await forEachTask(chosen, removeTask);
  const count = deleted.length;
  if (count > 0)
    logActivity('delete', lang(`Bulk deleted ${counted(count, 'task')}`, `Kazi ${count} ${haveBeen(count, 'futwa')}`));
  return deleted;
}
