/*
 * Opens the dialog that creates or edits a task, and tells the assignee once it is saved. `submit`
 * trims the text and passes the saved id and values on to `onSaved`, which logs the change and
 * decides whether a notice is due. `untold` is shared by all openings of the form, so a notice
 * held back by one save can go out after a later one.
 */
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TagsField } from '#ui/form/tags-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import type { LocalTask } from '../tasks/local-task.ts';
import { logCreated, logUpdated, taskFailure } from '../tasks/task-actions.ts';
import { BLANK_TASK, newTaskSaver, type TaskValues, updateTask } from '../tasks/task-requests.ts';
import { taskGroups, tasks } from '../tasks/task-store.ts';
import { assigneeLabel, priorities, statuses, TASK_WORDS } from '../tasks/task-terms.ts';
import { assigneeOptions, myAssigneeId, unlistedMembers } from '../tasks/team.ts';
import { notifyAssignee } from './assignment-notice.ts';

/** What the task holds stays on offer, though its group was deleted or its holder is no employee. */
function offering(none: string, options: Option[], held: Option): Option[] {
  // With options Sales and Ops and a held value Old, the list is the empty choice, Sales, Ops,
  // Old. An empty held value needs no entry, as the first choice already stands for it.
  const isOffered = !held.value || options.some(({ value }) => value === held.value);
  return [{ value: '', label: none }, ...options, ...(isOffered ? [] : [held])];
}

function groupOptions(held: string): Option[] {
  // Archived groups are not offered for new use, but a task already in one keeps it through
  // `offering`.
  const open = (taskGroups.data ?? []).filter(({ status }) => status !== 'archived');
  const options = open.map(({ name }) => ({ value: name, label: name }));
  return offering(lang('No project', 'Bila mradi'), options, { value: held, label: held });
}

function unlistedHint(): string | undefined {
  const names = unlistedMembers().map(memberDisplayName);
  if (names.length === 0) return undefined;
  // Five names show as the first three and an ellipsis; exactly three show without one.
  const shown = names.slice(0, 3).join(', ') + (names.length > 3 ? '…' : '');
  return lang(
    `Not in HR, so not on this list: ${shown}.`,
    `${names.length === 1 ? 'Hayupo HR, kwa hiyo hayupo' : 'Hawapo HR, kwa hiyo hawapo'} kwenye orodha hii: ${shown}.`,
  );
}

/**
 * Narrows a task to the eight fields the form edits, so its id, comments and subtasks stay out of
 * the form's values.
 */
const valuesOf = ({ title, description, project, assignee, priority, status, dueDate, tags }: TaskValues) => ({
  title,
  description,
  project,
  assignee,
  priority,
  status,
  dueDate,
  tags,
});

/** The task and what is kept beside it are read apart. */
async function readTasks() {
  // Either failure is returned as it stands, the list's first, so the form never takes a half-read
  // task for the stored one.
  const [listed, details] = await tasks.reload();
  if (!listed.ok) return listed;
  return details.ok ? succeed(tasks.all) : details;
}

/** Tasks that were corrected too late. Their assignees are told once that is put right: it may be another person. */
const untold = new Set<string>();

export async function openTaskForm(task?: LocalTask, defaults: Partial<TaskValues> = {}): Promise<void> {
  // `defaults` count only for a new task; when one is edited they are ignored.
  const initial = task ? valuesOf(task) : { ...BLANK_TASK, ...defaults };
  const holder = { value: initial.assignee, label: task ? assigneeLabel(task) : '' };
  // Made once per opening, not per submit, so repeated tries from the same dialog go through the
  // same saver.
  const createTask = newTaskSaver();

  await openFormDialog({
    title: task ? lang('Edit Task', 'Hariri Kazi') : TASK_WORDS.newTask(),
    submitLabel: task ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Create Task', 'Unda Kazi'),
    discardMessage: TASK_WORDS.discard(),
    initial,
    record: editedRecord(readTasks, 'id', task, valuesOf),
    failure: taskFailure(),
    async submit(typed, stored) {
      const values = { ...typed, title: typed.title.trim(), description: typed.description.trim() };
      // The values in `stored` are laid over the task the form was opened with before `updateTask`
      // compares or saves anything with it. The trimmed values travel with the id, so the log and
      // the notice use what was sent.
      return mapResult(await (task ? updateTask({ ...task, ...stored }, values) : createTask(values)), (taskId) => ({
        taskId,
        values,
      }));
    },
    onSaved({ taskId, values }, _typed, warning) {
      (task ? logUpdated : logCreated)(values.title);
      // `delete` returns true if the id was waiting, and it must come first: after a changed
      // assignee the `||` would skip it and leave the mark behind. A save with a warning adds the
      // id and sends nothing; the next save without one finds it and sends the notice, even if the
      // assignee is the same.
      const isNews = untold.delete(taskId) || values.assignee !== task?.assignee;
      // For a new task the assignee is compared with undefined, so it always counts as news. The
      // list then rules out an unassigned task and one the user gave to themselves.
      if (warning) untold.add(taskId);
      else if (isNews && !['', myAssigneeId()].includes(values.assignee)) notifyAssignee(taskId, values, Boolean(task));
    },
    body: ({ fields }) => (
      <>
        <TextField
          id="mt-title"
          field={fields.title}
          label={lang('Title', 'Jina')}
          required={lang('Task title is required.', 'Jina la kazi linahitajika.')}
          maxLength={300}
          wide
          autoFocus
        />
        <TextAreaField id="mt-desc" field={fields.description} label={WORDS.description()} rows={3} wide />
        <SelectField
          id="mt-assignee"
          field={fields.assignee}
          label={TASK_WORDS.assignee()}
          hint={unlistedHint()}
          options={offering(TASK_WORDS.unassigned(), assigneeOptions(), holder)}
        />
        <DateField id="mt-due" field={fields.dueDate} label={TASK_WORDS.dueDate()} />
        <SelectField
          id="mt-priority"
          field={fields.priority}
          label={TASK_WORDS.priority()}
          options={priorities.options()}
        />
        <SelectField id="mt-status" field={fields.status} label={WORDS.status()} options={statuses.options()} />
        <SelectField
          id="mt-project"
          field={fields.project}
          label={TASK_WORDS.project()}
          options={groupOptions(initial.project)}
        />
        <TagsField id="mt-tags" field={fields.tags} label={TASK_WORDS.tags()} />
      </>
    ),
  });
}
