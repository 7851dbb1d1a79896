/*
 * Shows one task in a drawer, with its facts, the record that raised it, its actions and its tabs.
 * `showTaskDetail` finds the task by id in the shared `tasks` resource, and the drawer passes it
 * to `describe`, which returns everything to be drawn. Fiscal tasks get a receipt tab in place of
 * the files tab, and no action to mark them done or reopen them. The dialog's `close` is handed
 * down to the parts that may end the view.
 */
import { Check, Pencil, RotateCcw, Timer, Trash2 } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { isFiscalTask } from '#contract/teamwork/task-state.ts';
import type { TaskContext } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { statusWords } from '#features/business-overview/invoice-statuses.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { humanizeTaskNote } from '../receipts/fiscal-task.ts';
import { ReceiptSteps } from '../receipts/receipt-steps.tsx';
import { fileCount, isDone, isOverdue, type LocalTask } from '../tasks/local-task.ts';
import { isPageAddress } from '../tasks/page-link.ts';
import { deleteTask, toggleTaskDone } from '../tasks/task-actions.ts';
import { tasks } from '../tasks/task-store.ts';
import { assigneeLabel, priorities, statuses, TASK_WORDS } from '../tasks/task-terms.ts';
import { startTimerForTask } from '../time/timer.ts';
import { TaskFiles } from './task-files.tsx';
import { openTaskForm } from './task-form.tsx';
import { CommentList, SubtaskList } from './task-notes.tsx';

function SourceRecord({ record }: { record: TaskContext }) {
  const { title, href, customerName, date, amount, currencyCode, status } = record;
  // Each fact appears only if the record has it. The amount is compared with undefined, so an
  // amount of 0 is still shown, whereas an empty customer, date or status is left out. The open
  // button depends on `isPageAddress` accepting the `href`.
  return (
    <Card
      title={title}
      actions={
        isPageAddress(href) && (
          <LinkButton size="small" href={href}>
            {WORDS.open()}
          </LinkButton>
        )
      }
    >
      <Facts
        facts={[
          customerName && { label: WORDS.customer(), value: customerName },
          date && { label: WORDS.date(), value: formatCalendarDate(date) },
          amount !== undefined && { label: WORDS.amount(), value: formatMoney(amount, currencyCode) },
          status && { label: WORDS.status(), value: statusWords(status).label },
        ]}
      />
    </Card>
  );
}

function ContextPanel({ taskId }: { taskId: string }) {
  // The context is asked for by the task's id; the id of the source record itself is not sent.
  const source = companyData.useResource('GET /teamwork/tasks/:taskId/context', { params: { taskId } });
  const gone = lang('The record that raised this task no longer exists.', 'Rekodi iliyozalisha kazi hii haipo tena.');
  // Three outcomes are kept apart: a failed request shows the `failed` text, a 'not_found' status
  // warns that the record is gone, and any other status without a context draws nothing.
  return (
    <Loaded
      resource={source}
      failed={lang('The record behind this task could not be loaded.', 'Rekodi ya kazi hii haikupakiwa.')}
    >
      {({ status, context }) =>
        status === 'not_found' ? <Notice tone="warning">{gone}</Notice> : context && <SourceRecord record={context} />
      }
    </Loaded>
  );
}

/**
 * The context panel is mounted only for a task with a `sourceEntityId`, so other tasks make no
 * context request. The due date turns to the danger tone when `isOverdue` says so for today's
 * date.
 */
function Summary({ task }: { task: LocalTask }) {
  const priority = priorities.look(task.priority);
  return (
    <Stack>
      {task.description && <Text block>{humanizeTaskNote(task.description)}</Text>}
      <Facts
        facts={[
          { label: TASK_WORDS.assignee(), value: assigneeLabel(task) },
          { label: TASK_WORDS.priority(), value: priority.label, tone: priority.tone },
          task.dueDate && {
            label: TASK_WORDS.dueDate(),
            value: formatCalendarDate(task.dueDate),
            tone: isOverdue(task, today()) ? 'danger' : undefined,
          },
          task.tags.length > 0 && { label: TASK_WORDS.tags(), value: task.tags.join(', ') },
        ]}
      />
      {task.sourceEntityId && <ContextPanel taskId={task.id} />}
    </Stack>
  );
}

function describe(task: LocalTask, close: () => void): RecordLook {
  const isFiscal = isFiscalTask(task);
  // Only the label and icon depend on the present state; both cases run the same `toggleTaskDone`.
  const toggle = isDone(task)
    ? { label: lang('Reopen', 'Fungua tena'), icon: RotateCcw }
    : { label: lang('Mark done', 'Kamilisha'), icon: Check };
  // The drawer is closed first, so it is no longer in the way when the timer starts.
  function startTimer() {
    close();
    return startTimerForTask(task);
  }
  // A condition that fails leaves `false` in `actions` or `tabs` in place of an entry. Deleting
  // closes the drawer only if `deleteTask` gives a truthy result, so a delete that did not happen
  // leaves the task in view.
  return {
    name: task.title,
    description: task.project,
    badge: statuses.look(task.status),
    summary: <Summary task={task} />,
    actions: [
      !isFiscal && { ...toggle, run: () => toggleTaskDone(task) },
      { label: WORDS.edit(), icon: Pencil, run: () => void openTaskForm(task) },
      { label: lang('Start timer', 'Anza kipima muda'), icon: Timer, run: startTimer },
      { label: WORDS.delete(), icon: Trash2, danger: true, run: async () => (await deleteTask(task)) && close() },
    ],
    tabs: [
      isFiscal && { id: 'receipt', label: WORDS.receipt(), content: <ReceiptSteps task={task} close={close} /> },
      {
        id: 'subtasks',
        label: lang('Subtasks', 'Kazi ndogo'),
        count: task.subtasks.length,
        content: <SubtaskList task={task} />,
      },
      {
        id: 'comments',
        label: lang('Comments', 'Maoni'),
        count: task.comments.length,
        content: <CommentList task={task} />,
      },
      !isFiscal && {
        id: 'files',
        label: lang('Files', 'Faili'),
        count: fileCount(task),
        content: <TaskFiles task={task} />,
      },
    ],
  };
}

export function showTaskDetail(taskId: string): void {
  // The drawer is given a source derived from the task list, not a task object, so what it
  // describes comes from that list. If no task has the id, for example once it is deleted, the
  // derived value is undefined.
  const source = partOf(tasks, (all) => all.find(({ id }) => id === taskId));
  void openDialog((close) => (
    <RecordDrawer source={source} kind={TASK_WORDS.task()} describe={(task) => describe(task, close)} />
  ));
}
