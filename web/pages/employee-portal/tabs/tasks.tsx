/*
 * Lists the employee's tasks and lets them move each one forward a step at a time. Tasks loads the
 * list and hands it to each TaskItem, which works out the next status, sends the change and names
 * that list as the one to reload, so the rows come from the server and aren't edited in place.
 */
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { api } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { dueText } from '#features/hr/detail-line.ts';
import { priorities } from '#features/hr/terms.ts';
import { Badge } from '#ui/badge.tsx';
import { Button } from '#ui/button.tsx';
import { Card } from '#ui/card.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { Item, ItemList } from '#ui/item-list.tsx';
import { Row } from '#ui/layout.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { runRequest } from '#ui/run-request.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { isReadOnly, loadTasks, userIdOf, type PanelProps } from '../session/portal-data.ts';
import { ModuleLink } from './module-link.tsx';

type Status = TeamworkTask['status'];

/**
 * The only moves offered here: pending to in progress, then in progress to completed. A completed,
 * failed or cancelled task has no entry, so its row gets no button.
 */
const NEXT_STATUS: Partial<Record<Status, Status>> = { pending: 'in_progress', in_progress: 'completed' };

/**
 * These labels appear on the badge and also inside the button's text, where in_progress reads
 * 'Mark in progress'.
 */
const statuses = vocabulary<Status>({
  pending: ['pending', 'inasubiri', 'warning'],
  in_progress: ['in progress', 'inaendelea', 'info'],
  completed: ['completed', 'imekamilika', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  cancelled: ['cancelled', 'imeghairiwa'],
});

function TaskItem({ me, task, list }: PanelProps & { task: TeamworkTask; list: { invalidate(): void } }) {
  const { taskId } = task;
  const { label, tone } = statuses.look(task.status);
  // Being undefined means no step is possible, either because the viewer may only read or because
  // the status is final here. The button is drawn only when this is set, which also keeps moveTask
  // from sending an undefined status.
  const next = isReadOnly(me) ? undefined : NEXT_STATUS[task.status];
  // Encoded so that an id containing '/' or '?' stays one segment of the path.
  const path = `/teamwork/tasks/${encodeURIComponent(taskId)}`;

  const moveTask = () =>
    runRequest({
      // Completing has an address of its own, which also records who completed the task. The other
      // move, to in_progress, is a plain change of status.
      request: () =>
        next === 'completed'
          ? api.post(`${path}/complete`, { completedByUserId: userIdOf(me) })
          : api.put(path, { status: next }),
      success: lang('Task updated', 'Kazi imesasishwa'),
      failure: lang('Could not update', 'Imeshindwa kusasisha'),
      reload: list,
    });

  const trailing = (
    <Row justify="end">
      <Badge tone={tone}>{label}</Badge>
      <ModuleLink module="teamwork" query={{ taskId }}>
        {WORDS.open()}
      </ModuleLink>
      {next && (
        <Button size="small" onClick={moveTask}>
          {lang('Mark ', 'Weka: ') + statuses.label(next)}
        </Button>
      )}
    </Row>
  );
  return (
    <Item
      title={task.title}
      detail={dotted(dueText(task.dueDate), priorities.label(task.priority), task.sourceModule)}
      trailing={trailing}
    />
  );
}

/**
 * The empty message appears only after a successful load that returned no tasks, since Loaded
 * calls its child with the data.
 */
export function Tasks({ me }: PanelProps) {
  // The resource is both what Loaded displays and what each row passes on for reloading, so one
  // row's change refreshes the whole list.
  const tasks = useResource(() => loadTasks(me));
  return (
    <Card
      title={lang('My tasks', 'Kazi zangu')}
      description={lang(
        'Update status here — changes are visible to your manager & HR in Teamwork.',
        'Sasisha hali hapa — meneja wako na HR wanaona mabadiliko kwenye Teamwork.',
      )}
      actions={<ModuleLink module="teamwork">{lang('Open Teamwork ↗', 'Fungua Teamwork ↗')}</ModuleLink>}
    >
      <Loaded resource={tasks}>
        {(all) =>
          all.length === 0 ? (
            <EmptyState compact>{lang('No tasks assigned to you yet.', 'Bado hujapangiwa kazi.')}</EmptyState>
          ) : (
            <ItemList>
              {all.map((task) => (
                <TaskItem key={task.taskId} me={me} task={task} list={tasks} />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}
