import { addDays } from '../calendar-day.ts';
import { sumBy } from '../money.ts';
import type { ListedTask } from './task.ts';

type Planned = Pick<ListedTask, 'startDate' | 'dueDate' | 'durationDays' | 'isMilestone'>;
type InTree = Pick<ListedTask, 'taskId' | 'parentTaskId'>;

/** The first and last day of a task. A missing end is worked out from the duration: 3 days from the 1st end on the 3rd. */
export function plannedDays({ startDate, dueDate, durationDays, isMilestone }: Planned) {
  const further = isMilestone ? 0 : Math.ceil(durationDays ?? 1) - 1;
  const start = startDate || (dueDate && addDays(dueDate, -further));
  return start ? { start: start.slice(0, 10), end: dueDate?.slice(0, 10) || addDays(start, further) } : undefined;
}

/** Each task followed by its children, numbered 1, 1.1, 1.2, 2. */
export function inOutline<Task extends InTree>(tasks: readonly Task[]): (Task & { wbsCode: string; depth: number })[] {
  const ids = new Set(tasks.map(({ taskId }) => taskId));
  const children = Map.groupBy(tasks, ({ parentTaskId = '' }) => (ids.has(parentTaskId) ? parentTaskId : ''));
  const below = (parentId: string, path: number[]): ReturnType<typeof inOutline<Task>> =>
    (children.get(parentId) ?? []).flatMap((task, index) => {
      const place = [...path, index + 1];
      return [{ ...task, wbsCode: place.join('.'), depth: path.length }, ...below(task.taskId, place)];
    });
  return below('', []);
}

export function progressOf({ status, percentComplete }: Pick<ListedTask, 'status' | 'percentComplete'>) {
  return status === 'completed' ? 100 : percentComplete;
}

/** Weighted by duration, over the tasks without children. A task without an estimate counts as one day. */
export function projectProgress(tasks: readonly Omit<ListedTask, 'title'>[]): number | undefined {
  const parents = new Set(tasks.map(({ parentTaskId }) => parentTaskId));
  const work = tasks.filter(({ taskId, status }) => !parents.has(taskId) && status !== 'cancelled');
  if (work.every((task) => progressOf(task) === undefined)) return undefined;
  const onlyMilestones = work.every(({ isMilestone }) => isMilestone);
  const weight = (task: Planned) => (task.isMilestone ? Number(onlyMilestones) : (task.durationDays ?? 1));
  return sumBy(work, (task) => weight(task) * (progressOf(task) ?? 0)) / sumBy(work, weight);
}
