/*
 * Holds the shared list of goals and the actions that create, update and delete them. Progress is
 * sent as a percentage from 0 to 100: a new goal derives it from its current and target values,
 * while an update takes the number entered. Creating and updating go through form dialogs, and
 * deleting asks for confirmation through runRequest.
 */
import type { CheckIn, Goal } from '#contract/hr-payroll/goal.ts';
import { clamp, wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { goalCategories, goalStatuses } from '#features/hr/terms.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { selectAnEmployee } from '../common-words.ts';

const CHECK_IN_STATUSES = ['on-track', 'at-risk', 'completed'] as const;

export const goals = hrData.list('GET /hr-payroll/goals', 'goals?');

/**
 * Values outside the range are moved to the nearest end, so 130 becomes 100 and -5 becomes 0.
 */
const asPercent = (value: number) => clamp(value, 0, 100);

interface Measure {
  target: number | null;
  current: number | null;
}

/**
 * A current value of 30 against a target of 120 gives 25, and 150 against 100 is held at 100. A
 * missing value or a target of zero or less gives undefined, as no percentage can be worked out. A
 * current value of 0 is a real measurement and gives 0.
 */
function startingProgress({ target, current }: Measure): number | undefined {
  return current !== null && target !== null && target > 0 ? asPercent(wholePercentOf(current, target)) : undefined;
}

export function openGoalDialog() {
  // Declared as Measure so that the form's fields are typed to take numbers later, and not as null
  // alone.
  const unmeasured: Measure = { target: null, current: null };
  return openFormDialog({
    id: 'newGoalModal',
    messageId: 'goal-err',
    title: lang('New Goal', 'Lengo Jipya'),
    submitLabel: lang('Create Goal', 'Unda Lengo'),
    busyLabel: lang('Creating…', 'Inaunda…'),
    initial: { title: '', employeeId: '', category: 'performance', metric: '', dueDate: '', ...unmeasured },
    // Optional texts left blank are sent as undefined and not as empty strings. The numbers use ??
    // because || would also discard an entered 0.
    submit: (values) =>
      hrData.call('POST /hr-payroll/goals', {
        body: {
          employeeId: values.employeeId,
          title: values.title.trim(),
          category: values.category,
          createdByUserId: actingUserId(),
          metric: values.metric.trim() || undefined,
          dueDate: values.dueDate || undefined,
          target: values.target ?? undefined,
          current: values.current ?? undefined,
          progress: startingProgress(values),
        },
      }),
    success: lang('Goal created', 'Lengo limeundwa'),
    body: ({ fields }) => (
      <>
        <TextField
          id="goal-title"
          label={lang('Title', 'Kichwa')}
          field={fields.title}
          required={lang('Title is required.', 'Kichwa kinahitajika.')}
          wide
        />
        <EmployeeField id="goal-emp" field={fields.employeeId} required={selectAnEmployee()} />
        <SelectField
          id="goal-cat"
          label={WORDS.category()}
          field={fields.category}
          options={goalCategories.options()}
        />
        <TextField
          id="goal-metric"
          label={lang('Metric', 'Kipimo')}
          placeholder={lang('e.g. New customers', 'mf. Wateja wapya')}
          field={fields.metric}
        />
        <DateField id="goal-due" label={lang('Due date', 'Tarehe ya mwisho')} field={fields.dueDate} />
        <NumberField id="goal-target" label={lang('Target', 'Lengo')} field={fields.target} nullable />
        <NumberField
          id="goal-current"
          label={lang('Current value', 'Kiwango cha sasa')}
          field={fields.current}
          nullable
        />
      </>
    ),
  });
}

interface ProgressValues {
  progress: number | null;
  /**
   * The empty string is the "keep" choice, which leaves the status out of the update.
   */
  status: NonNullable<CheckIn['status']> | '';
  note: string;
}

/**
 * Supplies the form's first values and is also handed to editedRecord, so both read a goal in the
 * same way. Status and note start empty whatever the goal holds, since they belong to the new
 * check-in.
 */
const progressOf = ({ progress }: Goal): ProgressValues => ({ progress, status: '', note: '' });

export function updateGoalProgress(goal: Goal) {
  // Only the check-in statuses are offered, under the labels that goalStatuses gives them.
  const statuses: { value: NonNullable<CheckIn['status']> | ''; label: string }[] = [
    { value: '', label: lang('— keep —', '— acha ilivyo —') },
    ...CHECK_IN_STATUSES.map((value) => ({ value, label: goalStatuses.label(value) })),
  ];
  return openFormDialog<ProgressValues, unknown>({
    title: lang('Update Goal Progress', 'Sasisha Maendeleo ya Lengo'),
    description: goal.title,
    submitLabel: lang('Save Progress', 'Hifadhi Maendeleo'),
    busyLabel: WORDS.saving(),
    initial: progressOf(goal),
    record: editedRecord(goals, 'goalId', goal, progressOf),
    // Only an empty field is refused here. A number outside 0–100 passes and is brought into range
    // on submit.
    validate: ({ progress }) => ({ progress: progress === null && lang('Enter a number 0–100.', 'Weka namba 0–100.') }),
    // Truncation comes before the clamp, so 62.9 is sent as 62 and 130 as 100. The fallback to 0
    // satisfies the type, as validation turns away null.
    submit: ({ progress, status, note }) =>
      hrData.call('PATCH /hr-payroll/goals/:goalId', {
        params: goal,
        body: {
          progress: asPercent(Math.trunc(progress ?? 0)),
          status: status || undefined,
          note: note.trim() || undefined,
        },
      }),
    failure: lang('Update failed.', 'Imeshindwa kusasisha.'),
    success: lang('Goal updated', 'Lengo limesasishwa'),
    body: ({ fields }) => (
      <>
        <NumberField label={lang('Progress (%)', 'Maendeleo (%)')} field={fields.progress} nullable />
        <SelectField label={WORDS.status()} field={fields.status} options={statuses} />
        <TextAreaField
          label={lang('Check-in Note', 'Maelezo ya Tathmini')}
          placeholder={lang('Optional progress note', 'Maelezo ya maendeleo (si lazima)')}
          field={fields.note}
          rows={2}
        />
      </>
    ),
  });
}

/**
 * The title is quoted in the question so that the user can tell which goal is about to go.
 */
export function deleteGoal(goal: Goal) {
  return runRequest({
    confirm: lang(`Delete the goal "${goal.title}"?`, `Futa lengo "${goal.title}"?`),
    // The whole goal serves as params, from which the path needs goalId.
    request: () => hrData.call('DELETE /hr-payroll/goals/:goalId', { params: goal }),
    success: lang('Goal deleted', 'Lengo limefutwa'),
  });
}
