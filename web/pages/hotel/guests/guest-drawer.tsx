/*
 * Opens a side drawer with all that is known of one guest: profile, stays, money, activity and
 * preferences. One request fetches the whole view, and describeGuest turns it into a heading,
 * actions and tabs. The tabs read from that same answer, so they make no requests of their own to
 * fill their tables. The drawer's close function is handed down to the action that logs a
 * complaint, which shuts the drawer once a complaint is saved.
 */
import { daysBetween } from '#contract/calendar-day.ts';
import { guestName } from '#contract/hotel/guest-name.ts';
import type { GuestView } from '#contract/hotel/hotel-requests.ts';
import type { ListedFolio, Reservation } from '#contract/hotel/stays.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Timeline } from '#ui/display/timeline.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { sumColumns, SumFacts } from '../folios/folio-columns.tsx';
import { may } from '../frame/access.ts';
import { hotelData } from '../hotel-data.ts';
import { showFolio, showReservation } from '../open-records.ts';
import { HOTEL_WORDS, sources, stayStatuses } from '../terms.ts';
import { logComplaint } from './complaint-forms.tsx';
import { GuestProfile } from './guest-form.tsx';

/**
 * A function, so the words are chosen at the time of drawing. The stays and the financial tab
 * share it.
 */
const noStays = () => lang('No stays yet', 'Bado hajakaa hapa');

function Stays({ stays }: GuestView) {
  return (
    <Table<Reservation>
      cards
      rows={stays}
      empty={noStays()}
      columns={[
        textColumn(HOTEL_WORDS.code(), (stay) => stay.code, { strong: true }),
        textColumn(HOTEL_WORDS.roomType(), (stay) => stay.roomTypeName),
        dateColumn(HOTEL_WORDS.checkIn(), (stay) => stay.checkIn),
        dateColumn(HOTEL_WORDS.checkOut(), (stay) => stay.checkOut),
        badgeColumn(WORDS.status(), (stay) => stayStatuses.look(stay.status)),
      ]}
      onRowClick={showReservation}
    />
  );
}

/**
 * The sums come ready from the server and are not added up from the folios below them. Rows can be
 * clicked only by those who may read folios.
 */
function Financial({ sums, folios }: GuestView) {
  return (
    <>
      <SumFacts {...sums} />
      <Table<ListedFolio>
        cards
        rows={folios}
        empty={noStays()}
        columns={[
          textColumn(HOTEL_WORDS.reservation(), (folio) => folio.reservationCode, {
            detail: (folio) => folio.invoiceNumber,
          }),
          ...sumColumns(),
        ]}
        onRowClick={may('folios.read') ? showFolio : undefined}
      />
    </>
  );
}

function Activity({ activities }: GuestView) {
  if (activities.length === 0)
    return <EmptyState compact>{lang('No activity yet', 'Bado hakuna shughuli')}</EmptyState>;
  return (
    <Timeline entries={activities.map(({ note, createdAt }) => ({ title: note, time: formatDateTime(createdAt) }))} />
  );
}

/**
 * Gives the value that occurs most often, or undefined for an empty list. The sort is stable and
 * groups stand in the order they were first met, so a tie goes to the earliest: '12', '7', '7'
 * gives '7', while '12', '7' gives '12'.
 */
function commonest(values: string[]): string | undefined {
  // Empty values are dropped first, or stays without a room number could win as the usual room.
  const groups = [...Map.groupBy(values.filter(Boolean), String).values()];
  return groups.toSorted((first, second) => second.length - first.length)[0]?.[0];
}

/** Told from the stays that the guest booked and kept. */
function Preferences({ guest, stays, complaints }: GuestView) {
  // Cancelled stays and no-shows say nothing of what the guest likes, so they count neither for
  // the usual room nor for the nights. Stays still to come do count.
  const kept = stays.filter(({ status }) => status !== 'cancelled' && status !== 'no-show');
  // Divided by the number of kept stays below: two stays of 2 and 3 nights make 5, shown as an
  // average of 2.5. With no kept stays the average is left undefined, as 0 / 0 would give NaN.
  const nights = sumBy(kept, ({ checkIn, checkOut }) => daysBetween(checkIn, checkOut));
  return (
    <Facts
      facts={[
        {
          label: lang('Usual room type', 'Aina ya chumba anayopenda'),
          value: commonest(kept.map((stay) => stay.roomTypeName)),
        },
        { label: lang('Usual room', 'Chumba anachopenda'), value: commonest(kept.map((stay) => stay.roomNumber)) },
        {
          label: lang('Books by', 'Huweka nafasi kwa'),
          value: sources.label(commonest(kept.map((stay) => stay.source))),
        },
        {
          label: lang('Average nights', 'Wastani wa usiku'),
          value: kept.length > 0 ? formatNumber(nights / kept.length, 1) : undefined,
        },
        {
          label: lang('Past complaints', 'Malalamiko ya awali'),
          value: dotted(...complaints.map(({ text }) => text)),
          wide: true,
        },
        { label: WORDS.notes(), value: guest.notes, wide: true },
      ]}
    />
  );
}

/**
 * Builds the drawer's look from the served view. An action the person may not take becomes false
 * in the list.
 */
function describeGuest(served: GuestView, close: () => void): RecordLook {
  const { guest } = served;
  // The tabs take lengths and map over these lists, so a list the server leaves out becomes an
  // empty one here. Tabs must be given this view and not the served one. The sums get no such
  // default.
  const view = {
    ...served,
    stays: served.stays ?? [],
    folios: served.folios ?? [],
    complaints: served.complaints ?? [],
    activities: served.activities ?? [],
  };
  return {
    name: guestName(guest),
    description: dotted(formatPhone(guest.phone), guest.company),
    actions: [
      may('complaints.write') && {
        label: lang('Log complaint', 'Andika lalamiko'),
        // The order matters. Unsaved edits in the profile form are asked about first, since the
        // drawer may close at the end. Only if leaving is allowed does the complaint form open,
        // and only a truthy result from it closes the drawer. Backing out at either point leaves
        // the drawer open.
        run: async () => (await mayLeaveForms()) && (await logComplaint(guest.guestId)) && close(),
      },
    ],
    tabs: [
      { id: 'profile', label: lang('Profile', 'Wasifu'), content: <GuestProfile guest={guest} /> },
      { id: 'stays', label: lang('Stays', 'Nafasi'), count: view.stays.length, content: <Stays {...view} /> },
      { id: 'financial', label: lang('Financial', 'Fedha'), content: <Financial {...view} /> },
      { id: 'activity', label: lang('Activity', 'Shughuli'), content: <Activity {...view} /> },
      { id: 'prefs', label: lang('Preferences', 'Mapendeleo'), content: <Preferences {...view} /> },
    ],
  };
}

/**
 * Fetches by guest id, and passes close on through describe because RecordDrawer calls that with
 * the view alone.
 */
function GuestDrawer({ guestId, close }: { guestId: string; close: () => void }) {
  const source = hotelData.useResource('GET /hotel/guests/:guestId/view', { params: { guestId } });
  return (
    <RecordDrawer
      source={source}
      kind={HOTEL_WORDS.guest()}
      describe={(view: GuestView) => describeGuest(view, close)}
    />
  );
}

/**
 * Returns at once. The dialog's promise is dropped on purpose, so a caller cannot wait for the
 * drawer to close.
 */
export function openGuestDrawer(guestId: string): void {
  void openDialog((close) => <GuestDrawer guestId={guestId} close={close} />);
}
