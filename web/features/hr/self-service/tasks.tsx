/*
 * Lists the tasks assigned to an employee and lets them move each one forward a step at a time.
 * Tasks loads the list and follows the task path for changes; TaskItem works out the next step
 * from the current status and sends it. Two separate limits apply: a read-only profile removes the
 * step button, while listOnly also removes the links to Teamwork and the text about updating.
 */
import type { ListedTask } from '#contract/teamwork/task.ts';
import { capitalise, inWords } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { dueText } from '../detail-line.ts';
import { priorities } from '../terms.ts';
import { ModuleLink } from './module-link.tsx';
import { isReadOnly, loadTasks, selfService, userIdOf, type PanelProps } from './portal-data.ts';

type Status = ListedTask['status'];

/**
 * The one step each status allows: pending is started, then completed. A status without an entry,
 * such as failed or cancelled, has no next step and so gets no button.
 */
const NEXT_STATUS: Partial<Record<Status, 'in_progress' | 'completed'>> = {
  pending: 'in_progress',
  in_progress: 'completed',
};

/**
 * The labels of the two possible next steps are in lower case because they follow "Mark " on the
 * button; the badge capitalises its own.
 */
const statuses = vocabulary<Status>({
  pending: ['pending', 'inasubiri', 'warning'],
  in_progress: ['in progress', 'inaendelea', 'info'],
  completed: ['completed', 'imekamilika', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  cancelled: ['cancelled', 'imeghairiwa'],
});

/** Teamwork's `normal` is what HR calls medium. */
const priorityOf = ({ priority }: ListedTask) => priorities.label(priority === 'normal' ? 'medium' : priority);

interface TasksProps extends PanelProps {
  /** For a token that can neither move a task nor open Teamwork. */
  listOnly?: boolean;
}

function TaskItem({ me, listOnly, task }: TasksProps & { task: ListedTask }) {
  const { taskId } = task;
  // Used twice: it fills :taskId in the request paths and is the query that makes the Teamwork
  // link point at this task.
  const params = { taskId };
  const { label, tone } = statuses.look(task.status);
  // Undefined means there is nothing to offer, which hides the button, so moveTask runs only with
  // a real next status.
  const next = listOnly || isReadOnly(me) ? undefined : NEXT_STATUS[task.status];

  const moveTask = () =>
    runRequest({
      // Completing has its own endpoint, which also records who did it; starting is a plain update
      // of the status. A pending task thus sends a PUT with in_progress, and an in_progress one a
      // POST naming the user from userIdOf.
      request: () =>
        next === 'completed'
          ? selfService.call('POST /teamwork/tasks/:taskId/complete', {
              params,
              body: { completedByUserId: userIdOf(me) },
            })
          : selfService.call('PUT /teamwork/tasks/:taskId', { params, body: { status: next } }),
      success: lang('Task updated', 'Kazi imesasishwa'),
      failure: lang('Could not update', 'Imeshindwa kusasisha'),
    });

  // The link needs a task id as well as permission: withTaskId leaves the id empty when the server
  // gave none, and then there is no task to point at.
  const trailing = (
    <Row justify="end">
      <Badge tone={tone}>{capitalise(label)}</Badge>
      {!listOnly && taskId && (
        <ModuleLink module="teamwork" query={params}>
          {WORDS.open()}
        </ModuleLink>
      )}
      {next && (
        <Button size="small" onClick={moveTask}>
          {lang('Mark ', 'Weka: ') + statuses.label(next)}
        </Button>
      )}
    </Row>
  );
  // A task from no particular module has an empty last part in its detail line.
  return (
    <Item
      title={task.title}
      detail={dotted(dueText(task.dueDate), priorityOf(task), inWords(task.sourceModule ?? ''))}
      trailing={trailing}
    />
  );
}

export function Tasks({ me, listOnly }: TasksProps) {
  // moveTask does not alter the list itself, so a new status reaches the screen through this
  // follow.
  const tasks = useFollow(
    useResource(() => loadTasks(me)),
    '/teamwork/tasks',
  );
  return (
    <Card
      title={lang('My tasks', 'Kazi zangu')}
      description={
        !listOnly &&
        lang(
          'Update status here — changes are visible to your manager & HR in Teamwork.',
          'Sasisha hali hapa — meneja wako na HR wanaona mabadiliko kwenye Kazi za Timu.',
        )
      }
      actions={
        !listOnly && <ModuleLink module="teamwork">{lang('Open Teamwork ↗', 'Fungua Kazi za Timu ↗')}</ModuleLink>
      }
    >
      <Loaded resource={tasks}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState compact>{lang('No tasks assigned to you yet.', 'Bado hujapangiwa kazi.')}</EmptyState>
          ) : (
            <ItemList>
              {all.map((task) => (
                <TaskItem key={task.taskId} me={me} listOnly={listOnly} task={task} />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}
