/*
 * Draws the tasks page: a table of filing tasks that can be filtered by status, with a button for
 * adding one. Tasks hold only the ids of their filing and assignee, so the page first builds two
 * name maps from the other loaded lists and the columns read from them. Clicks and row actions go
 * to the functions in `task-actions.ts`.
 */
import { dueDayOf, filingIdOf, type FilingTask } from '#contract/filing-pro/filing.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { memberOption, teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { filingName, filings, filingTasks } from '../filings/filing-data.ts';
import { FILING_WORDS } from '../words.ts';
import { addTask, priorities, priorityOf, showTask, statusOf, taskActions, taskStatuses } from './task-actions.ts';

export function View() {
  useFresh(filingTasks);
  // Built once per draw, so that a row finds its filing's name by key and does not search the
  // whole list. Before `filings` has data the map is empty and the column has no text.
  const filingNames = new Map(filings.data?.map((filing) => [filingIdOf(filing), filingName(filing)]));
  // Takes the label from `memberOption`, so a person reads the same here as in the assignee
  // picker.
  const memberNames = new Map(teamMembers.data?.map((member) => [member.userId, memberOption(member).label]));
  return (
    <Screen
      id="tab-tasks"
      title={FILING_WORDS.tasks()}
      mainAction={{ label: FILING_WORDS.addTask(), run: () => addTask() }}
    >
      <RecordList<FilingTask>
        source={filingTasks}
        rowKey={(task) => task.taskId}
        filters={[{ ...statusFilter(taskStatuses.options()), value: statusOf }]}
        empty={lang('No tasks yet', 'Bado hakuna kazi')}
        columns={[
          textColumn(lang('Task', 'Kazi'), (task) => task.title, { strong: true }),
          textColumn(FILING_WORDS.filing(), (task) => filingNames.get(task.filingId ?? '')),
          textColumn(lang('Assignee', 'Mhusika'), (task) => memberNames.get(task.assignedToUserId ?? '')),
          dateColumn(FILING_WORDS.dueDate(), dueDayOf),
          badgeColumn(FILING_WORDS.priority(), (task) => priorities.look(priorityOf(task)), { phone: 'hidden' }),
          badgeColumn(WORDS.status(), (task) => taskStatuses.look(statusOf(task))),
        ]}
        onRowClick={showTask}
        rowActions={(task) => [{ label: WORDS.view(), run: () => showTask(task) }, ...taskActions(task)]}
      />
    </Screen>
  );
}
