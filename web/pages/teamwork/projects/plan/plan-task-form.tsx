/*
 * Builds the dialog that adds a task to a project's plan or edits a stored one. `planValues` turns
 * a task into form values, `PlanFields` draws them, and `save` sends them. Whether a stored task
 * was passed decides the title, the messages and the choice between POST and PUT. `editTaskModal`
 * is the way in for callers that hold only a task id: it reads the task first, then opens the same
 * form.
 */
import type { Project } from '#contract/teamwork/project.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { readTask } from '../../tasks/task-requests.ts';
import { editTitle, FormNote, given, refusedAs, savedKeeping } from '../project-forms.tsx';
import { planStatuses, PROJECT_WORDS } from '../project-terms.ts';

/**
 * Without a task this gives the blanks of a new one. Dates are cut to their day, so
 * `2025-03-04T00:00:00Z` becomes `2025-03-04`. Duration and progress start as null rather than 0,
 * which keeps "not reported" apart from a real zero. A failed task opens as pending, and saving it
 * with the status untouched sends `pending`.
 */
function planValues(task?: TeamworkTask) {
  return {
    title: task?.title ?? '',
    status: !task || task.status === 'failed' ? 'pending' : task.status,
    startDate: task?.startDate?.slice(0, 10) ?? '',
    dueDate: task?.dueDate?.slice(0, 10) ?? '',
    durationDays: task?.durationDays ?? null,
    percentComplete: task?.percentComplete ?? null,
    sectionName: task?.sectionName ?? '',
    isMilestone: task?.isMilestone ?? false,
    parentTaskId: task?.parentTaskId ?? '',
    predecessorIds: task?.predecessorIds ?? [],
  };
}

type Values = ReturnType<typeof planValues>;

/**
 * Labels of the fields that `save` passes through `given`, which are the ones that cannot be
 * emptied. The form and the success message both take their wording from here, so they name a
 * field alike. The keys must match those of `planValues`, because `savedKeeping` looks up the old
 * and new values by them. It is a function so that `lang` runs at each use and not once at import.
 */
const keptLabels = () => ({
  startDate: PROJECT_WORDS.start(),
  dueDate: PROJECT_WORDS.due(),
  durationDays: lang('Duration (days)', 'Muda (siku)'),
  percentComplete: PROJECT_WORDS.progress(),
  sectionName: lang('Section', 'Sehemu'),
});

/**
 * Sends the form, as an update when `stored` is given and as a new task otherwise.
 */
function save({ projectId }: Project, values: Values, stored?: TeamworkTask): Promise<Result> {
  const { title, status, isMilestone, parentTaskId, predecessorIds } = values;
  // Blank dates, numbers and section become undefined through `given`, while a progress of 0 is
  // kept. The parent and the predecessors follow another rule, so that a link can be removed. If
  // the stored task has parent `A` and the user picks the dash, `parentTaskId: ''` is sent; a task
  // that had no parent sends no such key. A stored predecessor list counts even when it is empty,
  // since an empty array is truthy.
  const fields = {
    title,
    status,
    startDate: given(values.startDate),
    dueDate: given(values.dueDate),
    durationDays: given(values.durationDays),
    percentComplete: given(values.percentComplete),
    sectionName: given(values.sectionName),
    ...((parentTaskId || stored?.parentTaskId) && { parentTaskId }),
    ...((predecessorIds.length > 0 || stored?.predecessorIds) && { predecessorIds }),
  };
  // An update sends `isMilestone` even when false, so that the tick can be taken away. A new task
  // sends it only when ticked.
  return stored
    ? companyData.call('PUT /teamwork/tasks/:taskId', {
        params: stored,
        body: { ...fields, taskId: stored.taskId, isMilestone },
      })
    : companyData.call('POST /teamwork/tasks', {
        body: { ...fields, projectId, createdByUserId: actingUserId(), isMilestone: isMilestone || undefined },
      });
}

function PlanFields({
  fields,
  projectId,
  taskId,
}: {
  fields: Fields<Values>;
  projectId: string;
  taskId: string | undefined;
}) {
  // The parent and predecessor pickers both choose from the project's own tasks. Until the list
  // has arrived they have no tasks to offer.
  const plan = companyData.useList('GET /teamwork/projects/:projectId/wbs', 'tasks', { params: { projectId } });
  // A task cannot be its own parent or come after itself, so the one being edited is left out.
  // When adding, `taskId` is undefined and the whole plan stays in the list.
  const others = (plan.data ?? [])
    .filter((task) => task.taskId !== taskId)
    .map((task) => ({ value: task.taskId, label: `${task.wbsCode} ${task.title}` }));
  const labels = keptLabels();
  return (
    <>
      <TextField
        id="pmtTitle"
        field={fields.title}
        label={lang('Title', 'Jina')}
        required={lang('A task needs a title.', 'Kazi inahitaji jina.')}
        maxLength={300}
        wide
        autoFocus
      />
      <SelectField id="pmtStatus" field={fields.status} label={WORDS.status()} options={planStatuses.options()} />
      <TextField id="pmtSection" field={fields.sectionName} label={labels.sectionName} maxLength={160} />
      <DateField id="pmtStart" field={fields.startDate} label={labels.startDate} />
      <DateField id="pmtDue" field={fields.dueDate} label={labels.dueDate} />
      <NumberField
        id="pmtDuration"
        field={fields.durationDays}
        label={labels.durationDays}
        placeholder={lang('blank = not estimated', 'wazi = haujakadiriwa')}
        min={0.001}
        nullable
      />
      <NumberField
        id="pmtPercent"
        field={fields.percentComplete}
        label={labels.percentComplete}
        placeholder={lang('blank = not reported', 'wazi = hayajaripotiwa')}
        min={0}
        max={100}
        suffix="%"
        nullable
      />
      <SelectField<string>
        field={fields.parentTaskId}
        label={lang('Part of', 'Ni sehemu ya')}
        options={[{ value: '', label: '—' }, ...others]}
      />
      <MultiPickerField
        field={fields.predecessorIds}
        label={lang('Starts after', 'Huanza baada ya')}
        options={others}
        madeFrom={plan}
      />
      <CheckboxField
        id="pmtMilestone"
        field={fields.isMilestone}
        label={lang('Milestone — zero duration', 'Hatua muhimu — haina muda')}
        wide
      />
      <FormNote>
        {lang(
          'A blank duration or progress is recorded as not reported, not as zero. Only tasks with a date and a duration appear on the timeline.',
          'Muda au maendeleo yaliyoachwa wazi hayahesabiwi kama sifuri. Ratiba huonyesha kazi zenye tarehe na muda tu.',
        )}
      </FormNote>
    </>
  );
}

/**
 * Leave out `stored` to add a task.
 */
export function openPlanTaskForm(project: Project, stored?: TeamworkTask): void {
  // Kept for the life of the dialog, because the success message compares it with the submitted
  // values. If the section was `Roof` and is submitted blank, the message says that the section
  // kept its value.
  const initial = planValues(stored);
  void openFormDialog({
    title: stored ? editTitle(stored.title) : lang('Add Tasks', 'Ongeza Kazi'),
    initial,
    record: editedRecord(readTask, 'taskId', stored, planValues),
    submit: (values) => save(project, values, stored),
    success: (_, values) =>
      stored ? savedKeeping(initial, values, keptLabels()) : lang('Task added.', 'Kazi imeongezwa.'),
    failure: refusedAs(
      stored
        ? lang('Could not save the task', 'Imeshindwa kuhifadhi kazi')
        : lang('Could not add the task', 'Imeshindwa kuongeza kazi'),
    ),
    body: ({ fields }) => <PlanFields fields={fields} projectId={project.projectId} taskId={stored?.taskId} />,
  });
}

/**
 * Takes an id because the plan lists hold outlined tasks, while the form needs the stored record
 * that `readTask` brings.
 */
export async function editTaskModal(project: Project, taskId: string): Promise<void> {
  const read = await forDialog(readTask(taskId));
  // With no answer from `forDialog` there is nothing to open or report. A failed read does give an
  // answer, and is told in a toast below.
  if (!read) return;
  if (read.ok) openPlanTaskForm(project, read.data);
  else toast(failureText(read, refusedAs(lang('Could not read the task', 'Imeshindwa kusoma kazi'))), 'error');
}
