/*
 * Lists the hotel's reservations with a status filter and a main action for making a new one. The
 * loader and the table use the same shared resource, so what is loaded ahead is what the table
 * shows. Clicking a row and choosing its open action both lead to the same reservation view.
 */
import type { Reservation } from '#contract/hotel/stays.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { actionButton } from '../frame/hotel-actions.ts';
import { tabLabel } from '../frame/sections.ts';
import { phoneOf } from '../guests/guest-phone.ts';
import { reservations } from '../hotel-data.ts';
import { showReservation } from '../open-records.ts';
import { depositStatuses, HOTEL_WORDS, roomName, stayStatuses } from '../terms.ts';

/**
 * Loads the resource that the table takes as its source, without needing the view to be rendered.
 */
export const load = () => reservations.load();

export function View() {
  useFresh(reservations, 1000);
  // On a phone the guest's name is the row's title and the status has its own place, while the
  // code and deposit are hidden to save room.
  return (
    <Screen id="tab-stays" title={tabLabel('stays')} mainAction={actionButton('new-reservation')}>
      <RecordList<Reservation>
        source={reservations}
        rowKey={(stay) => stay.reservationId}
        filters={[statusFilter(stayStatuses.options())]}
        empty={lang('No reservations yet', 'Bado hakuna nafasi zilizowekwa')}
        columns={[
          textColumn(HOTEL_WORDS.code(), (stay) => stay.code, { nowrap: true, phone: 'hidden' }),
          textColumn(HOTEL_WORDS.guest(), (stay) => stay.guestName, {
            // The phone number sits under the name, telling apart guests who are called the same.
            detail: (stay) => phoneOf(stay),
            strong: true,
            phone: 'title',
          }),
          textColumn(HOTEL_WORDS.roomType(), (stay) => stay.roomTypeName, {
            // A stay with no room yet yields an empty value here, so roomName is not called
            // without a number.
            detail: (stay) => stay.roomNumber && roomName(stay.roomNumber),
          }),
          dateColumn(HOTEL_WORDS.checkIn(), (stay) => stay.checkIn),
          dateColumn(HOTEL_WORDS.checkOut(), (stay) => stay.checkOut),
          badgeColumn(WORDS.status(), (stay) => stayStatuses.look(stay.status), { phone: 'status' }),
          badgeColumn(HOTEL_WORDS.deposit(), (stay) => depositStatuses.look(stay.depositStatus), { phone: 'hidden' }),
        ]}
        onRowClick={showReservation}
        rowActions={(stay) => [{ label: WORDS.open(), run: () => showReservation(stay) }]}
      />
    </Screen>
  );
}
