/*
 * Draws the housekeeping tab as a list of tasks that can be filtered by status. The row actions
 * follow a task through its life, from pending to in-progress to done and back by reopening. Each
 * action loads the form module first and then hands it the row's task. Users without the
 * housekeeping.write right get the list without row actions.
 */
import type { HousekeepingTask } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../frame/access.ts';
import { actionButton } from '../frame/hotel-actions.ts';
import { tabLabel } from '../frame/sections.ts';
import { hotelData } from '../hotel-data.ts';
import { HOTEL_WORDS, roomName, taskStatuses, taskTypes } from '../terms.ts';
import { assigneeColumn } from './assignee-column.ts';

/**
 * The import runs when an action is chosen, so the list can be drawn without the forms. Later
 * calls get the module that is already loaded.
 */
const forms = () => import('./upkeep-forms.tsx');

/**
 * A test that fails leaves false in the array in place of an action. A pending task gets Start,
 * Edit and Del, one in progress gets Done, Edit and Del, and a done one gets Reopen and Del.
 */
const actionsOf = (task: HousekeepingTask) => [
  task.status === 'pending' && { label: lang('Start', 'Anza'), run: async () => (await forms()).startTask(task) },
  task.status === 'in-progress' && {
    label: lang('Done', 'Imekamilika'),
    // The void drops the dialog's promise, so the action ends once the dialog has been asked for
    // and does not wait for it to close.
    run: async () => void (await forms()).completeTask(task),
  },
  task.status === 'done' && {
    label: lang('Reopen', 'Fungua tena'),
    run: async () => (await forms()).reopenTask(task),
  },
  task.status !== 'done' && { label: WORDS.edit(), run: async () => void (await forDialog(forms()))?.editTask(task) },
  { label: HOTEL_WORDS.del(), danger: true, run: async () => (await forms()).deleteTask(task) },
];

export function View() {
  return (
    <Screen id="tab-housekeeping" title={tabLabel('housekeeping')} mainAction={actionButton('new-task')}>
      <RecordList<HousekeepingTask>
        source={hotelData.useList('GET /hotel/tasks', 'tasks')}
        rowKey={(task) => task.taskId}
        filters={[statusFilter(taskStatuses.options())]}
        empty={lang('No housekeeping tasks', 'Hakuna kazi za usafi')}
        columns={[
          textColumn(HOTEL_WORDS.room(), (task) => roomName(task.roomNumber), { strong: true }),
          textColumn(lang('Task type', 'Aina ya kazi'), (task) => taskTypes.label(task.taskType)),
          assigneeColumn(),
          badgeColumn(WORDS.status(), (task) => taskStatuses.look(task.status)),
        ]}
        rowActions={may('housekeeping.write') ? actionsOf : undefined}
      />
    </Screen>
  );
}
