/*
 * Shows one task in a drawer, with its facts, its work file and the actions that change it. The
 * task and the work file are read separately, and the work file's reply also brings the link to
 * client and case, which the facts display and the edit dialog needs. describe builds the whole
 * look from the loaded task, so title, badge and actions change together. Moves and deletes run
 * through runRequest, and a move also leaves an entry in the work file.
 */
import type { TaskLink } from '#contract/attorneys/task-requests.ts';
import { isOpenTask } from '#contract/teamwork/task-state.ts';
import type { ListedTask, TaskStatus } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { clientLabel } from '../labels/record-names.ts';
import {
  assigneeOf,
  isTaskOverdue,
  linkedCaseLabel,
  myTasks,
  readTask,
  taskPriorities,
  taskStatuses,
} from './task-data.ts';
import { openTaskDialog } from './task-dialog.tsx';
import { postTaskEntry, saveFailure, WorkFileEntries, WorkFilePost } from './work-file.tsx';

async function findTask(taskId: string): Promise<Result<ListedTask>> {
  const found = await readTask(taskId);
  // When the read fails, a copy from the member's own list can still fill the drawer. That list
  // holds open tasks only. If the task isn't there either, the original failure is returned, so
  // its reason isn't lost.
  const known = !found.ok && myTasks.data?.find((task) => task.taskId === taskId);
  return known ? succeed(known) : found;
}

function moveTask({ taskId }: ListedTask, status: TaskStatus) {
  return runRequest({
    async request() {
      // The entry is posted only after the status has changed, so a refused move leaves no trace
      // in the work file. After that, the result of posting the entry is the result of the
      // request.
      const moved = await companyData.call('PUT /teamwork/tasks/:taskId', { params: { taskId }, body: { status } });
      return moved.ok ? postTaskEntry(taskId, { kind: 'status', status }) : moved;
    },
    failure: saveFailure(),
  });
}

function moves(task: ListedTask) {
  // Labels one status change and puts off the request until the action is chosen.
  const move = (status: TaskStatus, label: string) => ({ label, run: () => moveTask(task, status) });
  // Reopening leads back to 'pending', whatever the status was before the task was closed.
  if (!isOpenTask(task)) return [move('pending', lang('Reopen', 'Fungua tena'))];
  // A pending task offers both moves. One already in progress offers only the first, and the list
  // then holds a false in place of the second.
  return [
    move('completed', lang('Mark done', 'Weka kuwa imekamilika')),
    task.status !== 'in_progress' && move('in_progress', lang('Start', 'Anza')),
  ];
}

function deleteTask({ taskId }: ListedTask) {
  return runRequest({
    confirm: { message: lang('Delete this task?', 'Futa kazi hii?'), danger: true },
    request: () => firm.call('DELETE /teamwork/tasks/:taskId', { params: { taskId } }),
    success: lang('Task deleted', 'Kazi imefutwa'),
    failure: firmFailure(lang('Could not delete task', 'Imeshindwa kufuta kazi')),
  });
}

/**
 * link is undefined while the work file is loading, and may be null afterwards; the optional reads
 * cope with both. The description drops out when it is empty, because it would otherwise take a
 * wide row for nothing.
 */
function TaskFacts({ task, link }: { task: ListedTask; link: TaskLink | null | undefined }) {
  return (
    <Facts
      facts={[
        { label: lang('Assignee', 'Mhusika'), value: assigneeOf(task) },
        {
          label: lang('Due', 'Mwisho'),
          value: task.dueDate && formatCalendarDate(task.dueDate),
          tone: isTaskOverdue(task) ? 'danger' : undefined,
        },
        { label: lang('Priority', 'Kipaumbele'), value: taskPriorities.label(task.priority) },
        { label: lang('Client', 'Mteja'), value: clientLabel(link?.clientId) },
        { label: lang('Case', 'Shauri'), value: linkedCaseLabel(link?.matterId), wide: true },
        Boolean(task.description) && { label: WORDS.description(), value: task.description, wide: true },
      ]}
    />
  );
}

function TaskDrawer({ taskId, close }: { taskId: string; close: () => void }) {
  // The task is read again when taskId changes, and it follows '/teamwork', where moveTask and
  // deleteTask send their requests, so the drawer needn't refresh itself after them.
  const source = useFollow(
    useResource(() => findTask(taskId), [taskId]),
    '/teamwork',
  );
  // Loaded on its own, so the facts can be shown before the entries arrive or if they fail to.
  const workFile = firm.useResource('GET /attorneys/tasks/:taskId/workfile', { params: { taskId } });
  const work = workFile.data;

  // Parts that depend on the work file fill in later: until work is there, the edit action is
  // absent and the facts have no link. Delete closes the drawer only if deleteTask gives a truthy
  // answer; otherwise the drawer stays open on the task.
  const describe = (task: ListedTask): RecordLook => ({
    name: shownName(task.title),
    badge: taskStatuses.look(task.status),
    actions: [
      ...moves(task),
      // Saving writes the link too, so an edit waits until that is known.
      work && { label: WORDS.edit(), run: () => void openTaskDialog(work.link ?? {}, task) },
      { label: WORDS.delete(), danger: true, run: async () => (await deleteTask(task)) && close() },
    ],
    summary: <TaskFacts task={task} link={work?.link} />,
    tabs: [
      {
        id: 'work-file',
        label: lang('Work file', 'Jalada la kazi'),
        content: (
          <Card title={lang('Work file', 'Jalada la kazi')}>
            <Loaded resource={workFile}>{({ entries = [] }) => <WorkFileEntries entries={entries} />}</Loaded>
            <WorkFilePost taskId={taskId} />
          </Card>
        ),
      },
    ],
  });

  return (
    <RecordDrawer
      source={source}
      size="medium"
      kind={lang('Task', 'Kazi')}
      failed={lang('Could not open task', 'Imeshindwa kufungua kazi')}
      describe={describe}
    />
  );
}

export function openTaskDrawer(taskId: string) {
  return openDialog((close) => <TaskDrawer taskId={taskId} close={close} />);
}
