/*
 * Shows a given set of tasks as a short list with status badges, where a click opens the task
 * through `showTask`.
 */
import { dueDayOf, type FilingTask } from '#contract/filing-pro/filing.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { showTask, statusOf, taskStatuses } from './task-actions.ts';

export function TaskItems({ tasks, empty }: { tasks: FilingTask[]; empty: string }) {
  // The caller words the empty case, since only it knows why these tasks were selected.
  if (tasks.length === 0) return <Text tone="neutral">{empty}</Text>;
  return (
    <ItemList>
      {tasks.map((task) => {
        // Tone and label come from the same status lookup, so the badge's colour and text cannot
        // disagree.
        const { tone, label } = taskStatuses.look(statusOf(task));
        return (
          <Item
            key={task.taskId}
            title={task.title}
            detail={task.dueDate && formatCalendarDate(dueDayOf(task))}
            trailing={<Badge tone={tone}>{label}</Badge>}
            onClick={() => showTask(task)}
          />
        );
      })}
    </ItemList>
  );
}
