/*
 * Provides ready-made search fields for choosing a guest, room type, room or staff member in hotel
 * forms. They turn a shared resource into options whose value is the record's id, treating data
 * that has not loaded as an empty list. The caller's props are spread last, so a form can replace
 * a default such as the label or placeholder.
 */
import { computed } from '@preact/signals';
import { guestName } from '#contract/hotel/guest-name.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import type { Field } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { may } from './frame/access.ts';
import { guests, rooms, roomTypes, staff } from './hotel-data.ts';
import { HOTEL_WORDS } from './terms.ts';

/**
 * The field holds a string id, not the chosen record; a caller needing more has to look it up.
 */
type Props = PickerProps<Option> & { field: Field<string>; onChange?: (value: string) => void };

/**
 * In milliseconds, so 30 seconds; given to useFresh for guests and room types.
 */
const FRESH_MS = 30_000;
const GUESTS_SHOWN = 30;

/**
 * Kept outside the component as a computed value, so the guest list is mapped again only when its
 * data changes, not on each keystroke or for each field on screen.
 */
const guestOptions = computed(() =>
  (guests.data ?? []).map((guest) => ({
    value: guest.guestId,
    label: guestName(guest),
    sub: dotted(guest.phone, guest.company),
  })),
);

/**
 * All guests are handed over as options, and limit caps how many are shown at a time, so narrowing
 * the search reaches the rest.
 */
export function GuestField(props: Props) {
  useFresh(guests, FRESH_MS);
  return (
    <SearchSelectField
      label={HOTEL_WORDS.guest()}
      placeholder={lang('Search guests...', 'Tafuta wageni...')}
      options={guestOptions.value}
      ofPeople
      madeFrom={guests}
      noRecords={lang('No guests yet', 'Bado hakuna wageni')}
      limit={GUESTS_SHOWN}
      {...props}
    />
  );
}

/**
 * The outer await waits for the form's result, the inner one for its module. The text typed in the
 * search seeds the new type's name. If the form yields nothing, nothing is returned; otherwise the
 * new type comes back as an option ready to be selected.
 */
async function createRoomType(name: string) {
  const type = await (await forDialog(import('./rooms/price-forms.tsx')))?.openRoomTypeForm(undefined, name);
  return type && { value: type.roomTypeId, label: type.name };
}

/**
 * Without the room-types.write permission create is undefined, so the field can only pick existing
 * types.
 */
export function RoomTypeField(props: Props) {
  useFresh(roomTypes, FRESH_MS);
  const options = (roomTypes.data ?? []).map(({ roomTypeId, name, code }) => ({
    value: roomTypeId,
    label: name,
    aside: code,
  }));
  return (
    <SearchSelectField
      label={HOTEL_WORDS.roomType()}
      placeholder={lang('Search room types...', 'Tafuta aina za vyumba...')}
      options={options}
      madeFrom={roomTypes}
      noRecords={lang('No room types yet', 'Bado hakuna aina za vyumba')}
      create={may('room-types.write') ? createRoomType : undefined}
      createLabel={() => lang('Create new room type', 'Ongeza aina mpya ya chumba')}
      createsUnnamed
      {...props}
    />
  );
}

/**
 * The room number is the label and the room type stands beside it, which helps in choosing a room
 * of the right kind.
 */
export function RoomField(props: Props) {
  const options = (rooms.data ?? []).map((room) => ({
    value: room.roomId,
    label: room.roomNumber,
    aside: room.roomTypeName,
  }));
  return (
    <SearchSelectField
      label={HOTEL_WORDS.room()}
      placeholder={lang('Type to search...', 'Andika kutafuta...')}
      options={options}
      madeFrom={rooms}
      noRecords={lang('No rooms yet', 'Bado hakuna vyumba')}
      {...props}
    />
  );
}

/**
 * The extra first option has an empty id, so an assignment can be taken back to nobody. It is
 * there even before the staff list has loaded.
 */
export function StaffField(props: Props) {
  const members = (staff.data ?? []).map(({ userId, fullName }) => ({ value: userId, label: fullName }));
  const options = [{ value: '', label: lang('Nobody yet', 'Bado hakuna') }, ...members];
  return <SearchSelectField label={HOTEL_WORDS.assignedTo()} options={options} madeFrom={staff} ofPeople {...props} />;
}
