import { calendarDay, daysBetween } from '#contract/calendar-day.ts';
import type { ListedTask, TaskStatus } from '#contract/teamwork/task.ts';

export type PageStatus = 'todo' | 'progress' | 'review' | 'done';
export type PagePriority = 'urgent' | 'high' | 'medium' | 'low';

/** What the page knows of a task that the server's record has no field for. */
export interface TaskDetails {
  /** A task group's name. */
  project?: string;
  tags?: string[];
  subtasks?: { text: string; done: boolean }[];
  comments?: { text: string; user: string; ts: string }[];
  inReview?: boolean;
  isUrgent?: boolean;
}

export interface LocalTask
  extends Omit<ListedTask, 'status' | 'priority'>, Required<Omit<TaskDetails, 'inReview' | 'isUrgent'>> {
  id: string;
  description: string;
  status: PageStatus;
  priority: PagePriority;
  dueDate: string;
  /** A teammate's id, a member's own id, or empty. */
  assignee: string;
  assigneeName: string;
  /** Of the building project whose plan the task is part of, if the member may see it. */
  plannedIn: string;
}

export interface Teammate {
  /** The employee's id. */
  id: string;
  userId?: string | undefined;
  name: string;
  phone: string;
  role: string;
  /** The employee's, which tells two of one name apart. */
  number: string;
  /** Whoever has left keeps old tasks, and gets no new ones. */
  hasLeft: boolean;
}

export const SERVER_STATUSES: Record<PageStatus, TaskStatus> = {
  todo: 'pending',
  progress: 'in_progress',
  review: 'in_progress',
  done: 'completed',
};

export const SERVER_PRIORITIES = { urgent: 'high', high: 'high', medium: 'normal', low: 'low' } as const;

/** A detail counts only while the server's value still agrees with it, since portals change that alone. */
function pageStatus({ status }: ListedTask, { inReview }: TaskDetails): PageStatus {
  if (status === 'completed' || status === 'cancelled') return 'done';
  if (status !== 'in_progress') return 'todo';
  return inReview ? 'review' : 'progress';
}

function pagePriority({ priority = 'normal' }: ListedTask, { isUrgent }: TaskDetails): PagePriority {
  if (priority === 'high' && isUrgent) return 'urgent';
  return priority === 'normal' ? 'medium' : priority;
}

export function toLocalTask(
  task: ListedTask,
  details: TaskDetails = {},
  holder?: Pick<Teammate, 'id' | 'name'>,
  plannedIn = '',
): LocalTask {
  const { project = '', tags = [], subtasks = [], comments = [] } = details;
  return {
    ...task,
    id: task.taskId,
    description: task.description ?? '',
    status: pageStatus(task, details),
    priority: pagePriority(task, details),
    dueDate: calendarDay(task.dueDate),
    assignee: holder?.id ?? task.assignedToUserId ?? '',
    assigneeName: holder?.name ?? task.assignedToName ?? '',
    project,
    plannedIn,
    tags,
    subtasks,
    comments,
  };
}

/** A person has an employee id and may have a member id; a task is theirs under either. */
export function isAssignedTo({ assignee, assignedToUserId }: LocalTask, id: string): boolean {
  return assignee === id || assignedToUserId === id;
}

export const isDone = ({ status }: Pick<LocalTask, 'status'>) => status === 'done';

export function isOverdue(task: Pick<LocalTask, 'status' | 'dueDate'>, today: string): boolean {
  return task.dueDate !== '' && task.dueDate < today && !isDone(task);
}

export function dueMatches(task: Pick<LocalTask, 'status' | 'dueDate'>, due: string, today: string): boolean {
  if (due === 'none' || !task.dueDate) return due === 'none' && !task.dueDate;
  if (due === 'overdue') return isOverdue(task, today);
  const daysLeft = daysBetween(today, task.dueDate);
  return due === 'today' ? daysLeft === 0 : daysLeft >= 0 && daysLeft <= 7;
}

/** Earliest first, and those without a day last. */
export function byDueDate({ dueDate: first }: LocalTask, { dueDate: second }: LocalTask): number {
  if (first === second) return 0;
  return first && (!second || first < second) ? -1 : 1;
}

export function fileCount({ attachments = 0 }: Pick<LocalTask, 'attachments'>): number {
  return typeof attachments === 'number' ? attachments : attachments.length;
}
