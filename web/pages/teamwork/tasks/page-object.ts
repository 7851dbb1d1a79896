/*
 * Offers the page's tasks to the rest of the app: to the team chat, to links that name a task, and
 * to the search. All of them read the same store, and opening a task goes through the dialogs that
 * are fetched on demand.
 */
import { effect } from '@preact/signals';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { ChatTask, TeamworkTasks } from '#features/chat/host-page.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import type { LocalTask } from './local-task.ts';
import { openTaskDetail, openTaskModal } from './open-dialogs.ts';
import { searchTextOf } from './task-filters.tsx';
import { findTask, serverTasks, tasks } from './task-store.ts';
import { assigneeLabel, statuses, TASK_WORDS } from './task-terms.ts';

/**
 * Applied after the filter, so it limits the matches and not the tasks looked at.
 */
const MOST_FOUND = 8;

function summaryOf(task: LocalTask): ChatTask {
  const { id, title, status, priority, dueDate: due } = task;
  return { taskId: id, id, title, status, priority, due, assignee: assigneeLabel(task) };
}

/** What the team chat knows of the page's tasks. */
export const taskSource: TeamworkTasks = {
  listTasks: () => tasks.all.map(summaryOf),
  getTask(taskId) {
    const task = findTask(taskId);
    return task ? summaryOf(task) : null;
  },
  // An empty id opens the form for a new task.
  openTask: (taskId) => (taskId ? openTaskDetail(taskId) : openTaskModal()),
  refresh: tasks.reload,
};

export async function openLinkedTask(taskId: string): Promise<void> {
  showSection('mytasks');
  // Must come before the lookup, or a link followed on a fresh page would miss a task that is
  // merely not read yet.
  await serverTasks.pulled.load();
  if (findTask(taskId)) return openTaskDetail(taskId);
  return vxAlert(
    lang(
      'Task not found in Teamwork yet. Refresh after the task sync completes.',
      'Kazi bado haijapatikana. Pakia upya baada ya kazi kusawazishwa.',
    ),
  );
}

export async function searchTasks(query: string): Promise<SearchRecord[]> {
  await serverTasks.pulled.load();
  // The query is compared as it comes, so it must already be in the form that searchTextOf gives.
  return tasks.all
    .filter((task) => searchTextOf(task).includes(query))
    .slice(0, MOST_FOUND)
    .map(({ id, title, status }) => ({
      title,
      sub: statuses.label(status),
      badge: TASK_WORDS.task(),
      open: () => openTaskDetail(id),
    }));
}

// A page that opens on the chat shows no list of tasks, which would read them.
effect(() => void taskSource.listTasks());

// The assistant tells of each action that it has carried out.
addEventListener('vexla:data-changed', (event) => {
  // The name may hold either word anywhere, as “create_task” does. An event without a tool becomes
  // the text “undefined”, which matches neither.
  if (event instanceof CustomEvent && /task|teamwork/u.test(String(event.detail?.tool)))
    serverTasks.pulled.invalidate();
});
