/*
 * Shows the capture tasks as one line for each day. The tasks are loaded already summed by day,
 * dayBatches folds them into batches, and verdict turns the counts of a batch into its badge.
 * raisedTasks is created once for the module, and both the table and its empty text read from it.
 */
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { createResource } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { FISCAL_AREAS, readCaptureTasks } from '../fiscal-data.ts';
import { syncAction } from '../page-buttons.tsx';
import { type DayBatch, dayBatches } from './day-batches.ts';

/** One may stand for others of its day and status. */
const raisedTasks = follow(
  createResource(() => readCaptureTasks({ summed: 'day' })),
  ...FISCAL_AREAS,
);

/**
 * Failures are looked at first, so a day with 5 receipts, 3 completed and none failed, is OK
 * although 2 are still open. With 3 completed and 1 failed it is Partial, and with none completed
 * and 2 failed it is Error.
 */
function verdict({ completed, failed }: DayBatch): BadgeLook {
  if (failed === 0) return { label: lang('OK', 'Sawa'), tone: 'success' };
  return completed > 0
    ? { label: lang('Partial', 'Kwa sehemu'), tone: 'warning' }
    : { label: lang('Error', 'Hitilafu'), tone: 'danger' };
}

/**
 * The day can serve as the row key because dayBatches makes one batch for each day. The empty
 * table has two texts: tasks may have been loaded of which none had a date, so that no batch came
 * of them, or there may be no tasks at all.
 */
export function View() {
  return (
    <Screen
      id="tab-synclog"
      title={lang('Sync Log', 'Kumbukumbu za usawazishaji')}
      description={lang(
        'The receipts that needed a person or a second try, day by day.',
        'Risiti zilizohitaji mtu au kujaribiwa tena, siku kwa siku.',
      )}
      mainAction={syncAction()}
    >
      <RecordList<DayBatch>
        source={partOf(raisedTasks, dayBatches)}
        rowKey={(batch) => batch.day}
        search={false}
        columns={[
          dateColumn(lang('Day', 'Siku'), (batch) => batch.day, { strong: true }),
          numberColumn(lang('Receipts', 'Risiti'), (batch) => batch.total),
          numberColumn(lang('Completed', 'Zilizokamilika'), (batch) => batch.completed),
          numberColumn(lang('Failed', 'Zilizoshindwa'), (batch) => batch.failed),
          textColumn(lang('Device', 'Kifaa'), () => 'Vexla EFD'),
          badgeColumn(WORDS.status(), verdict),
        ]}
        empty={
          raisedTasks.data?.length
            ? lang('No sync batches found.', 'Hakuna makundi ya usawazishaji.')
            : lang('No sync activity yet.', 'Bado hakuna usawazishaji.')
        }
      />
    </Screen>
  );
}
