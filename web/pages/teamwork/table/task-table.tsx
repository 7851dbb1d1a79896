/*
 * Shows the tasks as a table in which the status, the company's own columns and the links between
 * tasks can be changed in place. Three shared records feed it: the columns, the cell values by
 * task and column, and the links. View keeps all three fresh and builds the column list from the
 * first, while the cells read the other two themselves. Changes go through each record's change
 * method, whose reload then redraws the cells.
 */
import { Columns3, Link2, Plus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Loaded, LoadFailure } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import type { Column } from '#ui/table/columns.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { openTaskDetail } from '../tasks/open-dialogs.ts';
import { stepStatus } from '../tasks/task-actions.ts';
import { createTaskFilters, FILTERS } from '../tasks/task-filters.tsx';
import { COLUMNS, TaskList } from '../tasks/task-list.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { findTask } from '../tasks/task-store.ts';
import { statuses } from '../tasks/task-terms.ts';
import { CustomCell } from './custom-cell.tsx';
import { addCustomField, addDep } from './table-dialogs.tsx';
import { type CustomField, customFields, dependencies, linksOf, taskFields, withoutLink } from './table-records.ts';
import './task-table.css';

/**
 * Created once for the module, so the bar and the list below share the same filter state.
 */
const filters = createTaskFilters(() => [
  FILTERS.project('tblProject'),
  FILTERS.assignee('tblAssignee'),
  FILTERS.priority(),
  FILTERS.status(),
  FILTERS.tag('tblTag'),
]);

/**
 * Clears the link on both tasks and in both directions. If two tasks block each other, removing
 * either badge removes both links.
 */
export function removeDep(taskId: string, otherId: string) {
  return runRequest({ request: () => dependencies.change((all) => withoutLink(all, taskId, otherId)) });
}

function Links({ task }: { task: LocalTask }) {
  const { blocks, blocked } = linksOf(dependencies.data, task.id);
  // An id whose task is not found gives no badge, though the link stays stored. Titles over 24
  // characters are cut to 23 and an ellipsis, so one of 30 takes up 24 places; the full title
  // stays on the badge's title.
  const badges = (ids: string[], lead: string, tone: 'warning' | 'danger') =>
    ids
      .flatMap((id) => findTask(id) ?? [])
      .map(({ id, title }) => (
        <Badge
          key={lead + id}
          tone={tone}
          title={title}
          onRemove={() => removeDep(task.id, id)}
        >{`${lead} ${title.length > 24 ? `${title.slice(0, 23)}…` : title}`}</Badge>
      ));
  return (
    <Row gap="tight">
      {badges(blocks, lang('Blocks', 'Inazuia'), 'warning')}
      {badges(blocked, lang('Blocked by', 'Inazuiwa na'), 'danger')}
      <IconButton icon={Link2} size="small" label={lang('Add link', 'Ongeza kiungo')} onClick={() => addDep(task)} />
    </Row>
  );
}

function StatusCell({ task }: { task: LocalTask }) {
  const { label, tone } = statuses.look(task.status);
  return (
    <Button
      variant="link"
      title={lang('Step to the next status', 'Nenda hali inayofuata')}
      onClick={() => stepStatus(task)}
    >
      <Badge tone={tone}>{label}</Badge>
    </Button>
  );
}

/**
 * Turns a stored column into one that the list can draw. Its value gives a tick as 1 or 0 and
 * leaves the rest as stored, with undefined for a cell never filled in.
 */
function customColumn(field: CustomField): Column<LocalTask> {
  return {
    header: field.label,
    phone: field.type === 'checkbox' ? undefined : 'wide',
    cell: (task) => <CustomCell key={field.id} task={task} field={field} />,
    value(task) {
      const value = taskFields.data?.[task.id]?.[field.id];
      return typeof value === 'boolean' ? Number(value) : value;
    },
  };
}

export function removeColumn(id: string) {
  // Falls back to the id when the columns are not loaded or this one is already gone.
  const name = customFields.data?.find((field) => field.id === id)?.label ?? id;
  return runRequest({
    confirm: {
      message: lang(
        `Remove the column “${name}”? What was filled in goes with it.`,
        `Ondoa safu “${name}”? Yaliyojazwa yataondoka nayo.`,
      ),
      danger: true,
    },
    request: () => customFields.change((all) => all.filter((field) => field.id !== id)),
  });
}

function CellFailure() {
  // The columns are missing here because Loaded looks after them. A record reads as failed only
  // when this device has no copy to stand in. The first failure is shown, but a retry reloads both
  // records.
  const failed = [taskFields, dependencies].map(({ state }) => state.value).find((state) => state.status === 'failed');
  return (
    failed && (
      <LoadFailure failure={failed.failure} onRetry={() => Promise.all([taskFields.reload(), dependencies.reload()])} />
    )
  );
}

export function View() {
  useFresh(customFields.pulled);
  useFresh(taskFields.pulled);
  useFresh(dependencies.pulled);
  // Until the columns are loaded, the menu offers only the adding of one.
  const columnActions = [
    { label: lang('Add column', 'Ongeza safu'), icon: Plus, run: addCustomField },
    ...(customFields.data ?? []).map((field) => ({
      label: `${WORDS.remove()}: ${field.label}`,
      danger: true,
      run: () => removeColumn(field.id),
    })),
  ];
  return (
    <TaskScreen
      title={lang('Table', 'Jedwali')}
      moreActions={[{ label: lang('Columns', 'Safu'), icon: Columns3, actions: columnActions }]}
    >
      <filters.Bar />
      <CellFailure />
      <Loaded resource={customFields}>
        {(fields) => (
          <TaskList
            source={filters.matching.value}
            filterKey={filters.key.value}
            onRowClick={undefined}
            rowActions={(task) => [{ label: WORDS.open(), run: () => openTaskDetail(task.id) }]}
            columns={[
              { ...COLUMNS.title(), cell: (task) => <div class="task-name-cell">{task.title}</div> },
              { ...COLUMNS.status(), cell: (task) => <StatusCell task={task} /> },
              COLUMNS.assignee(),
              COLUMNS.due(),
              ...fields.map(customColumn),
              { header: lang('Links', 'Viungo'), cell: (task) => <Links task={task} /> },
            ]}
          />
        )}
      </Loaded>
    </TaskScreen>
  );
}
