/*
 * Shows work-log entries as a table, either the list its caller supplies or the share that belongs
 * to one worker, group or project. Each row gives subject, place, day, job, rate, amount and
 * status. A click opens the entry's dashboard, and the row menu comes from entryActions.
 */
import type { WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import { placeOfEntry } from '#contract/farming/manage/farm-index.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { amountColumn, badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { openDashboard } from '../../dashboards/open-dashboard.ts';
import { FARM_WORDS, placeLabel } from '../../manage/terms.ts';
import { farmIndex, workLogs } from '../../store/farm-view.ts';
import { subjectName } from '../labour-data.ts';
import { entryStatuses, LABOUR_WORDS, quantityIn, rateText } from '../labour-terms.ts';
import { entryActions } from './entry-actions.ts';

/**
 * Keeps the first ten characters, so a timestamp is cut down to its day. An entry with neither
 * date gives an empty string.
 */
export const dayOfEntry = ({ workDate, createdAt = '' }: WorkLogEntry) => (workDate || createdAt).slice(0, 10);

function scopeText(entry: WorkLogEntry): string {
  const place = placeOfEntry(farmIndex(), entry);
  if (place.farm || place.plot) return placeLabel(place);
  // Until the farms have loaded, or where this device does not know the place.
  if (entry.scopeLabel) return entry.scopeLabel;
  // With no place and no stored label, the row says only what kind of thing the work was logged
  // against, or stays empty if it was nothing.
  return entry.linkedActivityId ? FARM_WORDS.activity() : (entry.projectId ?? '') && LABOUR_WORDS.project();
}

function entryColumns(): Column<WorkLogEntry>[] {
  return [
    textColumn<WorkLogEntry>(LABOUR_WORDS.subject(), subjectName, { strong: true, detail: scopeText }),
    dateColumn(WORDS.date(), dayOfEntry),
    textColumn(LABOUR_WORDS.job(), (entry) => entry.pieceRateJobName, {
      detail: ({ unitQty, unit }) => quantityIn(unitQty, unit),
    }),
    textColumn(LABOUR_WORDS.rate(), (entry) => rateText(entry.rateTzsSnapshot, entry.unit), { phone: 'hidden' }),
    amountColumn(WORDS.amount(), (entry) => entry.computedAmountTzs, {
      // A disputed entry still shows its amount in the row but adds nothing to the total: 3000
      // logged and 2000 disputed add up to 3000.
      total: ({ status, computedAmountTzs }) => (status === 'disputed' ? 0 : computedAmountTzs),
    }),
    badgeColumn(WORDS.status(), (entry) => entryStatuses.look(entry.status)),
  ];
}

/**
 * The caller's props come last, so they replace the defaults above them, such as the empty text.
 * Columns and row key are left out of the type, which keeps them the same wherever the list is
 * used.
 */
export function EntryList(props: Omit<RecordListProps<WorkLogEntry>, 'columns' | 'rowKey'>) {
  return (
    <RecordList<WorkLogEntry>
      label={LABOUR_WORDS.workLog()}
      search={false}
      rowKey={({ logId }) => logId}
      columns={entryColumns()}
      onRowClick={({ logId }) => openDashboard('work_log', logId)}
      rowActions={entryActions}
      empty={lang('No work logged yet.', 'Bado hakuna kazi iliyorekodiwa.')}
      {...props}
    />
  );
}

export function EntriesOf({ field, id }: { field: 'workerId' | 'groupId' | 'projectId'; id: string }) {
  return (
    <EntryList
      emptyAction={false}
      source={partOf(workLogs, (entries) => entries.filter((entry) => entry[field] === id))}
    />
  );
}
