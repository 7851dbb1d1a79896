/*
 * Draws tasks that have a due date as bars on a Gantt chart. The filters start from the dated
 * tasks in due-date order, `barOf` turns each match into a bar, and opening a bar shows the task's
 * detail.
 */
import { calendarDay, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { type GanttBar, GanttChart, ScaleSelect } from '../gantt/gantt-chart.tsx';
import { byDueDate, isOverdue, type LocalTask } from '../tasks/local-task.ts';
import { openTaskDetail } from '../tasks/open-dialogs.ts';
import { createTaskFilters, FILTERS } from '../tasks/task-filters.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { tasks } from '../tasks/task-store.ts';
import { assigneeLabel, statuses } from '../tasks/task-terms.ts';

/**
 * The filter comes before the sort for a reason: `sort` reorders in place, and here it works on
 * the new array from `filter`, not on the store's own list.
 */
const filters = createTaskFilters(
  () => [FILTERS.project('ganttProject'), FILTERS.assignee('ganttAssignee'), FILTERS.status()],
  () => tasks.all.filter((task) => task.dueDate).sort(byDueDate),
);

/** A task without a planned start runs from the day on which it was made. */
function barOf(task: LocalTask): GanttBar {
  // A start on or after the due date is replaced by the due date, so a bar never runs backwards. A
  // task made on 10 May and due on 3 May begins and ends on 3 May.
  const start = calendarDay(task.startDate || task.createdAt);
  return {
    id: task.id,
    label: task.title,
    detail: assigneeLabel(task),
    start: start && start < task.dueDate ? start : task.dueDate,
    end: task.dueDate,
    tone: isOverdue(task, today()) ? 'danger' : statuses.look(task.status).tone,
    isMilestone: task.isMilestone,
  };
}

export function View() {
  return (
    <TaskScreen title={lang('Timeline', 'Ratiba')}>
      <filters.Bar controls={<ScaleSelect />} />
      <GanttChart
        bars={filters.matching.value.map(barOf)}
        empty={lang('Tasks appear here once they have a due date.', 'Kazi huonekana hapa zikiwa na tarehe ya mwisho.')}
        onOpen={openTaskDetail}
      />
    </TaskScreen>
  );
}
