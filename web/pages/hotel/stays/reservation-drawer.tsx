/*
 * Shows one reservation in a drawer, with its facts above and the steps that can be taken below.
 * The drawer loads the record by id, and the loaded stay feeds both parts. Status, deposit and the
 * user's permissions decide which buttons appear. Most steps close the drawer once they succeed
 * and leave it open when they are refused or given up.
 */
import { daysBetween } from '#contract/calendar-day.ts';
import type { Reservation } from '#contract/hotel/stays.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { askForDeposit, refundMoney } from '../folios/payment-form.tsx';
import { may } from '../frame/access.ts';
import { phoneOf } from '../guests/guest-phone.ts';
import { hotelData, rooms } from '../hotel-data.ts';
import { depositStatuses, HOTEL_WORDS, roomStatuses, sources, stayStatuses } from '../terms.ts';
import { modifyReservation } from './booking-form.tsx';
import {
  cancelReservation,
  checkInGuest,
  chooseRoom,
  confirmToGuest,
  markNoShow,
  openFolioOf,
  restoreBooking,
} from './stay-steps.tsx';

/** Whoever checks a guest in sees that the room has not been cleaned yet. */
function DirtyRoom({ stay }: { stay: Reservation }) {
  useFresh(rooms);
  const { label, tone } = roomStatuses.look('dirty');
  // Until the rooms are loaded there is no badge, so a missing badge does not prove that the room
  // is clean.
  const isDirty = rooms.data?.some(({ roomId, status }) => roomId === stay.roomId && status === 'dirty');
  return isDirty ? <Badge tone={tone}>{label}</Badge> : null;
}

/**
 * Cleaning matters before arrival, so the dirty badge is asked for only on a booked stay with a
 * room, and only when the user may read rooms. The room total is left out when it is undefined,
 * but a total of 0 is still shown; a deposit of 0 shows its status without an amount.
 */
function StayFacts({ stay }: { stay: Reservation }) {
  const { checkIn, checkOut } = stay;
  // Missing counts read as one adult and no kids, the same defaults the change form starts with.
  const [adults, kids] = [stay.adults ?? 1, stay.kids ?? 0];
  // Never below zero: a result of -2 is raised to 0, and NaN from an unreadable date becomes 0
  // before the comparison, which would otherwise pass NaN on.
  const nights = Math.max(daysBetween(checkIn, checkOut) || 0, 0);
  const deposit = depositStatuses.look(stay.depositStatus);
  return (
    <Facts
      facts={[
        { label: HOTEL_WORDS.guest(), value: dotted(stay.guestName, phoneOf(stay)) },
        {
          label: lang('Guests', 'Wageni'),
          value: lang(`${counted(adults, 'adult')}, ${counted(kids, 'kid')}`, `Watu wazima ${adults}, watoto ${kids}`),
        },
        { label: HOTEL_WORDS.roomType(), value: stay.roomTypeName },
        {
          label: HOTEL_WORDS.room(),
          value: stay.roomNumber ? (
            <>
              {stay.roomNumber} {stay.status === 'booked' && may('rooms.read') && <DirtyRoom stay={stay} />}
            </>
          ) : (
            lang('(not assigned)', '(hakijapangwa)')
          ),
        },
        {
          label: lang('Stay', 'Muda wa kukaa'),
          value: `${formatCalendarDate(checkIn)} → ${formatCalendarDate(checkOut)} (${lang(counted(nights, 'night'), `usiku ${nights}`)})`,
          wide: true,
        },
        stay.roomTotal !== undefined && {
          label: lang('Room total', 'Jumla ya chumba'),
          value: formatMoney(stay.roomTotal),
        },
        { label: HOTEL_WORDS.source(), value: sources.label(stay.source) },
        {
          label: HOTEL_WORDS.deposit(),
          value: (
            <>
              <Badge tone={deposit.tone}>{deposit.label}</Badge>
              {stay.depositAmount > 0 && ` — ${formatMoney(stay.depositAmount)}`}
            </>
          ),
        },
      ]}
    />
  );
}

function StaySteps({ stay, close }: { stay: Reservation; close: () => void }) {
  // Wraps a step so that the drawer closes only on a truthy result. False from a refused request
  // or undefined from a dialog given up keeps it open with the stay still in view.
  const thenClose = (step: (stay: Reservation) => Promise<unknown>) => async () => {
    if (await step(stay)) close();
  };
  // The highlighted button is the next sensible step: check-in once a room is assigned, assigning
  // a room before that. A refund is offered for a booked, cancelled or no-show stay with a deposit
  // above 0, and starts from the full amount; a cancelled stay with 20,000 deposited shows it, one
  // with 0 does not. Restoring is offered from checked-in, cancelled or no-show. Opening the folio
  // takes close itself, since the drawer must go before the folio is shown, and sending a
  // confirmation leaves the drawer open.
  return (
    <Stack gap="small">
      {stay.status === 'booked' && may('stays.write') && (
        <>
          <Button variant={stay.roomNumber ? 'primary' : 'secondary'} onClick={thenClose(checkInGuest)}>
            {lang('Check in', 'Mwingize mgeni')}
          </Button>
          <Button variant={stay.roomNumber ? 'secondary' : 'primary'} onClick={thenClose(chooseRoom)}>
            {lang('Assign room', 'Panga chumba')}
          </Button>
          <Button onClick={thenClose(askForDeposit)}>{lang('Take deposit', 'Pokea amana')}</Button>
          <Button onClick={thenClose(modifyReservation)}>{lang('Modify reservation', 'Badilisha nafasi')}</Button>
          <Button onClick={thenClose(cancelReservation)}>{lang('Cancel reservation', 'Ghairi nafasi')}</Button>
          <Button onClick={thenClose(markNoShow)}>{lang('Mark no-show', 'Weka kuwa hakufika')}</Button>
        </>
      )}
      {['booked', 'cancelled', 'no-show'].includes(stay.status) && stay.depositAmount > 0 && may('refunds.write') && (
        <Button onClick={thenClose((one) => refundMoney(one, one.depositAmount))}>
          {lang('Refund deposit', 'Rudisha amana')}
        </Button>
      )}
      {stay.status === 'checked-in' && may('folios.read') && (
        <Button variant="primary" onClick={() => openFolioOf(stay, close)}>
          {lang('Open folio (check-out)', 'Fungua bili (kuondoka)')}
        </Button>
      )}
      {stay.status === 'checked-in' && may('stays.write') && (
        <Button onClick={thenClose(chooseRoom)}>{HOTEL_WORDS.changeRoom()}</Button>
      )}
      {['checked-in', 'cancelled', 'no-show'].includes(stay.status) && may('stays.write') && (
        <Button onClick={thenClose(restoreBooking)}>{lang('Restore booking', 'Rejesha nafasi')}</Button>
      )}
      {may('stays.write') && (
        <Button onClick={() => void confirmToGuest(stay)}>{lang('Send confirmation', 'Tuma uthibitisho')}</Button>
      )}
    </Stack>
  );
}

/**
 * The summary and the steps are built from the same loaded record, so the buttons match the status
 * on the badge. The close function is passed down to the steps, which call it when they are done.
 */
function ReservationDrawer({ reservationId, close }: { reservationId: string; close: () => void }) {
  return (
    <RecordDrawer
      size="medium"
      kind={HOTEL_WORDS.reservation()}
      source={hotelData.useResource('GET /hotel/reservations/:reservationId', { params: { reservationId } })}
      describe={(stay: Reservation) => ({
        name: stay.code,
        badge: stayStatuses.look(stay.status),
        summary: <StayFacts stay={stay} />,
        tabs: [{ id: 'steps', label: stay.code, content: <StaySteps stay={stay} close={close} /> }],
      })}
    />
  );
}

/**
 * Callers need only the id, and nothing is handed back: the dialog's result is dropped on purpose.
 */
export function openReservationDrawer(reservationId: string): void {
  void openDialog((close) => <ReservationDrawer reservationId={reservationId} close={close} />);
}
