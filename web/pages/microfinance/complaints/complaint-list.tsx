/*
 * Draws the complaints screen as a filterable table over one list resource, which `useFresh` is
 * given on each render. Opening a row hands the dialog a view of that same resource, looked up by
 * id, while editing hands over the row itself. The dialogs sit in a module of their own that is
 * imported only when an action calls for it, so the table can show without it. Logging and editing
 * need the `keep:complaints` permission; viewing does not.
 */
import type { Complaint } from '#contract/microfinance/office/complaint.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { complaintCategories, complaintStatuses } from '#features/microfinance/office-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { mfCan } from '../access.ts';
import { lendingData } from '../lending-data.ts';
import { clientName, staffName } from '../names.ts';
import { COMPLAINT_WORDS, isPastDue } from './complaint-words.ts';

/**
 * Created once at module level, so the table and the dialog opened from it read the same rows.
 */
const complaints = lendingData.list('GET /mf/complaints', 'complaints?');

const dialogs = () => import('./complaint-dialogs.tsx');

/**
 * Passes a part of the list picked by `complaintId`, not the clicked row, so the dialog reads from
 * the resource. The `?.` skips the call when `forDialog` yields nothing.
 */
async function viewComplaint({ complaintId }: Complaint) {
  (await forDialog(dialogs()))?.viewComplaint(
    partOf(complaints, (rows) => rows.find((one) => one.complaintId === complaintId)),
  );
}

export function View() {
  useFresh(complaints);
  return (
    <Screen
      title={lang('Client Complaints', 'Malalamiko ya Wateja')}
      mainAction={
        mfCan('keep:complaints') && {
          label: lang('Log complaint', 'Andika lalamiko'),
          // `void` drops what `createComplaint` returns, so the action's promise resolves to
          // undefined once the dialog has been asked for.
          run: async () => void (await dialogs()).createComplaint(),
        }
      }
    >
      <RecordList<Complaint>
        id="complaints-table"
        source={complaints}
        rowKey={({ complaintId }) => complaintId}
        filters={[statusFilter(complaintStatuses.options())]}
        columns={[
          textColumn(COMPLAINT_WORDS.subject(), (one) => one.subject, {
            strong: true,
            detail: (one) => one.complaintNumber,
          }),
          textColumn<Complaint>(lang('Client', 'Mteja'), clientName, { phone: 'double' }),
          textColumn(COMPLAINT_WORDS.category(), (one) => complaintCategories.label(one.category), { phone: 'hidden' }),
          textColumn(COMPLAINT_WORDS.assignedTo(), (one) => staffName(one.assignedToUserId), { phone: 'hidden' }),
          dateColumn(lang('Due', 'Mwisho'), (one) => one.targetResolutionDate, {
            // Yields `false`, not a tone, for a complaint that is resolved, undated or not yet
            // late.
            tone: (one) => isPastDue(one) && 'danger',
          }),
          badgeColumn(WORDS.status(), (one) => complaintStatuses.look(one.status)),
        ]}
        onRowClick={viewComplaint}
        rowActions={(one) => [
          { label: WORDS.view(), run: () => viewComplaint(one) },
          mfCan('keep:complaints') && {
            label: WORDS.edit(),
            // The form gets the complaint as it stood when this row's actions were built.
            run: async () => void (await forDialog(dialogs()))?.editComplaint(one),
          },
        ]}
        empty={lang('No complaints', 'Hakuna malalamiko')}
        noMatch={lang('No complaints', 'Hakuna malalamiko')}
      />
    </Screen>
  );
}
