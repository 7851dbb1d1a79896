/*
 * Presents tasks as rows, with the columns and small tags that describe them. Screens pick column
 * makers from COLUMNS and pass the results to TaskList, which supplies the defaults of a task
 * table and opens a task's details when its row is clicked. The project column draws its cells
 * with GroupTag, and the title column shows the subtask count beneath the title.
 */
import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { GroupDot } from './group-dot.tsx';
import { isOverdue, type LocalTask } from './local-task.ts';
import { openTaskDetail } from './open-dialogs.ts';
import { taskGroups } from './task-store.ts';
import { assigneeLabel, priorities, statuses, TASK_WORDS } from './task-terms.ts';

/**
 * Two finished of five gives "2/5". Without subtasks the text is empty, rather than "0/0".
 */
export function subtaskCount({ subtasks }: LocalTask): string {
  return subtasks.length > 0 ? `${subtasks.filter(({ done }) => done).length}/${subtasks.length}` : '';
}

export function GroupTag({ task }: { task: LocalTask }) {
  // Checked first, so a task from this module gets a badge even when it has no project.
  if (task.sourceModule === 'filing-pro')
    return <Badge tone="success">{task.project || lang('Filing', 'Uwasilishaji')}</Badge>;
  // The plan's name stands in only when there is no project. With neither, nothing is drawn.
  if (!task.project) return task.plannedIn ? <span>{task.plannedIn}</span> : null;
  // Tasks hold the group's name, not its id, so the colour is looked up by name. It is undefined
  // while the groups are not loaded or when no group has that name.
  const color = taskGroups.data?.find(({ name }) => name === task.project)?.color;
  return (
    <Text tone="neutral">
      <GroupDot color={color} /> {task.project}
    </Text>
  );
}

type TaskColumn = Column<LocalTask>;

export const COLUMNS = {
  title: (): TaskColumn =>
    textColumn(TASK_WORDS.task(), (task) => task.title, {
      strong: true,
      detail: (task) => dotted(subtaskCount(task), ...task.tags),
    }),
  project: (): TaskColumn => ({
    header: TASK_WORDS.project(),
    // Follows the same preference as GroupTag, so the column's value agrees with the text shown
    // for a project or a plan.
    value: (task) => task.project || task.plannedIn,
    // These are the very cases in which GroupTag draws something. A new case there must be added
    // here too, or its cell would show a dash.
    cell: (task) =>
      task.project || task.plannedIn || task.sourceModule === 'filing-pro' ? <GroupTag task={task} /> : '—',
  }),
  priority: (): TaskColumn => ({
    ...badgeColumn(TASK_WORDS.priority(), (task) => priorities.look(task.priority)),
    // Placed after the spread so that it replaces any value from badgeColumn. The index puts
    // priorities in their ranked order instead of the alphabetical order of their labels.
    value: (task) => priorities.values.indexOf(task.priority),
  }),
  assignee: (): TaskColumn => textColumn(TASK_WORDS.assignee(), assigneeLabel, { nowrap: true }),
  // The day is read whenever a tone is worked out, so a page left open past midnight marks newly
  // overdue tasks at its next drawing.
  due: (): TaskColumn =>
    dateColumn(TASK_WORDS.dueDate(), (task) => task.dueDate, { tone: (task) => isOverdue(task, today()) && 'danger' }),
  status: (): TaskColumn => badgeColumn(WORDS.status(), (task) => statuses.look(task.status)),
};

/** Its rows come searched and filtered, since the board and the timeline share those. */
export function TaskList(props: Omit<RecordListProps<LocalTask>, 'rowKey'>) {
  // The caller's props are spread last, so a screen can override any of these defaults. The row
  // key cannot be passed, since the props type leaves it out.
  return (
    <RecordList<LocalTask>
      rowKey={(task) => task.id}
      search={false}
      empty={TASK_WORDS.noTasks()}
      emptyAction={false}
      onRowClick={(task) => openTaskDetail(task.id)}
      {...props}
    />
  );
}
