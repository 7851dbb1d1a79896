/*
 * Shows the hotel's complaints as a table, with a button to log a new one and row actions to
 * resolve, edit or delete. The dialogs live in a module that is imported only when an action runs.
 * Row actions are left out altogether for those without the right to write complaints.
 */
import type { Complaint } from '#contract/hotel/guests.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../frame/access.ts';
import { actionButton } from '../frame/hotel-actions.ts';
import { tabLabel } from '../frame/sections.ts';
import { hotelData } from '../hotel-data.ts';
import { HOTEL_WORDS, severities, ticketStatuses } from '../terms.ts';
import { phoneOf } from './guest-phone.ts';

/**
 * Each action calls this afresh, but a module that has loaded once is not run again.
 */
const forms = () => import('./complaint-forms.tsx');

/**
 * For a resolved complaint the first entry is false instead of an action, which leaves only edit
 * and delete.
 */
const actionsOf = (complaint: Complaint) => [
  !complaint.resolvedAt && {
    label: lang('Resolve', 'Tatua'),
    // forDialog may come back with nothing, and then the optional call does not open a dialog. The
    // void drops the dialog's result, so the action itself resolves to undefined.
    run: async () => void (await forDialog(forms()))?.settleComplaint(complaint),
  },
  { label: WORDS.edit(), run: async () => void (await forDialog(forms()))?.editComplaint(complaint) },
  { label: HOTEL_WORDS.del(), danger: true, run: async () => (await forms()).deleteComplaint(complaint) },
];

export function View() {
  return (
    <Screen id="tab-complaints" title={tabLabel('complaints')} mainAction={actionButton('new-complaint')}>
      <RecordList<Complaint>
        source={hotelData.useList('GET /hotel/complaints', 'complaints')}
        rowKey={(complaint) => complaint.complaintId}
        empty={lang('No complaints logged', 'Hakuna malalamiko yaliyoandikwa')}
        columns={[
          dateColumn(WORDS.date(), (complaint) => complaint.createdAt),
          textColumn(HOTEL_WORDS.guest(), (complaint) => complaint.guestName, {
            detail: (complaint) => phoneOf(complaint),
            strong: true,
            phone: 'title',
          }),
          badgeColumn(HOTEL_WORDS.severity(), (complaint) => severities.look(complaint.severity)),
          textColumn(lang('Complaint', 'Lalamiko'), (complaint) => complaint.text, {
            phone: 'wide',
            // The resolution note sits under the complaint's own text, while the status badge goes
            // by resolvedAt alone and not by whether there is a note.
            detail: (complaint) => complaint.resolutionNote,
          }),
          badgeColumn(WORDS.status(), (complaint) => ticketStatuses.look(complaint.resolvedAt ? 'resolved' : 'open')),
        ]}
        rowActions={may('complaints.write') ? actionsOf : undefined}
      />
    </Screen>
  );
}
