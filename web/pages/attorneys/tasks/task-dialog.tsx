/*
 * Opens the form that adds or edits a task together with the client and case it belongs to. These
 * are two records: storeTask writes the task first, and taskSaver then writes the link under the
 * id that came back. The caller passes the present link in, as it isn't read here. Editing a
 * linked task without passing it would open with client and case blank, and saving would store
 * them blank.
 */
import type { TaskLink } from '#contract/attorneys/task-requests.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { keptTogether } from '../field-log/draft-rules.ts';
import { firm, matters } from '../firm-data.ts';
import { firmFailure, titleNeeded } from '../firm-failures.ts';
import { ClientPicker, MatterPicker } from '../pickers/record-pickers.tsx';
import { firmTeam, teamMemberName } from '../pickers/team.ts';
import { readTask, taskPriorities } from './task-data.ts';

type Linked = Pick<TaskLink, 'clientId' | 'matterId'>;

/**
 * A new task starts out assigned to the acting user with normal priority. The due date is cut to
 * its first ten characters, which drops a time of day and leaves the calendar day for the date
 * field.
 */
function valuesOf({ clientId = '', matterId = '' }: Linked, task: ListedTask | undefined) {
  return {
    title: task?.title ?? '',
    description: task?.description ?? '',
    assignedToUserId: task?.assignedToUserId ?? actingUserId(),
    dueDate: task?.dueDate?.slice(0, 10) ?? '',
    priority: task?.priority ?? 'normal',
    clientId,
    matterId,
  };
}

type Values = ReturnType<typeof valuesOf>;

/**
 * The default for taskId applies when the saver passes undefined, as it does on its first try: an
 * edit then uses the id of the task being edited, while a new task still has none and is created.
 */
async function storeTask(
  fields: Omit<Values, keyof Linked>,
  task: ListedTask | undefined,
  taskId = task?.taskId,
): Promise<Result<string>> {
  // The team may not have loaded, or the assignee may have left it: an unchanged one keeps the stored name.
  const storedName = fields.assignedToUserId === task?.assignedToUserId ? task.assignedToName : undefined;
  const body = { ...fields, assignedToName: teamMemberName(fields.assignedToUserId) || storedName };
  if (taskId) {
    const changed = await companyData.call('PUT /teamwork/tasks/:taskId', { params: { taskId }, body });
    return mapResult(changed, () => taskId);
  }
  // Only a new task is given a source module and a creator. An edit doesn't send them, so it makes
  // no claim on a task that another module raised. 'attorneys' is also what firmTasks asks for,
  // which is how the new task gets into that list.
  const created = await companyData.call('POST /teamwork/tasks', {
    body: { ...body, sourceModule: 'attorneys', createdByUserId: actingUserId() },
  });
  return mapResult(created, ({ taskId }) => taskId);
}

/** When the link to the case is refused, the next try goes on with the task that this one made. */
function taskSaver(task: ListedTask | undefined): (values: Values) => Promise<Result> {
  // Lives as long as the returned function. openTaskDialog makes a new saver for each dialog, so
  // an id is never carried over from one new task to the next.
  let taskId: string | undefined;
  return async ({ clientId, matterId, ...fields }) => {
    const stored = await storeTask(fields, task, taskId);
    if (!stored.ok) return stored;
    // Kept before the link is tried. If it were set afterwards, a refused link would lose the id,
    // and pressing save again would create a second task instead of updating the first.
    taskId = stored.data;
    return firm.call('PUT /attorneys/task-links/:taskId', { params: { taskId }, body: { clientId, matterId } });
  };
}

function assigneeOptions(): Option[] {
  const me = actingUserId();
  // The acting user is taken out of the team because the list already opens with them as "Me".
  // Before the team has loaded, "Me" is the only choice.
  const others = firmTeam.data?.assignable.filter(({ value }) => value !== me) ?? [];
  return [{ value: me, label: lang('Me', 'Mimi') }, ...others];
}

export function openTaskDialog(link: Linked = {}, task?: ListedTask) {
  return openFormDialog({
    title: task ? lang('Edit task', 'Hariri kazi') : lang('Add task', 'Ongeza kazi'),
    discardMessage: lang('Discard your changes and close this dialog?', 'Tupa mabadiliko yako na ufunge dirisha hili?'),
    initial: valuesOf(link, task),
    record: editedRecord(readTask, 'taskId', task, (stored) => valuesOf(link, stored)),
    submit: taskSaver(task),
    success: lang('Task saved', 'Kazi imehifadhiwa'),
    failure: firmFailure(lang('Could not save task', 'Imeshindwa kuhifadhi kazi')),
    // Client and case are kept in step from both sides: a new client goes through keptTogether
    // with the present values and the known cases, and picking a case fills in its client. A case
    // without a client leaves the chosen client alone. The stored assignee name serves as
    // placeholder for when that person isn't among the options.
    body: ({ fields, set, values }) => (
      <>
        <TextField wide required={titleNeeded()} field={fields.title} label={lang('Title', 'Kichwa')} maxLength={300} />
        <ClientPicker
          field={fields.clientId}
          label={lang('Client', 'Mteja')}
          onChange={(clientId) => set(keptTogether({ clientId }, values, matters.data))}
        />
        <MatterPicker
          field={fields.matterId}
          label={lang('Case', 'Shauri')}
          clientId={fields.clientId.value}
          onSelect={({ clientId }) => clientId && set({ clientId })}
        />
        <SelectField
          wide
          field={fields.assignedToUserId}
          label={lang('Assignee', 'Mhusika')}
          options={assigneeOptions()}
          placeholder={task?.assignedToName}
        />
        <DateField field={fields.dueDate} label={lang('Due date', 'Tarehe ya mwisho')} />
        <SelectField
          field={fields.priority}
          label={lang('Priority', 'Kipaumbele')}
          options={taskPriorities.options()}
        />
        <TextAreaField wide field={fields.description} label={WORDS.description()} />
      </>
    ),
  });
}
