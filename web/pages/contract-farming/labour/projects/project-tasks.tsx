/*
 * Shows the tasks of a project as an indented tree and lets the user add, edit and delete them.
 * Everything is derived from the project detail passed in: the tree from its tasks, and the
 * "starts after" choices from its dependency links. One dialog serves new tasks, sub-tasks and
 * edits, told apart by what the given task already holds. Before an edit is compared with the
 * saved state, the whole project is read again, because a task's links are not part of the task.
 */
import { ChevronDown, Dot, Trash2 } from 'lucide-preact';
import { type ProjectDetail, type ProjectTask, taskTree } from '#contract/farming/labour/projects.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { addAction, editAction } from '../../manage/actions.ts';
import { kept, mayKeepRecords } from '../../oversight/rights.ts';
import { manageData } from '../../store/farm-requests.ts';
import { FAILED, spanText } from '../labour-terms.ts';
import { noNumber, startingValues } from '../sent-fields.ts';
import { PROJECT_WORDS, taskStatuses } from './project-terms.ts';

/**
 * Indent per level of the tree: a task at depth 2 starts 28 px in.
 */
const INDENT_PX = 14;

/**
 * Starting values of a new task. The parent id has no input in the dialog, but it has to be among
 * these keys so that it travels from the stored task or the sub-task action into the request body.
 */
const BLANKS = {
  name: '',
  parentTaskId: '',
  wbsCode: '',
  plannedStartDate: '',
  plannedEndDate: '',
  percentComplete: 0,
  plannedCostTzs: noNumber(),
  actualCostTzs: noNumber(),
  status: 'pending',
};

/**
 * Follows the links from a task to those it waits for: with a link whose taskId is B and whose
 * dependsOnTaskId is A, asking for B gives A. The result keeps the order of tasks, not of links,
 * and a link to a task that is not in the list gives nothing. For a new task the id is undefined,
 * so no link matches.
 */
function awaitedBy({ tasks = [], dependencies = [] }: ProjectDetail, taskId: string | undefined): ProjectTask[] {
  return tasks.filter((task) =>
    dependencies.some((link) => link.taskId === taskId && link.dependsOnTaskId === task.taskId),
  );
}

/**
 * Adds the ids of the awaited tasks to the plain values. Both the form and the fresh read use
 * this, so they are compared in the same shape.
 */
const taskValues = (detail: ProjectDetail, stored: Partial<ProjectTask>) => ({
  ...startingValues(BLANKS, stored),
  dependsOn: awaitedBy(detail, stored.taskId).map((task) => task.taskId),
});

/** Edits the task, or adds one when there is no id. */
function openTaskDialog(detail: ProjectDetail, stored: Partial<ProjectTask>) {
  const { projectId } = detail.project;
  const { taskId } = stored;
  const valuesOf = ({ values }: { values: ReturnType<typeof taskValues> }) => values;
  // Reads the project and prepares values for each of its tasks, as the links needed by taskValues
  // come with the project. The task id stands beside the values so that the edited task can be
  // found again.
  const readTasks = async () =>
    mapResult(
      await manageData.call('GET /contract-farming/projects/:projectId', { params: { projectId } }),
      (current) => (current.tasks ?? []).map((task) => ({ taskId: task.taskId, values: taskValues(current, task) })),
    );
  // The task itself is left out, so it cannot be chosen as its own predecessor.
  const others = (detail.tasks ?? [])
    .filter((task) => task.taskId !== taskId)
    .map((task) => ({ value: task.taskId, label: task.name }));
  // Only an existing task gets a record to compare with; a new one has no saved state yet.
  return openFormDialog({
    title: taskId ? lang('Edit task', 'Hariri kazi') : lang('New task', 'Kazi mpya'),
    initial: taskValues(detail, stored),
    record: taskId
      ? editedRecord(readTasks, 'taskId', { taskId, values: taskValues(detail, stored) }, valuesOf)
      : undefined,
    body: ({ fields }) => (
      <>
        <TextField label={lang('Task name', 'Jina la kazi')} required field={fields.name} />
        <TextField label={lang('WBS code', 'Msimbo wa WBS')} placeholder="1.2" field={fields.wbsCode} />
        <DateField label={PROJECT_WORDS.start()} field={fields.plannedStartDate} />
        <DateField label={PROJECT_WORDS.end()} min={fields.plannedStartDate.value} field={fields.plannedEndDate} />
        <MoneyField label={lang('Planned cost', 'Gharama iliyopangwa')} nullable field={fields.plannedCostTzs} />
        <MoneyField label={lang('Actual cost', 'Gharama halisi')} nullable field={fields.actualCostTzs} />
        <NumberField label={lang('% complete', '% iliyokamilika')} min={0} max={100} field={fields.percentComplete} />
        <SelectField<string> label={WORDS.status()} options={taskStatuses.options()} field={fields.status} />
        <MultiPickerField
          label={lang('Starts after', 'Huanza baada ya')}
          options={others}
          known={others}
          wide
          field={fields.dependsOn}
        />
      </>
    ),
    // The form values are sent as they are, including the parent id and the full list of awaited
    // tasks. The id alone decides between replacing a task and adding one.
    submit: (body) =>
      taskId
        ? manageData.call('PUT /contract-farming/projects/:projectId/tasks/:taskId', {
            params: { projectId, taskId },
            body,
          })
        : manageData.call('POST /contract-farming/projects/:projectId/tasks', { params: { projectId }, body }),
    failure: FAILED.save(),
    success: lang('Task saved', 'Kazi imehifadhiwa'),
  });
}

/**
 * Asks first, and the question tells the user that sub-tasks are not deleted along with their
 * parent. The request is built only when runRequest calls the function.
 */
function deleteTask(projectId: string, { taskId, name }: ProjectTask) {
  return runRequest({
    confirm: {
      message: lang(`Delete "${name}"? Its sub-tasks stay.`, `Futa "${name}"? Kazi zake ndogo zitabaki.`),
      danger: true,
    },
    request: () =>
      manageData.call('DELETE /contract-farming/projects/:projectId/tasks/:taskId', { params: { projectId, taskId } }),
    failure: FAILED.action(),
  });
}

/**
 * Builds the single line under a task's name: period, progress, actual against planned cost, and
 * the tasks it waits for. Missing progress or costs are shown as 0, so a new task still reads as
 * 0% complete. With no awaited tasks the joined names are an empty string, and no "after" text is
 * made.
 */
function taskSummary(detail: ProjectDetail, task: ProjectTask): string {
  const awaited = awaitedBy(detail, task.taskId)
    .map(({ name }) => name)
    .join(', ');
  return dotted(
    spanText(task.plannedStartDate, task.plannedEndDate),
    `${task.percentComplete ?? 0}${lang('% complete', '% imekamilika')}`,
    `${formatMoney(task.actualCostTzs ?? 0)} / ${formatMoney(task.plannedCostTzs ?? 0)}`,
    awaited && lang(`after ${awaited}`, `baada ya ${awaited}`),
  );
}

/**
 * The three ways into the dialog differ in the task they pass: an empty object for a new top-level
 * task, one with only a parent id for a sub-task, and the full task for an edit.
 */
export function TaskTree({ detail }: { detail: ProjectDetail }) {
  const rows = taskTree(detail.tasks ?? []);
  const add = <ActionButtons actions={[addAction(lang('New task', 'Kazi mpya'), () => openTaskDialog(detail, {}))]} />;
  return (
    <Card title={lang('Tasks', 'Kazi')} actions={add} flush>
      {rows.length === 0 && <EmptyState compact>{lang('No tasks yet.', 'Bado hakuna kazi.')}</EmptyState>}
      <ItemList>
        {rows.map(({ task, depth, isParent }) => {
          // A task without a status is shown as pending, the same status that a new task starts
          // with.
          const { label, tone } = taskStatuses.look(task.status ?? 'pending');
          const Mark = isParent ? ChevronDown : Dot;
          // The same actions are offered at each depth, so a sub-task can have sub-tasks of its
          // own.
          const actions = [
            editAction(() => openTaskDialog(detail, task)),
            addAction(lang('Sub-task', 'Kazi ndogo'), () => openTaskDialog(detail, { parentTaskId: task.taskId })),
            kept({
              label: WORDS.delete(),
              icon: Trash2,
              danger: true,
              run: () => deleteTask(detail.project.projectId, task),
            }),
          ];
          // The row opens the edit dialog only for users who may keep records; for others it gets
          // no click handler. The WBS code is added to the title only when there is one, as in
          // "Weeding [1.2]".
          return (
            <Item
              key={task.taskId}
              leading={<Mark size={16} aria-hidden="true" style={{ marginInlineStart: `${depth * INDENT_PX}px` }} />}
              title={task.wbsCode ? `${task.name} [${task.wbsCode}]` : task.name}
              detail={
                <>
                  <Badge tone={tone}>{label}</Badge> {taskSummary(detail, task)}
                </>
              }
              onClick={mayKeepRecords() ? () => openTaskDialog(detail, task) : undefined}
              trailing={<Menu size="small" actions={actions} />}
            />
          );
        })}
      </ItemList>
    </Card>
  );
}
