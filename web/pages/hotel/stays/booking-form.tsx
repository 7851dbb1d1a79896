/*
 * Holds the forms for making a reservation and for changing one, which share the fields and checks
 * for dates, guests and rate plan. A new booking may first register its guest, then creates the
 * reservation, then syncs the guest, logs the activity and may text a confirmation. The registered
 * guest is remembered for as long as the dialog is open, so a refused booking can be tried again.
 * Changing a reservation reuses the terms but leaves the room type as it is.
 */
import { useEffect } from 'preact/hooks';
import { addDays, today } from '#contract/calendar-day.ts';
import type { GuestContact } from '#contract/hotel/guests.ts';
import type { ReservationChanges } from '#contract/hotel/hotel-requests.ts';
import type { Reservation } from '#contract/hotel/stays.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { Button } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { may } from '../frame/access.ts';
import { BLANK_IDENTITY, IdentityFields, trimmedIdentity } from '../guests/guest-form.tsx';
import { logActivity } from '../hand-offs.ts';
import { hotelData, ratePlans, reservations, rooms } from '../hotel-data.ts';
import { createGuest, createReservation, crmSyncGuest, sendConfirmation, updateReservation } from '../hotel-writes.ts';
import { GuestField, RoomTypeField } from '../pickers.tsx';
import { HOTEL_WORDS, sources } from '../terms.ts';

/**
 * In the form a rate plan is always a string, with the empty one standing for the base rate;
 * sentTerms turns it into what the request takes.
 */
type StayTerms = ReservationChanges & { ratePlanId: string };

/**
 * Equal days are refused as well, so a stay has at least one night: in on the 10th and out on the
 * 10th fails, out on the 11th passes. False means there is no error.
 */
const wrongDates = ({ checkIn, checkOut }: StayTerms) =>
  checkOut <= checkIn && lang('Check-out must be after check-in', 'Tarehe ya kuondoka iwe baada ya kuingia');

/**
 * Picks out the shared terms by name, so other form values such as the new guest's identity are
 * not sent along. An empty rate plan becomes null, and adults left blank or at 0 become 1,
 * matching the field's placeholder; kids go as entered.
 */
function sentTerms({ guestId, ratePlanId, checkIn, checkOut, adults, kids }: StayTerms): ReservationChanges {
  return { guestId, ratePlanId: ratePlanId || null, checkIn, checkOut, adults: adults || 1, kids };
}

function TermFields({ fields, roomTypeId }: { fields: Fields<StayTerms>; roomTypeId: string }) {
  useFresh(ratePlans);
  const baseRate = lang('(Use base rate)', '(Tumia bei ya msingi)');
  // Plans belong to one room type, so others are left out, and until the plans have loaded the
  // base rate is the one option. The line under each name gives the weekday rate, then the weekend
  // rate.
  const plans = (ratePlans.data ?? [])
    .filter((plan) => plan.roomTypeId === roomTypeId)
    .map((plan) => ({
      value: plan.ratePlanId,
      label: plan.name,
      sub: `${formatMoney(plan.weekdayRate)} / ${formatMoney(plan.weekendRate)}`,
    }));
  return (
    <>
      <SearchSelectField
        label={HOTEL_WORDS.ratePlan()}
        field={fields.ratePlanId}
        placeholder={fields.ratePlanId.value ? lang('Search rate plans...', 'Tafuta mipango ya bei...') : baseRate}
        options={[{ value: '', label: baseRate }, ...plans]}
        madeFrom={ratePlans}
      />
      <DateField label={HOTEL_WORDS.checkIn()} field={fields.checkIn} required />
      <DateField label={HOTEL_WORDS.checkOut()} field={fields.checkOut} required />
      <NumberField
        label={lang('Adults', 'Watu wazima')}
        field={fields.adults}
        placeholder="1"
        min={0}
        max={100}
        whole
      />
      <NumberField label={lang('Kids', 'Watoto')} field={fields.kids} min={0} max={100} whole />
    </>
  );
}

/** With a `warning`, the terms have been corrected since, and the guest is not told of the old ones. */
async function announceBooking(reservationId: string, terms: StayTerms, warning?: string): Promise<void> {
  const { guestId, checkIn, checkOut } = terms;
  // Logged before the warning is looked at, so the booking is in the guest's activity even when no
  // message goes out.
  logActivity(guestId, 'hotel-reservation', `New reservation: ${checkIn} to ${checkOut}`);
  if (warning) return;
  // The terms carry no phone number, so the guest is read for it. A failed read or a guest without
  // a phone skips the text message and leaves the booking untouched.
  const guest = await hotelData.call('GET /hotel/guests/:guestId', { params: { guestId } });
  if (guest.ok && guest.data.phone) await sendConfirmation(reservationId, 'sms');
}

/** A new hotel's first room type has no rooms yet, which would otherwise read as being fully booked. */
async function missingRooms(roomTypeId: string): Promise<string | undefined> {
  const listed = await hotelData.rows('GET /hotel/rooms', 'rooms');
  // A list that could not be read proves nothing, so it gives no message, and the caller falls
  // back to the booking's own refusal.
  if (!listed.ok || listed.data.some((room) => room.roomTypeId === roomTypeId)) return undefined;
  return lang(
    'There are no rooms of this type yet. Add one under Rooms first.',
    'Bado hakuna vyumba vya aina hii. Ongeza kimoja kwenye Vyumba kwanza.',
  );
}

const MISSING_ROOMS_ID = 'missing-rooms';

/** The same, told as soon as the type is chosen. */
function MissingRooms({ roomTypeId }: { roomTypeId: string }) {
  useFresh(rooms);
  // Comparing with false matters: before the rooms have loaded the result is undefined, and the
  // warning must not show then. No chosen type gives no warning either.
  const isMissing = roomTypeId !== '' && rooms.data?.some((room) => room.roomTypeId === roomTypeId) === false;
  // On a phone it would open below the edge.
  useEffect(() => document.getElementById(MISSING_ROOMS_ID)?.scrollIntoView({ block: 'nearest' }), [isMissing]);
  if (!isMissing) return null;
  return (
    <Notice
      id={MISSING_ROOMS_ID}
      tone="warning"
      actions={
        may('rooms.write') && (
          <Button
            size="small"
            onClick={async () => void (await forDialog(import('../rooms/room-forms.tsx')))?.addRoom(roomTypeId)}
          >
            {lang('New room', 'Chumba kipya')}
          </Button>
        )
      }
    >
      {lang('There are no rooms of this type yet.', 'Bado hakuna vyumba vya aina hii.')}
    </Notice>
  );
}

export async function openBookingForm(): Promise<void> {
  /** Outlives a refused booking, so that the next try registers nobody twice. */
  let registered: (GuestContact & { guestId: string; typed: string }) | undefined;

  // Gives back the registered guest, or a failure text that the form shows. Say a first try
  // creates the guest and the booking is refused: a second try with the same details sends
  // nothing, and one with a corrected phone number updates that same guest instead of creating
  // another.
  async function newGuestId(identity: typeof BLANK_IDENTITY) {
    const details = { ...trimmedIdentity(identity), nationality: 'TZ' };
    const typed = JSON.stringify(details);
    // The details are compared after trimming, so an added outer space does not count as a change.
    if (registered?.typed === typed) return registered;
    const saved = registered
      ? await hotelData.call('PUT /hotel/guests/:guestId', { params: registered, body: details })
      : await createGuest(details);
    if (!saved.ok) return failureText(saved, lang('Failed to create guest', 'Imeshindwa kusajili mgeni'));
    // Set only after a successful save, so a failed update leaves the earlier details in place and
    // the next try sends the changes again.
    registered = { ...details, guestId: saved.data.guestId, typed };
    return registered;
  }

  const booked = await openFormDialog({
    title: lang('New reservation', 'Nafasi mpya'),
    initial: {
      ...BLANK_IDENTITY,
      isNewGuest: false,
      guestId: '',
      roomTypeId: '',
      ratePlanId: '',
      source: 'walk-in',
      checkIn: today(),
      checkOut: addDays(today(), 1),
      adults: 1,
      kids: 0,
    },
    validate: (values) => ({ checkOut: wrongDates(values) }),
    // The guest must exist before the booking, which needs an id. For an existing guest the form
    // values themselves supply guestId; a string means that registering failed, and it ends the
    // submit as the error.
    async submit(values) {
      const guest = values.isNewGuest ? await newGuestId(values) : values;
      if (typeof guest === 'string') return guest;
      const { roomTypeId, source } = values;
      // The guestId has to come after the spread terms, because for a new guest the form's own
      // guestId can still be empty.
      const booking = await createReservation({ ...sentTerms(values), guestId: guest.guestId, roomTypeId, source });
      // A 409 normally reads as fully booked. Only then are the rooms listed, and if none is of
      // this type that message replaces it; otherwise the booking result goes on unchanged, with
      // its own success or failure.
      return (!booking.ok && booking.status === 409 && (await missingRooms(roomTypeId))) || booking;
    },
    failure: {
      fallback: lang('Failed to create reservation', 'Imeshindwa kuweka nafasi'),
      codes: { 409: lang('Room type fully booked for these dates', 'Vyumba vya aina hii vimejaa kwa tarehe hizi') },
    },
    success: lang('Reservation created', 'Nafasi imewekwa'),
    async onSaved({ reservationId }, values, warning) {
      // Asks about registered and not isNewGuest: someone may register a guest, be refused, and
      // then book for an existing one. The newly registered guest is synced even so.
      if (registered) await crmSyncGuest(registered);
      // In that same case the booking belongs to the guest picked in the form, so the registered
      // id is used only while the switch is still on new guest.
      const { guestId } = (values.isNewGuest && registered) || values;
      await announceBooking(reservationId, { ...values, guestId }, warning);
    },
    // Changing the room type clears the rate plan, since the plan chosen before belongs to the old
    // type and would no longer be among the options.
    body: ({ fields, values, set }) => (
      <>
        <SwitchField label={lang('New guest', 'Mgeni mpya')} field={fields.isNewGuest} wide />
        {values.isNewGuest ? (
          <IdentityFields
            fields={fields}
            required={lang('First name is required for new guest', 'Jina la kwanza la mgeni mpya linahitajika')}
          />
        ) : (
          <GuestField field={fields.guestId} required wide />
        )}
        <RoomTypeField field={fields.roomTypeId} onChange={() => set({ ratePlanId: '' })} required />
        <MissingRooms roomTypeId={values.roomTypeId} />
        <TermFields fields={fields} roomTypeId={values.roomTypeId} />
        <SelectField<string> label={HOTEL_WORDS.source()} field={fields.source} options={sources.options()} />
      </>
    ),
  });
  // The guest stays registered when their booking is given up.
  if (!booked && registered) await crmSyncGuest(registered);
}

/**
 * Turns a stored reservation into form values, the reverse of sentTerms: a null rate plan becomes
 * the empty option, missing adults read as 1 and missing kids as 0. The form's start values and
 * its edited record both use it, so the two have the same shape.
 */
const termsOf = ({ guestId, ratePlanId, checkIn, checkOut, adults, kids }: Reservation) => ({
  guestId,
  ratePlanId: ratePlanId ?? '',
  checkIn,
  checkOut,
  adults: adults ?? 1,
  kids: kids ?? 0,
});

/**
 * The room type is not among the fields, so the rate plans offered are those of the stay's present
 * type. It returns the dialog's result, which the reservation drawer uses to decide whether to
 * close.
 */
export function modifyReservation(stay: Reservation) {
  return openFormDialog({
    title: `${lang('Modify reservation', 'Badilisha nafasi')} ${stay.code}`,
    submitLabel: HOTEL_WORDS.saveChanges(),
    initial: termsOf(stay),
    record: editedRecord(reservations, 'reservationId', stay, termsOf),
    validate: (values) => ({ checkOut: wrongDates(values) }),
    submit: (values) => updateReservation(stay.reservationId, sentTerms(values)),
    failure: HOTEL_WORDS.failed(),
    success: lang('Reservation updated', 'Nafasi imebadilishwa'),
    body: ({ fields }) => (
      <>
        <GuestField field={fields.guestId} required />
        <TermFields fields={fields} roomTypeId={stay.roomTypeId} />
      </>
    ),
  });
}
