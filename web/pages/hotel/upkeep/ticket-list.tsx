/*
 * Draws the maintenance tab as a list of tickets with severity, assignee and status, and a filter
 * by status. Updating and deleting go through the form module, which is loaded when an action is
 * chosen. Users without the maintenance.write right get no row actions.
 */
import type { MaintenanceTicket } from '#contract/hotel/rooms.ts';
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
import { HOTEL_WORDS, severities, ticketStatuses } from '../terms.ts';
import { assigneeColumn } from './assignee-column.ts';

/**
 * The forms are imported on demand, and the loaded module is reused from then on.
 */
const forms = () => import('./upkeep-forms.tsx');

/**
 * Both actions are offered whatever the ticket's status, since the status itself is changed inside
 * the update form. Where forDialog yields nothing, the optional call opens no form. Delete returns
 * the outcome of its request, while Update returns nothing and does not wait for its dialog.
 */
const actionsOf = (ticket: MaintenanceTicket) => [
  { label: lang('Update', 'Sasisha'), run: async () => void (await forDialog(forms()))?.updateTicket(ticket) },
  { label: HOTEL_WORDS.del(), danger: true, run: async () => (await forms()).deleteTicket(ticket) },
];

export function View() {
  return (
    <Screen id="tab-maintenance" title={tabLabel('maintenance')} mainAction={actionButton('new-ticket')}>
      <RecordList<MaintenanceTicket>
        source={hotelData.useList('GET /hotel/tickets', 'tickets')}
        rowKey={(ticket) => ticket.ticketId}
        filters={[statusFilter(ticketStatuses.options())]}
        empty={lang('No open tickets', 'Hakuna tiketi zilizo wazi')}
        columns={[
          textColumn(HOTEL_WORDS.room(), (ticket) => ticket.roomNumber),
          textColumn(lang('Title', 'Kichwa'), (ticket) => ticket.title, { strong: true, phone: 'title' }),
          badgeColumn(HOTEL_WORDS.severity(), (ticket) => severities.look(ticket.severity)),
          assigneeColumn(),
          badgeColumn(WORDS.status(), (ticket) => ticketStatuses.look(ticket.status)),
        ]}
        rowActions={may('maintenance.write') ? actionsOf : undefined}
      />
    </Screen>
  );
}
