/*
 * Draws the teamwork tasks as a board with one stage per status, behind a page-level filter bar.
 * The bar and the board use the same `filters` object: the board takes its cards from
 * `filters.matching`, so only tasks that pass the filters reach a column. Edits leave through the
 * callbacks: dropping a card calls `moveTask`, opening one passes its id to `openTaskDetail`, and
 * a stage's footer button adds a task straight to that stage.
 */
import { Plus } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { StageBoard } from '#ui/display/stage-board.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { isOverdue, type LocalTask, type PageStatus } from '../tasks/local-task.ts';
import { openTaskDetail } from '../tasks/open-dialogs.ts';
import { moveTask, quickAddToColumn } from '../tasks/task-actions.ts';
import { createTaskFilters, FILTERS } from '../tasks/task-filters.tsx';
import { GroupTag, subtaskCount } from '../tasks/task-list.tsx';
import { TaskScreen } from '../tasks/task-screen.tsx';
import { assigneeLabel, priorities, statuses } from '../tasks/task-terms.ts';

const CARDS_AT_FIRST = 10;

/**
 * Built once when the module loads, not per render, so `View` and `Board` cannot end up with
 * separate filter choices.
 */
const filters = createTaskFilters(() => [
  FILTERS.project('boardProjectFilter'),
  FILTERS.assignee('boardAssigneeFilter'),
  FILTERS.priority(),
  FILTERS.tag('boardTagFilter'),
  FILTERS.due(),
]);

/**
 * The date turns to the danger tone only when `isOverdue` says so for today; a task without a due
 * date shows just its priority badge in that row.
 */
function TaskCard({ task }: { task: LocalTask }) {
  const priority = priorities.look(task.priority);
  return (
    <>
      <strong>{task.title}</strong>
      <Text size="small" tone="neutral">
        {dotted(assigneeLabel(task), subtaskCount(task))}
      </Text>
      <GroupTag task={task} />
      <Row>
        <Badge tone={priority.tone}>{priority.label}</Badge>
        {task.dueDate && (
          <Text size="small" tone={isOverdue(task, today()) ? 'danger' : 'neutral'}>
            {formatCalendarDate(task.dueDate)}
          </Text>
        )}
      </Row>
    </>
  );
}

/**
 * The ids in `statuses.values` serve both as stage ids and as what `stageOf` returns, so a task
 * whose status is not among them has no stage to sit in.
 */
function Board() {
  return (
    <StageBoard<LocalTask, PageStatus>
      label={lang('Board', 'Ubao')}
      stages={statuses.values.map((id) => ({
        id,
        ...statuses.look(id),
        footer: (
          <Button variant="ghost" size="small" icon={Plus} onClick={() => quickAddToColumn(id)}>
            {lang('Add task', 'Ongeza kazi')}
          </Button>
        ),
      }))}
      cards={filters.matching.value}
      cardsAtFirst={CARDS_AT_FIRST}
      cardKey={(task) => task.id}
      stageOf={(task) => task.status}
      drawCard={(task) => <TaskCard task={task} />}
      onMove={moveTask}
      onOpen={(task) => openTaskDetail(task.id)}
    />
  );
}

export function View() {
  return (
    <TaskScreen title={lang('Board', 'Ubao')}>
      <filters.Bar />
      <Board />
    </TaskScreen>
  );
}
