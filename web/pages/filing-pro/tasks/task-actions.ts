/*
 * Covers what can be done with a filing's tasks: adding, showing, assigning, completing and
 * deleting them. The dialogs are loaded on demand, while completing and deleting are requests sent
 * straight from here through the shared filingData client. The vocabularies and the functions that
 * normalise status and priority give the task screens one set of values to work with.
 */
import type { FilingTask, NewFilingTask } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { filingData } from '../filings/filing-data.ts';
import { errorWording } from '../words.ts';

const dialogs = () => import('./task-dialogs.tsx');

export const taskStatuses = vocabulary({
  open: ['Open', 'Wazi', 'warning'],
  completed: ['Completed', 'Imekamilika', 'success'],
});

export const priorities = vocabulary({
  low: ['Low', 'Chini', 'neutral'],
  normal: ['Normal', 'Kawaida', 'info'],
  high: ['High', 'Juu', 'danger'],
});

/**
 * Anything other than 'high' or 'low', a missing value included, becomes 'normal', so the result
 * is always a key of priorities.
 */
export const priorityOf = ({ priority }: NewFilingTask) =>
  priority === 'high' || priority === 'low' ? priority : 'normal';
/**
 * A status that is missing or unknown counts as open, which keeps such a task actionable.
 */
export const statusOf = (task: FilingTask) => (task.status === 'completed' ? 'completed' : 'open');

/**
 * The given values are handed on to the form; a filing's menu passes its filingId this way, so the
 * new task is tied to that filing.
 */
export const addTask = async (given?: Partial<NewFilingTask>) => void (await forDialog(dialogs()))?.openTaskForm(given);
export const showTask = async (task: FilingTask) => void (await forDialog(dialogs()))?.openTaskDetail(task);

function completeTask({ taskId }: FilingTask) {
  return runRequest({
    request: () =>
      filingData.call('PATCH /filing-pro/tasks/:taskId/complete', { bare: true, params: { taskId }, body: {} }),
    success: lang('Task completed', 'Kazi imekamilika'),
    failure: errorWording(),
  });
}

/**
 * Asks for confirmation first, unlike completing a task. The result is returned so that the delete
 * action can tell whether to go on.
 */
function deleteTask({ taskId }: FilingTask) {
  return runRequest({
    confirm: lang('Delete this task?', 'Futa kazi hii?'),
    request: () => filingData.call('DELETE /filing-pro/tasks/:taskId', { bare: true, params: { taskId } }),
    success: lang('Task deleted', 'Kazi imefutwa'),
    failure: errorWording(lang('Failed to delete task', 'Imeshindwa kufuta kazi')),
  });
}

/**
 * Completed tasks keep just the delete action. The onDeleted callback runs only if deleteTask
 * resolves to something truthy, so a view that closes itself there stays open after a failure that
 * gives a falsy result.
 */
export function taskActions(task: FilingTask, onDeleted?: () => void): OptionalItems<Action> {
  const isOpen = statusOf(task) === 'open';
  return [
    isOpen && { label: lang('Complete', 'Kamilisha'), run: () => completeTask(task) },
    isOpen && {
      label: lang('Assign', 'Kabidhi'),
      run: async () => void (await forDialog(dialogs()))?.openAssignDialog(task),
    },
    { label: WORDS.delete(), danger: true, run: async () => (await deleteTask(task)) && onDeleted?.() },
  ];
}
