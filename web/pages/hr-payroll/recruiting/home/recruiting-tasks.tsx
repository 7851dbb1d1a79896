/*
 * Shows the recruiting tasks in a card, where one can be added or given another status. The list
 * is created once for the module and passed through `Loaded` to the rows. Adding goes through a
 * form dialog, and a change of status is sent straight from the row's menu. Finished tasks sink to
 * the bottom, and late ones have their details in the danger tone.
 */
import { Plus } from 'lucide-preact';
import { today, formatDayFirst } from '#contract/calendar-day.ts';
import type { RecruitingTask } from '#contract/recruiting/task.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { Button } from '#ui/actions/button.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { employeeName } from '../recruiting-records.ts';
import { failed } from '../recruiting-terms.ts';

/**
 * Each status has its English and Swahili label. The keys are tied to the contract's status type,
 * and the row's menu is built from the same vocabulary.
 */
const TASK_STATUSES = vocabulary<RecruitingTask['status']>({
  todo: ['Todo', 'Kufanya'],
  in_progress: ['Doing', 'Inaendelea'],
  overdue: ['Overdue', 'Imechelewa'],
  done: ['Done', 'Imekamilika'],
});

/**
 * Stands outside the components, so that a new render does not create another list.
 */
const tasks = hrData.list('GET /hr-payroll/recruiting/tasks', 'tasks?');

function openNewRecruitingTask() {
  void openFormDialog({
    title: lang('New Recruiting Task', 'Kazi Mpya ya Uajiri'),
    size: 'small',
    submitLabel: lang('Add Task', 'Ongeza Kazi'),
    busyLabel: lang('Adding…', 'Inaongeza…'),
    initial: { title: '', dueDate: '', assignedToUserId: '' },
    // The title is separated from the rest because it is required and gets trimmed. The due date
    // and the assignee start as empty strings and may stay so; they pass through `filledIn` before
    // they join the body.
    submit: ({ title, ...optional }) =>
      hrData.call('POST /hr-payroll/recruiting/tasks', { body: { title: title.trim(), ...filledIn(optional) } }),
    failure: lang('Could not add task.', 'Imeshindwa kuongeza kazi.'),
    success: lang('Task added', 'Kazi imeongezwa'),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Title', 'Kichwa')}
          placeholder={lang('e.g. Review applications', 'mf. Pitia maombi')}
          field={fields.title}
          required
        />
        <DateField label={lang('Due Date', 'Tarehe ya Mwisho')} field={fields.dueDate} />
        <EmployeeField label={lang('Assigned To', 'Amekabidhiwa')} field={fields.assignedToUserId} />
      </>
    ),
  });
}

function TaskItem({ task }: { task: RecruitingTask }) {
  const { title, dueDate, status } = task;
  // Late means marked overdue, with or without a due date, or not done with a due date before
  // today. A task due yesterday is late, one due today is not, and a done task is not late however
  // old its date.
  const isLate = status === 'overdue' || (status !== 'done' && dueDate && dueDate < today());
  // Offers the current status too, with a check mark, so the menu shows where the task stands as
  // well as where it can go.
  const choices = TASK_STATUSES.options().map(({ value, label }) => ({
    label,
    checked: value === status,
    run: () =>
      runRequest({
        // The task itself serves as `params`, since it has the `taskId` that the route names. The
        // body holds just the new status, so title, date and assignee are not sent back.
        request: () =>
          hrData.call('PATCH /hr-payroll/recruiting/tasks/:taskId', { params: task, body: { status: value } }),
        failure: failed(),
      }),
  }));
  const detail = dotted(formatDayFirst(dueDate), employeeName(task.assignedToUserId));
  // The title is struck through by status alone, while the tone of the details follows `isLate`; a
  // done task therefore never shows both.
  return (
    <Item
      title={status === 'done' ? <s class="muted">{title}</s> : title}
      detail={<Text tone={isLate ? 'danger' : undefined}>{detail}</Text>}
      trailing={<Menu size="small" label={TASK_STATUSES.label(status)} actions={choices} />}
    />
  );
}

/**
 * Subtracts the flags as 0 or 1: open against done gives −1 and puts the open task first. Two
 * alike give 0, and as the sort is stable they keep the order in which the list holds them.
 */
const doneLast = (first: RecruitingTask, second: RecruitingTask) =>
  Number(first.status === 'done') - Number(second.status === 'done');

export function RecruitingTasks() {
  useFresh(tasks);
  const add = (
    <Button icon={Plus} onClick={openNewRecruitingTask}>
      {lang('New task', 'Kazi mpya')}
    </Button>
  );
  // The empty text is chosen only after loading, so it is not mistaken for a list still on its
  // way. `toSorted` works on a copy and leaves the shared list untouched.
  return (
    <Card title={lang('Tasks', 'Kazi')} actions={add}>
      <Loaded resource={tasks}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState compact>{lang('No tasks yet.', 'Bado hakuna kazi.')}</EmptyState>
          ) : (
            <ItemList>
              {all.toSorted(doneLast).map((task) => (
                <TaskItem key={task.taskId} task={task} />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}
