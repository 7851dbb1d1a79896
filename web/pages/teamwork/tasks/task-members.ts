/*
 * Gathers the task, timer and table operations into one object, TW, for callers that hold only
 * ids. Most members look up the task or group by id, then load the module that does the work and
 * pass the object on. Because those modules are imported on demand, nearly all members are
 * asynchronous, and the code for an operation is fetched only when it is first needed.
 */
import { runPageAction } from '#core/page-navigation.ts';
import type { CellValue } from '../table/table-records.ts';
import type { LocalTask } from './local-task.ts';
import { openProjectModal, openTaskDetail, openTaskModal } from './open-dialogs.ts';
import { taskSource } from './page-object.ts';
import { findTask, taskGroups, tasks } from './task-store.ts';

/**
 * Each of these loads its module on the first call. Later calls get the same module again, along
 * with any state it keeps.
 */
const actions = () => import('./task-actions.ts');
const timer = () => import('../time/timer.ts');
const timeScreen = () => import('../time/time-screen.tsx');
const table = () => import('../table/task-table.tsx');
const tableDialogs = () => import('../table/table-dialogs.tsx');

/**
 * Gives undefined for a missing or unknown id, and also while the groups are not loaded.
 */
const findGroup = (groupId?: string) => taskGroups.data?.find(({ id }) => id === groupId);

/** An id that no task has does nothing. */
function byId(act: (task: LocalTask) => Promise<unknown>) {
  return async (taskId: string) => {
    // The lookup comes at call time and before any import, so the action gets the task as it is
    // now, and an unknown id loads no module.
    const task = findTask(taskId);
    if (task) await act(task);
  };
}

/**
 * Kept outside TW because setTaskField needs it while it is not offered as a member itself.
 */
const stepStatus = byId(async (task) => (await actions()).stepStatus(task));

/** What can be done to tasks from outside the page's own screens. */
export const TW = {
  ...taskSource,
  refreshAll: tasks.reload,
  // The callback runs after the reload resolves, and not at all if it rejects. Without a callback
  // the result simply passes through.
  syncBackendTasks: (callback?: () => void) => tasks.reload().then(callback),
  newChat: () => runPageAction('openNewChat'),

  openTaskDetail,
  // An id that matches no task leaves the dialog without one, just as the new task button opens
  // it.
  openTaskModal: (taskId = '') => openTaskModal(findTask(taskId)),
  deleteTask: byId(async (task) => (await actions()).deleteTask(task)),
  toggleTaskDone: byId(async (task) => (await actions()).toggleTaskDone(task)),
  openProjectModal: (groupId?: string) => openProjectModal(findGroup(groupId)),
  // Like byId, but for groups: an unknown id ends quietly before the form module is loaded.
  async deleteProject(groupId: string) {
    const group = findGroup(groupId);
    if (group) await (await import('../editing/group-form.tsx')).deleteProject(group);
  },

  completeEfdTask: byId(async ({ id }) => (await import('../receipts/send-run.ts')).completeEfdTask(id)),
  resendFiscalReceipt: byId(async (task) => (await import('../receipts/resend-receipt.ts')).resendFiscalReceipt(task)),

  startTimerForTask: byId(async (task) => (await timer()).startTimerForTask(task)),
  toggleTimer: async () => (await timer()).toggleTimer(),
  stopTimer: async () => (await timer()).stopTimer(),
  logTimeManual: async () => (await timeScreen()).logTimeManual(),
  deleteTimeEntry: async (entryId: string) => (await timeScreen()).deleteTimeEntry(entryId),
  tsNav: async (step: number) => (await import('../time/timesheet.tsx')).tsNav(step),

  // Only 'remove' uses the field id. With another action, or none, the dialog for adding a field
  // opens.
  addCustomField: async (action?: string, fieldId = '') =>
    action === 'remove' ? (await table()).removeColumn(fieldId) : (await tableDialogs()).addCustomField(),
  // For 'status' the given value is ignored, and the task steps to its next status. Other keys are
  // saved with the value, where leaving it out means null.
  setTaskField: async (taskId: string, key: string, value: CellValue = null) =>
    key === 'status' ? stepStatus(taskId) : (await import('../table/custom-cell.tsx')).saveCell(taskId, key, value),
  addDep: byId(async (task) => (await tableDialogs()).addDep(task)),
  removeDep: async (taskId: string, otherId: string) => (await table()).removeDep(taskId, otherId),
};
