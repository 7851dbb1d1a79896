/*
 * Adds, edits and deletes rooms, and starts maintenance tickets and housekeeping tasks for a room.
 * The add dialog and the edit drawer share RoomFields, while the notes and the extra buttons
 * belong to the drawer alone. A card opens the drawer through openRoomDrawer, which also asks for
 * fresh rooms so that the form can be matched with the stored room.
 */
import type { Room, RoomInput } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { hotelData, rooms } from '../hotel-data.ts';
import { createRoom, updateRoom } from '../hotel-writes.ts';
import { RoomTypeField } from '../pickers.tsx';
import { HOTEL_WORDS, roomName, roomStatuses } from '../terms.ts';
import { addTask, raiseTicket } from '../upkeep/upkeep-forms.tsx';

/**
 * The floor is text while it is being typed, whatever type the request uses. Notes are left out
 * because the shared fields do not include them; the drawer adds its own.
 */
type Values = Omit<RoomInput, 'floor' | 'notes'> & { floor: string };

/**
 * The caller supplies the `required` text, and the room number and the room type both use it.
 */
function RoomFields({ fields, required }: { fields: Fields<Values>; required: string }) {
  return (
    <>
      <TextField
        label={lang('Room number', 'Namba ya chumba')}
        field={fields.roomNumber}
        maxLength={20}
        required={required}
      />
      <RoomTypeField field={fields.roomTypeId} required={required} />
      <TextField label={lang('Floor', 'Ghorofa')} field={fields.floor} maxLength={40} />
      <SelectField label={WORDS.status()} field={fields.status} options={roomStatuses.options()} />
    </>
  );
}

/**
 * Accepts whole numbers, negative ones included: "-1" gives -1 and " 3 " gives 3, since Number
 * ignores the surrounding spaces. Other text, such as "2.5", "G" or an empty field, gives 1.
 */
const wholeFloor = (typed: string) => (/^-?\d+$/.test(typed.trim()) ? Number(typed) : 1);

/**
 * A caller can preselect the room type; the empty default leaves it to be chosen, and the field is
 * required.
 */
export function addRoom(roomTypeId = '') {
  return openFormDialog<Values, unknown>({
    title: lang('New room', 'Chumba kipya'),
    initial: { roomNumber: '', roomTypeId, floor: '1', status: 'clean' },
    submit: (room) => createRoom({ ...room, roomNumber: room.roomNumber.trim(), floor: wholeFloor(room.floor) }),
    failure: lang('Failed to create room', 'Imeshindwa kuongeza chumba'),
    success: lang('Room created', 'Chumba kimeongezwa'),
    body: ({ fields }) => (
      <RoomFields
        fields={fields}
        required={lang('Room number and type are required', 'Namba na aina ya chumba vinahitajika')}
      />
    ),
  });
}

/**
 * Returns the outcome of the request so that the drawer can close after a deletion and stay open
 * otherwise.
 */
function deleteRoom(room: Room) {
  return runRequest({
    confirm: { message: lang(`Delete room ${room.roomNumber}?`, `Futa chumba ${room.roomNumber}?`), danger: true },
    request: () => hotelData.call('DELETE /hotel/rooms/:roomId', { params: room }),
    success: lang('Room deleted', 'Chumba kimefutwa'),
    failure: HOTEL_WORDS.failed(),
  });
}

/**
 * Turns the numeric floor into text for its field and missing notes into an empty string, which
 * submit can then trim without a check.
 */
const roomValues = ({ roomNumber, roomTypeId, floor, status, notes = '' }: Room) => ({
  roomNumber,
  roomTypeId,
  floor: String(floor),
  status,
  notes,
});

function RoomDrawer({ room, close }: { room: Room; close: () => void }) {
  // Both come from the room as it was opened. The title therefore does not follow the number being
  // typed, and the update goes to the same room even when its number changes.
  const { roomId, roomNumber } = room;
  const form = useForm({
    initial: roomValues(room),
    // Housekeeping may have cleaned the room since this was opened.
    record: editedRecord(rooms, 'roomId', room, roomValues),
    submit: (typed) =>
      updateRoom(roomId, {
        ...typed,
        roomNumber: typed.roomNumber.trim(),
        floor: typed.floor.trim(),
        notes: typed.notes.trim(),
      }),
    failure: HOTEL_WORDS.failed(),
    // Runs only after a save, so a failed one keeps the drawer and the typed changes.
    onSaved() {
      close();
      toast(lang('Room updated', 'Chumba kimesasishwa'));
    },
  });
  return (
    <FormDialog
      drawer
      form={form}
      title={roomName(roomNumber)}
      description={room.occupiedGuest}
      submitLabel={HOTEL_WORDS.saveChanges()}
    >
      <RoomFields fields={form.fields} required={lang('Room number is required', 'Namba ya chumba inahitajika')} />
      <TextAreaField label={WORDS.notes()} field={form.fields.notes} wide />
      <Stack gap="small">
        <Button onClick={() => void raiseTicket(roomId)}>
          {lang('+ Raise maintenance ticket', '+ Fungua tiketi ya matengenezo')}
        </Button>
        <Button onClick={() => void addTask(roomId)}>
          {lang('+ Create housekeeping task', '+ Ongeza kazi ya usafi')}
        </Button>
        <Button variant="danger" onClick={async () => (await deleteRoom(room)) && close()}>
          {lang('Delete room', 'Futa chumba')}
        </Button>
      </Stack>
    </FormDialog>
  );
}

export function openRoomDrawer(room: Room) {
  // The reload is not awaited, so the drawer opens at once with the room from the card. The
  // drawer's form is tied to the same `rooms` resource through editedRecord.
  void rooms.reload({ quietly: true });
  return openDialog((close) => <RoomDrawer room={room} close={close} />);
}
