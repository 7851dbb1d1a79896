/*
 * Lists the tasks that pass the filters, either in one table or split into a table for each group.
 * The filters and the chosen grouping are held at module level, so they outlast the screen.
 * `GroupedRows` reads both, sorts tasks into groups by their shown name and hands each group to
 * `Rows`, which adds the actions for one task or for several ticked ones.
 */
import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { openTaskModal, taskActions } from '../tasks/open-dialogs.ts';
import { createTaskFilters, FILTERS } from '../tasks/task-filters.tsx';
import { COLUMNS, TaskList } from '../tasks/task-list.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { assigneeLabel, priorities, statuses, TASK_WORDS } from '../tasks/task-terms.ts';

const filters = createTaskFilters(() => [
  FILTERS.project('listProject'),
  FILTERS.assignee('listAssignee'),
  FILTERS.priority(),
  FILTERS.status(),
  FILTERS.tag('listTag'),
  FILTERS.due(),
]);

/**
 * `nameOf` gives both the heading and the key of a group, so tasks with the same shown name fall
 * together. Where `terms` is given, its labels must be the very words that `nameOf` returns, as
 * groups are looked up by them.
 */
interface Grouping {
  label: () => string;
  nameOf: (task: LocalTask) => string;
  /** The groups' order, where that is not the alphabet's. */
  terms?: { options(): { label: string }[] };
}

const GROUPINGS: Record<string, Grouping> = {
  status: { label: WORDS.status, nameOf: (task) => statuses.label(task.status), terms: statuses },
  priority: { label: TASK_WORDS.priority, nameOf: (task) => priorities.label(task.priority), terms: priorities },
  project: {
    label: TASK_WORDS.project,
    // The task's own label goes first, and `plannedIn` counts only where that is empty. A task
    // with both stands in one group, not two.
    nameOf: (task) => task.project || task.plannedIn || lang('No project', 'Bila mradi'),
  },
  assignee: { label: TASK_WORDS.assignee, nameOf: assigneeLabel },
};

/**
 * Holds a key of `GROUPINGS`. Empty text matches none of them and so means no grouping.
 */
const groupBy = signal('');

function GroupBySelect() {
  const by = lang('Group by', 'Panga kwa');
  const options = Object.entries(GROUPINGS).map(([value, { label }]) => ({ value, label: `${by}: ${label()}` }));
  return (
    <FilterSelect<string>
      id="listGroupBy"
      label={by}
      options={[{ value: '', label: lang('No grouping', 'Bila makundi') }, ...options]}
      value={groupBy.value}
      onChange={(value) => (groupBy.value = value)}
    />
  );
}

function Rows({ rows, name }: { rows: LocalTask[]; name?: string }) {
  return (
    <TaskList
      heading={name && <Text strong>{`${name} (${rows.length})`}</Text>}
      label={name}
      source={rows}
      filterKey={filters.key.value}
      columns={[
        COLUMNS.title(),
        { ...COLUMNS.project(), phone: 'hidden' },
        COLUMNS.priority(),
        COLUMNS.assignee(),
        COLUMNS.due(),
        COLUMNS.status(),
      ]}
      rowActions={(task) => [
        { label: WORDS.edit(), run: () => openTaskModal(task) },
        { label: WORDS.delete(), danger: true, run: async () => (await taskActions()).deleteTask(task) },
      ]}
      bulkActions={(chosen, untick) => [
        ...statuses.options().map(({ value, label }) => ({
          label,
          // `untick` is called only once the change has been answered, and is handed that answer.
          run: async () => untick(await (await taskActions()).bulkChangeStatus(chosen, value)),
        })),
        {
          label: WORDS.delete(),
          danger: true,
          run: async () => untick(await (await taskActions()).bulkDelete(chosen)),
        },
      ]}
    />
  );
}

function GroupedRows() {
  const rows = filters.matching.value;
  const grouping = GROUPINGS[groupBy.value];
  // With no rows there would be no groups and nothing drawn at all, so a single list is drawn
  // instead and can show that it is empty.
  if (!grouping || rows.length === 0) return <Rows rows={rows} />;
  const groups = Map.groupBy(rows, grouping.nameOf);
  // Statuses and priorities keep the order of their vocabulary, other names are sorted. The
  // vocabulary also names groups that have no task, which the check below skips: with one low and
  // two urgent tasks, "Urgent (2)" comes before "Low (1)", and High and Medium do not appear.
  const names = grouping.terms?.options().map(({ label }) => label) ?? [...groups.keys()].sort();
  return names.map((name) => groups.has(name) && <Rows key={name} name={name} rows={groups.get(name) ?? []} />);
}

export function View() {
  return (
    <TaskScreen title={lang('List', 'Orodha')}>
      <filters.Bar controls={<GroupBySelect />} onClear={() => (groupBy.value = '')} />
      <GroupedRows />
    </TaskScreen>
  );
}
