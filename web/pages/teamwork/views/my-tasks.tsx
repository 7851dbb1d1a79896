/*
 * Shows the tasks that concern the signed-in member, soonest worry being their due date, in an
 * active and a completed group. `isMine` narrows the whole task list before the member's filters
 * apply, and `View` splits what is left by `isDone`. Ticking a title asks for the change, and the
 * row moves to the other group only when the task itself has changed.
 */
import { CircleCheck } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { byDueDate, isAssignedTo, isDone, type LocalTask } from '../tasks/local-task.ts';
import { toggleTaskDone } from '../tasks/task-actions.ts';
import { createTaskFilters, FILTERS } from '../tasks/task-filters.tsx';
import { COLUMNS, TaskList } from '../tasks/task-list.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { tasks } from '../tasks/task-store.ts';
import { myAssigneeId } from '../tasks/team.ts';
import './my-tasks.css';

/** What was given before its holder could sign in stands under the employee's id. */
function isMine(task: LocalTask): boolean {
  // Tasks given to nobody are shown to everybody. For the rest both ids are tried, the login's and
  // the employee's; they are the same where no employee record was found.
  return !task.assignee || [actingUserId(), myAssigneeId()].some((id) => isAssignedTo(task, id));
}

/**
 * The second function supplies the tasks to be filtered. `filter` makes a new array, so sorting in
 * place does not disturb the shared order of `tasks.all`.
 */
const filters = createTaskFilters(
  () => [
    FILTERS.project('myTaskProject'),
    FILTERS.priority(),
    FILTERS.status(),
    FILTERS.tag('myTaskTag'),
    FILTERS.due(),
  ],
  () => tasks.all.filter(isMine).sort(byDueDate),
);

function TickedTitle({ task }: { task: LocalTask }) {
  // `undefined` leaves the attribute out, whereas `false` would be written as the text "false" and
  // still match a `[data-done]` selector.
  return (
    <span class="task-title" data-done={isDone(task) || undefined}>
      <input
        type="checkbox"
        checked={isDone(task)}
        aria-label={lang(`Done: ${task.title}`, `Imekamilika: ${task.title}`)}
        onClick={(event) => {
          // The box follows the task, which a refusal leaves as it was.
          event.preventDefault();
          // Keeps the click from going on to the elements around the box, so that ticking does
          // nothing but tick.
          event.stopPropagation();
          void toggleTaskDone(task);
        }}
      />
      <span>{task.title}</span>
    </span>
  );
}

function Group({ name, rows }: { name: string; rows: LocalTask[] }) {
  // An empty group goes along with its heading; when both are empty, `View` shows one message in
  // their place.
  if (rows.length === 0) return null;
  return (
    <TaskList
      heading={<Text strong>{`${name} (${rows.length})`}</Text>}
      label={name}
      source={rows}
      filterKey={filters.key.value}
      columns={[
        { ...COLUMNS.title(), width: '44%', cell: (task) => <TickedTitle task={task} /> },
        COLUMNS.project(),
        COLUMNS.priority(),
        COLUMNS.due(),
        COLUMNS.status(),
      ]}
    />
  );
}

export function View() {
  // Already in order of due date, which `filter` keeps within both groups. Each task lands in
  // exactly one of them.
  const mine = filters.matching.value;
  return (
    <TaskScreen title={lang('My Tasks', 'Kazi Zangu')}>
      <filters.Bar />
      {mine.length === 0 && (
        <Card>
          <EmptyState icon={CircleCheck} tone="success">
            {lang('No tasks match your filters', 'Hakuna kazi zinazolingana na vichujio vyako')}
          </EmptyState>
        </Card>
      )}
      <Group name={lang('Active', 'Zinazoendelea')} rows={mine.filter((task) => !isDone(task))} />
      <Group name={lang('Completed', 'Zilizokamilika')} rows={mine.filter(isDone)} />
    </TaskScreen>
  );
}
