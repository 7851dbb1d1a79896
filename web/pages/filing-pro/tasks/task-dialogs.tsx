/*
 * Opens the dialogs for working with a filing task: a form that creates one, a small form that
 * assigns one, and a view of its details. Both forms send their values through `filingData`, then
 * hand the returned task to `mirrorInTeamwork`. Creating waits for that copy to finish, while
 * assigning starts it and moves on. The detail view sends nothing itself: it reads the loaded
 * lists and takes its buttons from `taskActions`.
 */
import { dueDayOf, filingIdOf, type FilingTask, isFiled, type NewFilingTask } from '#contract/filing-pro/filing.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { filingData, filingName, filings, filingTasks } from '../filings/filing-data.ts';
import { errorWording, FILING_WORDS } from '../words.ts';
import { priorities, priorityOf, statusOf, taskActions, taskStatuses } from './task-actions.ts';
import { assigneeName, filingOfTask, mirrorInTeamwork } from './teamwork-mirror.ts';

/**
 * Shared by both forms, which differ in one rule: a new task may be left without an assignee, so
 * `required` defaults to false, while the assign dialog turns it on. The options are undefined,
 * not an empty list, until `teamMembers` has data.
 */
function AssigneeField({ field, required = false }: { field: Field<string>; required?: boolean }) {
  return (
    <PickerField
      field={field}
      required={required}
      label={FILING_WORDS.assignTo()}
      options={teamMembers.data?.map(memberOption)}
      madeFrom={teamMembers}
      ofPeople
      placeholder={lang('Search team members...', 'Tafuta wanatimu...')}
      noMatch={lang('No members found', 'Hakuna wanatimu waliopatikana')}
    />
  );
}

/**
 * Offers only filings that are not yet filed, each with its period beside the name and its due day
 * as the aside. Gives undefined while `filings` has no data, so "not loaded" stays distinct from
 * "none left to pick".
 */
function filingOptions() {
  return filings.data
    ?.filter((filing) => !isFiled(filing))
    .map((filing) => ({
      value: filingIdOf(filing),
      label: dotted(filingName(filing), filing.period),
      aside: formatCalendarDate(dueDayOf(filing)),
    }));
}

/**
 * Values in `given` replace the blank defaults, so `openTaskForm({ filingId: 'f1' })` opens with
 * that filing chosen and the priority still 'normal'. The spread also copies a key that is present
 * but undefined, so leave a key out to keep its default.
 */
export async function openTaskForm(given: Partial<NewFilingTask> = {}) {
  const initial = {
    title: '',
    description: '',
    priority: 'normal',
    dueDate: '',
    filingId: '',
    assignedToUserId: '',
    ...given,
  };
  const task = await openFormDialog({
    title: FILING_WORDS.addTask(),
    initial,
    // The creator is added after the spread, so it wins over a `createdByUserId` that came in
    // through the form values.
    submit: (values) =>
      filingData.call('POST /filing-pro/tasks', { body: { ...values, createdByUserId: actingUserId() } }),
    success: lang('Task created', 'Kazi imeongezwa'),
    failure: errorWording(),
    // `filingOptions()` is called inside the body, so the choices are worked out when the form is
    // drawn and not fixed when the dialog is opened.
    body: ({ fields }) => (
      <>
        <TextField wide required field={fields.title} label={lang('Title', 'Kichwa')} />
        <PickerField
          field={fields.filingId}
          label={FILING_WORDS.filing()}
          options={filingOptions()}
          madeFrom={filings}
        />
        <AssigneeField field={fields.assignedToUserId} />
        <DateField field={fields.dueDate} label={FILING_WORDS.dueDate()} />
        <SelectField<string> field={fields.priority} label={FILING_WORDS.priority()} options={priorities.options()} />
        <TextAreaField wide field={fields.description} label={WORDS.description()} />
      </>
    ),
  });
  // A falsy result means that no task was saved, so there is nothing to copy. The last argument is
  // empty because the saved task already carries the assignee picked in the form; a task without
  // one makes `mirrorInTeamwork` return at once.
  if (task) await mirrorInTeamwork(task, filingOfTask(task), '');
}

export function openAssignDialog({ taskId, title }: FilingTask) {
  return openFormDialog({
    title: lang('Assign Task', 'Kabidhi Kazi'),
    description: title,
    size: 'small',
    submitLabel: lang('Assign', 'Kabidhi'),
    initial: { userId: '' },
    submit: (body) =>
      filingData.call('PATCH /filing-pro/tasks/:taskId/assign', { bare: true, params: { taskId }, body }),
    // The picked `userId` goes along as a fallback for a reply that does not name the assignee. No
    // filing is passed, so the copy carries the general label 'Filing'. `void` marks that the
    // dialog does not wait for the copy.
    onSaved: (task, { userId }) => void mirrorInTeamwork(task, undefined, userId),
    success: lang('Task assigned', 'Kazi imekabidhiwa'),
    failure: errorWording(),
    body: ({ fields }) => <AssigneeField required field={fields.userId} />,
  });
}

export function openTaskDetail(opened: FilingTask) {
  return openDialog((close) => {
    // Looks the task up by id each time this callback runs, so the details follow the loaded list
    // and not the object that was clicked. The clicked object serves while the list has no data or
    // no longer holds the task.
    const task = filingTasks.data?.find(({ taskId }) => taskId === opened.taskId) ?? opened;
    // Undefined when the task has no matching filing or the filings are not loaded; the filing row
    // below then has no value.
    const filing = filingOfTask(task);
    return (
      <Dialog title={task.title} footer={<ActionButtons size="medium" actions={taskActions(task, close)} />}>
        <Facts
          facts={[
            { label: WORDS.status(), value: taskStatuses.label(statusOf(task)) },
            { label: FILING_WORDS.filing(), value: filing && dotted(filingName(filing), filing.period) },
            { label: lang('Assignee', 'Mhusika'), value: assigneeName(task.assignedToUserId) },
            { label: FILING_WORDS.dueDate(), value: formatCalendarDate(dueDayOf(task)) },
            { label: FILING_WORDS.priority(), value: priorities.label(priorityOf(task)) },
            task.description && { label: WORDS.description(), value: task.description, wide: true },
          ]}
        />
      </Dialog>
    );
  });
}
