import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { LocalTask } from './local-task.ts';
import type { TaskValues } from './task-requests.ts';
import type { TaskGroup } from './task-store.ts';

/** What saves a task. The lists are drawn without it, and the page fetches it right after them. */
export const taskActions = () => import('./task-actions.ts');

export async function openTaskModal(task?: LocalTask, defaults?: Partial<TaskValues>): Promise<void> {
  void (await forDialog(import('../editing/task-form.tsx')))?.openTaskForm(task, defaults);
}

export async function openTaskDetail(taskId: string): Promise<void> {
  (await forDialog(import('../editing/task-detail.tsx')))?.showTaskDetail(taskId);
}

export async function openProjectModal(group?: TaskGroup): Promise<void> {
  void (await forDialog(import('../editing/group-form.tsx')))?.openGroupForm(group);
}
