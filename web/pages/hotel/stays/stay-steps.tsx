/*
 * Carries out the steps on a stay: check-in, choosing a room, cancelling, no-show, restoring,
 * sending a confirmation and opening the folio. Most of them ask or confirm, send one request and
 * report the outcome in words. Their results tell the caller whether the step was done, which the
 * reservation drawer uses to close itself. Follow-up work such as the greeting does not hold up
 * that answer.
 */
import type { Room } from '#contract/hotel/rooms.ts';
import type { Reservation } from '#contract/hotel/stays.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { logActivity } from '../hand-offs.ts';
import { hotelData, rooms } from '../hotel-data.ts';
import { assignRoom, checkIn, msgSendNotification, sendConfirmation } from '../hotel-writes.ts';
import { showFolio } from '../open-records.ts';
import { RoomCards } from '../rooms/room-cards.tsx';
import { failedElsewhere, failedWithReason, HOTEL_WORDS } from '../terms.ts';

/**
 * The check-in is logged for each guest, with or without a phone. The message needs the phone and
 * first name from the guest's record, so a failed read or a missing phone ends it quietly.
 */
async function greetInRoom({ guestId, roomTypeName }: Reservation): Promise<void> {
  logActivity(guestId, 'hotel-checkin', 'Guest checked in');
  const guest = await hotelData.call('GET /hotel/guests/:guestId', { params: { guestId } });
  if (!guest.ok || !guest.data.phone) return;
  const { phone, firstName } = guest.data;
  await msgSendNotification('sms', { phone }, 'hotel-checkin', { guestName: firstName, roomType: roomTypeName });
}

/**
 * A refusal with the code room_required reads "Failed to check-in. Assign a room first.", because
 * codes replace the whole text and so must repeat the opening.
 */
export async function checkInGuest(stay: Reservation): Promise<boolean> {
  const opening = lang('Failed to check-in. ', 'Imeshindwa kumwingiza mgeni. ');
  const isIn = await runRequest({
    request: () => checkIn(stay.reservationId),
    success: lang('Guest checked in', 'Mgeni ameingia'),
    failure: {
      opening,
      fallback: '',
      codes: { room_required: opening + lang('Assign a room first.', 'Panga chumba kwanza.') },
    },
  });
  // Not awaited, so a slow message does not delay the result, and by then the guest is already
  // checked in whatever becomes of the greeting.
  if (isIn) void greetInRoom(stay);
  return isIn;
}

/**
 * One dialog serves first assignment and room change, told apart by the checked-in status. For a
 * change it warns that the prices of the nights stay as they were.
 */
function RoomChoice({ stay, offered, onAssigned }: { stay: Reservation; offered: Room[]; onAssigned: () => void }) {
  const { run } = useSingleRun();
  async function assign({ roomId }: Room) {
    const request = () => assignRoom(stay.reservationId, roomId);
    // A refused assignment leaves the dialog open, so another room can be clicked.
    if (await runRequest({ request, success: lang('Room assigned', 'Chumba kimepangwa'), failure: failedWithReason() }))
      onAssigned();
  }
  return (
    <Dialog
      title={dotted(
        stay.status === 'checked-in' ? HOTEL_WORDS.changeRoom() : lang('Assign room', 'Panga chumba'),
        stay.guestName,
      )}
      description={
        stay.status === 'checked-in'
          ? lang(
              'Click the new room. The nights keep their prices: change them on the folio if the new room costs another price.',
              'Bonyeza chumba kipya. Bei za usiku hazibadiliki: zibadilishe kwenye bili kama chumba kipya kina bei nyingine.',
            )
          : lang('Click a room to assign it:', 'Bonyeza chumba ili kukipanga:')
      }
      footer={<CancelButton />}
    >
      <RoomCards rooms={offered} onChoose={(room) => run(() => assign(room))} />
    </Dialog>
  );
}

/**
 * True means a room was assigned. False or undefined means that nothing changed, and the caller
 * keeps its drawer open.
 */
export async function chooseRoom(stay: Reservation): Promise<boolean | undefined> {
  // Reloaded and not taken from what is already held, since rooms may have been taken or closed in
  // the meantime.
  const all = await forDialog(rooms.reload());
  if (!all) return undefined;
  // Rooms with status ooo are never offered. A failed load counts as no rooms, which leads on to
  // the failure text below.
  const usable = all.ok ? all.data.filter(({ status }) => status !== 'ooo') : [];
  const ofType = usable.filter(({ roomTypeId }) => roomTypeId === stay.roomTypeId);
  const others = usable.filter((room) => !ofType.includes(room));
  // A guest already in the house may move to any type, with the booked type listed first, but only
  // into a room without an occupiedCode. A booked stay is offered its own type, occupied rooms
  // included. With rooms 1 and 2 of the type, 2 occupied, and 3 of another type, a checked-in
  // guest sees 1 and 3, a booked one 1 and 2.
  const offered = stay.status === 'checked-in' ? [...ofType, ...others].filter((room) => !room.occupiedCode) : ofType;
  if (offered.length > 0) {
    return openDialog<boolean>((close) => <RoomChoice stay={stay} offered={offered} onAssigned={() => close(true)} />);
  }
  const none =
    stay.status === 'checked-in'
      ? lang('No other room is free', 'Hakuna chumba kingine kilicho wazi')
      : lang('No rooms available for this room type', 'Hakuna vyumba vya aina hii vinavyopatikana');
  // An empty offer has two causes: rooms that loaded but do not fit, and a load that failed.
  toast(all.ok ? none : failureText(all), 'error');
  return false;
}

/**
 * The question says what happens to the deposit, as cancelling does not pay it back; refunding is
 * a step of its own in the drawer.
 */
export function cancelReservation(stay: Reservation) {
  return runRequest({
    confirm: {
      message: lang(
        `Cancel reservation ${stay.code}? A deposit stays in Accounting as the guest's advance.`,
        `Ghairi nafasi ${stay.code}? Amana itabaki kwenye Uhasibu kama malipo ya awali ya mgeni.`,
      ),
      danger: true,
    },
    request: () => hotelData.call('POST /hotel/reservations/:reservationId/cancel', { params: stay }),
    success: lang('Reservation cancelled', 'Nafasi imeghairiwa'),
    failure: HOTEL_WORDS.failed(),
  });
}

/**
 * The question mentions the room, because marking a no-show also gives up the one held for the
 * guest.
 */
export function markNoShow(stay: Reservation) {
  return runRequest({
    confirm: lang(
      `Mark ${stay.code} as a no-show and free its room?`,
      `Weka ${stay.code} kuwa hakufika na uachie chumba chake?`,
    ),
    request: () => hotelData.call('POST /hotel/reservations/:reservationId/no-show', { params: stay }),
    success: lang('Marked as no-show', 'Imewekwa kuwa hakufika'),
    failure: HOTEL_WORDS.failed(),
  });
}

export function restoreBooking(stay: Reservation) {
  const question = lang(
    `Make ${stay.code} of ${stay.guestName} a booking again?`,
    `Rejesha ${stay.code} ya ${stay.guestName} kuwa nafasi iliyowekwa?`,
  );
  const folio = lang(
    'Its folio is removed, and what was paid stays as the deposit.',
    'Bili yake itaondolewa, na kilicholipwa kitabaki kama amana.',
  );
  // The sentence about the folio is added only for a checked-in stay; a cancelled or no-show one
  // gets just the question.
  return runRequest({
    confirm: stay.status === 'checked-in' ? `${question} ${folio}` : question,
    request: () => hotelData.call('POST /hotel/reservations/:reservationId/restore', { params: stay }),
    success: lang('Booking restored', 'Nafasi imerejeshwa'),
    failure: failedElsewhere(
      lang(
        'This server cannot restore a booking. Make a new one.',
        'Seva hii haiwezi kurejesha nafasi. Weka nyingine.',
      ),
    ),
  });
}

/**
 * The channel starts as SMS. Nothing checks beforehand that the guest has a phone or an email
 * address, so a refusal comes back through the form's failure text.
 */
export function confirmToGuest(stay: Reservation) {
  return openFormDialog<{ channel: 'sms' | 'email' }, unknown>({
    title: lang('Send confirmation', 'Tuma uthibitisho'),
    description: stay.guestName,
    size: 'small',
    submitLabel: WORDS.send(),
    initial: { channel: 'sms' },
    submit: ({ channel }) => sendConfirmation(stay.reservationId, channel),
    failure: HOTEL_WORDS.failed(),
    success: lang('Confirmation sent', 'Uthibitisho umetumwa'),
    body: ({ fields }) => (
      <RadioField
        label={lang('Send by', 'Tuma kwa')}
        field={fields.channel}
        options={[
          { value: 'sms', label: 'SMS' },
          { value: 'email', label: WORDS.email() },
        ]}
      />
    ),
  });
}

/**
 * Only the first folio found for the stay is opened. A failed request and a stay without a folio
 * both end in a message, each with its own wording, and the caller's view is left as it was.
 */
export async function openFolioOf({ reservationId }: Reservation, beforeOpening: () => void): Promise<void> {
  const found = await forDialog(hotelData.rows('GET /hotel/folios', 'folios', { query: { reservationId } }));
  if (!found) return;
  const [folio] = found.ok ? found.data : [];
  if (!folio) {
    toast(found.ok ? lang('This stay has no folio.', 'Nafasi hii haina bili.') : failureText(found), 'error');
    return;
  }
  // Run once a folio is certain to exist, and before it is shown, so the drawer is closed first
  // and does not close when there is nothing to open.
  beforeOpening();
  await showFolio(folio);
}
