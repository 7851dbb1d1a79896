/*
 * Holds the task data that the list, the drawer and the rows share. Both task lists are read
 * through readTasks, which also sorts them, and follow ties them to changes under '/teamwork'.
 * What client and case a task belongs to comes from a separate list of links, so linkOf and
 * linkedCaseLabel join the parts by id, through computed maps that spare each row a search.
 */
import { computed } from '@preact/signals';
import { calendarDay, today } from '#contract/calendar-day.ts';
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import type { ListedTask, TaskInput, TaskStatus } from '#contract/teamwork/task.ts';
import { follow } from '#core/requests/changes.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm, matters } from '../firm-data.ts';
import { caseLabel } from '../labels/record-names.ts';
import { teamMemberName } from '../pickers/team.ts';

export const taskStatuses = vocabulary<TaskStatus>({
  pending: ['To do', 'Ya kufanya', 'neutral'],
  in_progress: ['In progress', 'Inaendelea', 'info'],
  completed: ['Done', 'Imekamilika', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'neutral'],
});

export const taskPriorities = vocabulary<NonNullable<TaskInput['priority']>>({
  low: ['Low', 'Chini', 'neutral'],
  normal: ['Normal', 'Kawaida', 'neutral'],
  medium: ['Medium', 'Wastani', 'info'],
  high: ['High', 'Juu', 'warning'],
  urgent: ['Urgent', 'Dharura', 'danger'],
});

/**
 * The comparison is strict, so a task due today is not overdue yet. A task that is no longer open,
 * or has no due date, never is.
 */
export function isTaskOverdue(task: ListedTask): boolean {
  return isOpenTask(task) && Boolean(task.dueDate) && calendarDay(task.dueDate) < today();
}

/** Open work first, by its due day, which puts the overdue at the top and the undated at the end. */
function sortTasksForList(tasks: readonly ListedTask[]): ListedTask[] {
  // Builds one string to sort by: an open task without a date gets '09999' and a closed one
  // '19999', so the first digit decides before any date does.
  const place = (task: ListedTask) => `${isOpenTask(task) ? 0 : 1}${task.dueDate || '9999'}`;
  return tasks.toSorted((first, second) => place(first).localeCompare(place(second)));
}

async function readTasks(query: { sourceModule: string } | { assignedToUserId: string }) {
  const reply = await companyData.call('GET /teamwork/tasks', { query });
  return mapResult(reply, (listed) => sortTasksForList(rowsOf(listed, 'tasks')));
}

/** Whichever module raised it. */
export async function readTask(taskId: string): Promise<Result<ListedTask>> {
  const reply = await firm.call('GET /teamwork/tasks/:taskId', { params: { taskId } });
  // The reply is either the task itself or an object that holds it under 'task'; callers get the
  // bare task in both cases.
  return mapResult(reply, (found) => ('task' in found ? found.task : found));
}

export const firmTasks = follow(
  createResource(() => readTasks({ sourceModule: 'attorneys' })),
  '/teamwork',
);

/** The member's open tasks, whichever module raised them. A failed read is tried once more. */
export const myTasks = follow(
  createResource(async () => {
    // The user id is read on each attempt, not when the module loads, so the list belongs to
    // whoever is acting at that time.
    const read = () => readTasks({ assignedToUserId: actingUserId() });
    const first = await read();
    return mapResult(first.ok ? first : await read(), (tasks) => tasks.filter(isOpenTask));
  }),
  '/teamwork',
);

export const taskLinks = firm.list('GET /attorneys/task-links', 'links?');

/**
 * Until the links have loaded the map is empty and linkOf answers undefined. Should a task have
 * two links, the later one wins.
 */
const linksByTask = computed(() => new Map(taskLinks.data?.map((link) => [link.taskId, link])));

export const linkOf = ({ taskId }: { taskId: string }) => linksByTask.value.get(taskId);

const casesById = computed(() => new Map(matters.data?.map((matter) => [matter.matterId, matter])));

/**
 * Answers an empty string without an id, and also while the cases are still loading or don't
 * include this one.
 */
export function linkedCaseLabel(matterId: string | undefined): string {
  const matter = matterId && casesById.value.get(matterId);
  return matter ? caseLabel(matter) : '';
}

export const assigneeOf = (task: ListedTask) => task.assignedToName || teamMemberName(task.assignedToUserId);

/**
 * The drawer and the dialog both import from this module, so importing them on demand avoids a
 * circle as well as loading them early.
 */
export const openTask = async (taskId: string) =>
  void (await forDialog(import('./task-drawer.tsx')))?.openTaskDrawer(taskId);
export const addTask = async () => void (await import('./task-dialog.tsx')).openTaskDialog();
