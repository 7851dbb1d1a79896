/*
 * Shows the firm's tasks as a table that can be narrowed by status, assignee and client. The rows
 * come from firmTasks, already sorted with open work first, and client and case are looked up for
 * each row through its link. Clicking a row opens the task drawer, and the main action opens the
 * dialog for a new task.
 */
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { useFresh } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { FirmScreen } from '../firm-screen.tsx';
import { shownName } from '../labels/human-label.ts';
import { clientLabel } from '../labels/record-names.ts';
import {
  addTask,
  assigneeOf,
  firmTasks,
  isTaskOverdue,
  linkedCaseLabel,
  linkOf,
  openTask,
  taskLinks,
  taskPriorities,
  taskStatuses,
} from './task-data.ts';

/**
 * A task without a link passes undefined on to clientLabel.
 */
const clientOfTask = (task: ListedTask) => clientLabel(linkOf(task)?.clientId);

/**
 * The rows are made of firmTasks alone. The links are named separately because they only add
 * client and case to rows that exist without them.
 */
const listed = joined([firmTasks], () => firmTasks.data ?? [], [taskLinks]);

/**
 * Offers only clients that some task is linked to, instead of the firm's whole client list.
 */
function linkedClients() {
  // Returning an empty array from flatMap drops a link without a client, and the set removes
  // repeats: client ids 'a', '', 'b', 'a' give 'a' and 'b'.
  const ids = new Set(taskLinks.data?.flatMap(({ clientId }) => clientId || []));
  return [...ids].map((value) => ({ value, label: clientLabel(value) }));
}

export function View() {
  useFresh(listed);
  return (
    <FirmScreen
      section="tasks"
      title={lang('Tasks', 'Kazi')}
      mainAction={{ label: lang('Add task', 'Ongeza kazi'), run: addTask }}
    >
      <RecordList<ListedTask>
        source={listed}
        rowKey={(task) => task.taskId}
        failed={lang('Could not load tasks', 'Imeshindwa kupakia kazi')}
        empty={lang('No tasks yet.', 'Bado hakuna kazi.')}
        filters={[
          {
            label: WORDS.status(),
            all: lang('All', 'Zote'),
            tabs: true,
            initial: 'open',
            options: [
              { value: 'open', label: lang('Open', 'Wazi') },
              { value: 'done', label: lang('Done', 'Zimekamilika') },
            ],
            // Whatever isOpenTask turns down counts as done, so the two tabs together cover every
            // task.
            value: (task) => (isOpenTask(task) ? 'open' : 'done'),
          },
          {
            label: lang('Assignee', 'Mhusika'),
            all: lang('Everyone', 'Kila mtu'),
            options: [{ value: actingUserId(), label: lang('Me', 'Mimi') }],
            // Compared with the one option above, the acting user's id, so the choice is between
            // one's own tasks and everyone's.
            value: (task) => task.assignedToUserId,
          },
          {
            label: lang('Client', 'Mteja'),
            all: lang('All clients', 'Wateja wote'),
            options: linkedClients(),
            // Undefined for a task without a link, which matches no client, so such a task shows
            // up only under "All clients".
            value: (task) => linkOf(task)?.clientId,
          },
        ]}
        columns={[
          textColumn(lang('Task', 'Kazi'), (task) => shownName(task.title), {
            strong: true,
            detail: (task) => linkedCaseLabel(linkOf(task)?.matterId),
          }),
          textColumn(lang('Client', 'Mteja'), clientOfTask, { phone: 'hidden' }),
          textColumn(lang('Assignee', 'Mhusika'), assigneeOf, { phone: 'double' }),
          dateColumn(lang('Due', 'Mwisho'), (task) => task.dueDate, {
            // Gives false for a task that isn't overdue, which leaves the date without a special
            // tone.
            tone: (task) => isTaskOverdue(task) && 'danger',
          }),
          badgeColumn(lang('Priority', 'Kipaumbele'), (task) => taskPriorities.look(task.priority ?? 'normal'), {
            phone: 'hidden',
          }),
          badgeColumn(WORDS.status(), (task) => taskStatuses.look(task.status)),
        ]}
        onRowClick={(task) => openTask(task.taskId)}
      />
    </FirmScreen>
  );
}
