import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { isDone, isOverdue, type LocalTask } from './local-task.ts';
import { openTaskDetail } from './open-dialogs.ts';
import { toggleTaskDone } from './task-actions.ts';
import { taskGroups } from './task-store.ts';
import { assigneeLabel, priorities, statuses, TASK_WORDS } from './task-terms.ts';

export function subtaskCount({ subtasks }: LocalTask): string {
  return subtasks.length > 0 ? `${subtasks.filter(({ done }) => done).length}/${subtasks.length}` : '';
}

export function GroupTag({ task }: { task: LocalTask }) {
  if (task.sourceModule === 'filing-pro')
    return <Badge tone="success">{task.project || lang('Filing', 'Uwasilishaji')}</Badge>;
  if (!task.project) return task.plannedIn ? <span>{task.plannedIn}</span> : null;
  const color = taskGroups.data?.find(({ name }) => name === task.project)?.color;
  return (
    <span class="task-group">
      <i class="task-dot" style={{ background: color }} />
      {task.project}
    </span>
  );
}

function TickedTitle({ task }: { task: LocalTask }) {
  return (
    <span class="task-title" data-done={isDone(task) || undefined}>
      <input
        type="checkbox"
        checked={isDone(task)}
        aria-label={lang(`Done: ${task.title}`, `Imekamilika: ${task.title}`)}
        onClick={(event) => {
          // The box follows the task, which a refusal leaves as it was.
          event.preventDefault();
          event.stopPropagation();
          void toggleTaskDone(task);
        }}
      />
      <span>{task.title}</span>
    </span>
  );
}

type TaskColumn = Column<LocalTask>;

const title = (): TaskColumn =>
  textColumn(TASK_WORDS.task(), (task) => task.title, {
    strong: true,
    detail: (task) => dotted(subtaskCount(task), ...task.tags),
  });

export const COLUMNS = {
  title,
  tickedTitle: (): TaskColumn => ({ ...title(), width: '44%', cell: (task) => <TickedTitle task={task} /> }),
  project: (): TaskColumn => ({
    header: TASK_WORDS.project(),
    value: (task) => task.project || task.plannedIn,
    cell: (task) =>
      task.project || task.plannedIn || task.sourceModule === 'filing-pro' ? <GroupTag task={task} /> : '—',
  }),
  priority: (): TaskColumn => ({
    ...badgeColumn(TASK_WORDS.priority(), (task) => priorities.look(task.priority)),
    value: (task) => priorities.values.indexOf(task.priority),
  }),
  assignee: (): TaskColumn => textColumn(TASK_WORDS.assignee(), assigneeLabel, { nowrap: true }),
  due: (): TaskColumn =>
    dateColumn(TASK_WORDS.dueDate(), (task) => task.dueDate, { tone: (task) => isOverdue(task, today()) && 'danger' }),
  status: (): TaskColumn => badgeColumn(WORDS.status(), (task) => statuses.look(task.status)),
};

/** Its rows come searched and filtered, since the board and the timeline share those. */
export function TaskList(props: Omit<RecordListProps<LocalTask>, 'rowKey'>) {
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
