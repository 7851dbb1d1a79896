/*
 * Draws tasks as short rows for use inside other screens. TaskRows takes any list and keeps its
 * order; ClientTasks builds the list for one client by matching that client's links against the
 * firm's tasks. Each row looks up its own link, so callers hand over nothing but tasks.
 */
import { Flag } from 'lucide-preact';
import { useMemo } from 'preact/hooks';
import { inOrder } from '#contract/in-order.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';
import { clientName, clientsById } from '../labels/record-names.ts';
import {
  assigneeOf,
  firmTasks,
  isTaskOverdue,
  linkedCaseLabel,
  linkOf,
  openTask,
  taskPriorities,
  taskStatuses,
} from './task-data.ts';

/** In a list of the member's own tasks, the client tells more than the case and the assignee. */
function aboutOf(task: ListedTask, isOwn: boolean): string {
  const link = linkOf(task);
  if (!isOwn) return dotted(linkedCaseLabel(link?.matterId), assigneeOf(task));
  // Without a link the lookup uses an empty id, and clientName is then left to deal with a client
  // that wasn't found.
  return clientName(clientsById.value.get(link?.clientId ?? ''));
}

function TaskRow({ task, isOwn }: { task: ListedTask; isOwn: boolean }) {
  const status = taskStatuses.look(task.status);
  const priority = taskPriorities.look(task.priority ?? 'normal');
  // May be empty. The dot is put in front only when there is a due date as well, so a row with
  // just one of the two shows no stray separator.
  const about = aboutOf(task, isOwn);
  return (
    <Item
      title={shownName(task.title)}
      leading={<IconBox icon={Flag} tone={priority.tone} />}
      detail={
        <>
          {task.dueDate && (
            <Text tone={isTaskOverdue(task) ? 'danger' : 'neutral'}>{formatCalendarDate(task.dueDate)}</Text>
          )}
          {task.dueDate && about ? ` · ${about}` : about}
        </>
      }
      trailing={<Badge tone={status.tone}>{status.label}</Badge>}
      onClick={() => openTask(task.taskId)}
    />
  );
}

interface TaskRowsProps {
  tasks: ListedTask[];
  most?: number;
  empty: string;
  isOwn?: boolean;
}

/**
 * Without most, the limit equals the number of tasks, so none are held back.
 */
export function TaskRows({ tasks, most = tasks.length, empty, isOwn = false }: TaskRowsProps) {
  return (
    <ShortList most={most} empty={empty}>
      {tasks.map((task) => (
        <TaskRow key={task.taskId} task={task} isOwn={isOwn} />
      ))}
    </ShortList>
  );
}

/**
 * A task that was never updated counts by its creation. One with neither time gets an empty
 * string, so the sort still has text to compare.
 */
const lastChange = ({ updatedAt, createdAt }: ListedTask) => updatedAt ?? createdAt ?? '';

export function ClientTasks({ clientId }: { clientId: string }) {
  // Only the links are asked for by client. The tasks themselves come from firmTasks, so a linked
  // task missing from that list is not shown.
  const links = firm.useList('GET /attorneys/task-links', 'links?', { query: { clientId } });

  function ownTasks() {
    const linked = new Set(links.data?.map(({ taskId }) => taskId));
    const own = firmTasks.data?.filter(({ taskId }) => linked.has(taskId)) ?? [];
    // The arguments are swapped to put the latest change first. Sorting in place is fine here
    // because filter has made a new array; firmTasks.data keeps its own order.
    return own.sort((first, second) => inOrder(lastChange(second), lastChange(first)));
  }

  const empty = lang('No tasks for this client yet.', 'Bado hakuna kazi za mteja huyu.');
  // The memo keeps one joined resource for as long as links stays the same; without it each render
  // would make a new one. ownTasks reads links from its closure, which is why links is the
  // dependency.
  return (
    <Loaded resource={useMemo(() => joined([links, firmTasks], ownTasks), [links])}>
      {(tasks) => <TaskRows tasks={tasks} empty={empty} />}
    </Loaded>
  );
}
