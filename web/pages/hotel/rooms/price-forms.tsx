/*
 * Creates and edits room types and rate plans, and deletes rate plans. For both records a mapper
 * turns the stored data into plain field values, and the same mapper is handed to editedRecord.
 * Submit then tidies what was typed and updates or creates, depending on whether a stored record
 * was passed in. The room type form runs on openFormDialog, while the rate plan form is a
 * component of its own whose delete button needs the dialog's `close`.
 */
import type { RatePlan, RoomType } from '#contract/hotel/rooms.ts';
import { lang } from '#core/language.ts';
import { PictureField } from '#features/menu-catalogue/picture-field.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { hotelData, ratePlans, roomTypes } from '../hotel-data.ts';
import { createRatePlan, createRoomType, updateRatePlan, updateRoomType } from '../hotel-writes.ts';
import { RoomTypeField } from '../pickers.tsx';
import { HOTEL_WORDS } from '../terms.ts';

/**
 * Serves as the starting value, as the field's placeholder and as what is sent when the capacity
 * is left empty or zero, so the three stay in step.
 */
const USUAL_CAPACITY = 2;
/**
 * Goes through planValues just like a stored plan, and its type is that function's parameter type.
 * A field added to the form therefore needs a value here too.
 */
const USUAL_PLAN = {
  name: '',
  roomTypeId: '',
  weekdayRate: 150_000,
  weekendRate: 180_000,
  cancellationPolicy: '24h free',
};

/**
 * Takes a partial record so that a new form can start from nothing but a name. The amenities
 * become one editable line: `['Wi-Fi', 'TV']` is shown as "Wi-Fi, TV", which submit splits again.
 */
const roomTypeValues = (type: Partial<RoomType>) => ({
  code: type.code ?? '',
  name: type.name ?? '',
  capacity: type.capacity ?? USUAL_CAPACITY,
  baseRate: type.baseRate ?? 0,
  amenities: type.amenities?.join(', ') ?? '',
  imageUrl: type.imageUrl ?? '',
  description: type.description ?? '',
});

/**
 * Picks out only the editable fields, so the plan's id does not end up among the typed values.
 * `??` fills in for null and undefined alone, so a stored rate of 0 stays 0.
 */
const planValues = ({ name, roomTypeId, weekdayRate, weekendRate, cancellationPolicy }: typeof USUAL_PLAN) => ({
  name,
  roomTypeId,
  weekdayRate: weekdayRate ?? 0,
  weekendRate: weekendRate ?? 0,
  cancellationPolicy: cancellationPolicy ?? '',
});

/**
 * `name` prefills a new room type and is ignored when a stored one is given.
 */
export function openRoomTypeForm(stored?: RoomType, name = '') {
  const roomTypeId = stored?.roomTypeId;
  const required = lang('Code and name are required', 'Msimbo na jina vinahitajika');
  return openFormDialog({
    title: roomTypeId ? lang('Edit room type', 'Hariri aina ya chumba') : lang('New room type', 'Aina mpya ya chumba'),
    initial: roomTypeValues(stored ?? { name }),
    record: editedRecord(roomTypes, 'roomTypeId', stored, roomTypeValues),
    submit(typed) {
      // The tidied values come after the spread so that they replace the raw ones. Capacity uses
      // `||` because the field accepts 0, which is sent as 2. Amenities are split, trimmed and
      // freed of blanks: "Wi-Fi, , TV" is sent as `['Wi-Fi', 'TV']`, and an empty line as an empty
      // list.
      const sent = {
        ...typed,
        code: typed.code.trim(),
        name: typed.name.trim(),
        capacity: typed.capacity || USUAL_CAPACITY,
        amenities: typed.amenities
          .split(',')
          .map((amenity) => amenity.trim())
          .filter(Boolean),
      };
      return roomTypeId ? updateRoomType(roomTypeId, sent) : createRoomType(sent);
    },
    failure: lang('Failed to save room type', 'Imeshindwa kuhifadhi aina ya chumba'),
    success: lang('Room type saved', 'Aina ya chumba imehifadhiwa'),
    // The picture field gets the current form values, not the stored record, so it works with the
    // name and description as typed so far.
    body: ({ fields, values }) => (
      <>
        <TextField label={lang('Code', 'Msimbo')} field={fields.code} maxLength={20} required={required} />
        <TextField label={WORDS.name()} field={fields.name} maxLength={120} required={required} />
        <NumberField
          label={lang('Capacity', 'Idadi ya wageni')}
          field={fields.capacity}
          placeholder={String(USUAL_CAPACITY)}
          min={0}
          max={100}
          whole
        />
        <MoneyField label={lang('Base rate', 'Bei ya msingi')} field={fields.baseRate} />
        <TextField
          label={lang('Amenities', 'Huduma')}
          hint={lang('Separate them with commas.', 'Tenganisha kwa koma.')}
          field={fields.amenities}
          wide
        />
        <TextAreaField label={WORDS.description()} field={fields.description} rows={2} wide />
        <PictureField field={fields.imageUrl} entry={{ ...values, itemType: 'room' }} />
      </>
    ),
  });
}

function RatePlanDialog({ plan, close }: { plan: RatePlan | undefined; close: () => void }) {
  const required = lang('Name and room type are required', 'Jina na aina ya chumba vinahitajika');
  // The defaults feed only the starting values. `editedRecord` receives `plan` itself, which is
  // undefined for a new plan because there is no stored record to follow.
  const form = useForm({
    initial: planValues(plan ?? USUAL_PLAN),
    record: editedRecord(ratePlans, 'ratePlanId', plan, planValues),
    submit(typed) {
      const sent = { ...typed, name: typed.name.trim(), cancellationPolicy: typed.cancellationPolicy.trim() };
      return plan ? updateRatePlan(plan.ratePlanId, sent) : createRatePlan(sent);
    },
    failure: HOTEL_WORDS.failed(),
    // The form is given no success text, so closing the dialog and showing the message both happen
    // here, after a save. A failed save leaves the dialog open with what was typed.
    onSaved() {
      close();
      toast(lang('Rate plan saved', 'Mpango wa bei umehifadhiwa'));
    },
  });
  const { fields } = form;
  return (
    <FormDialog
      form={form}
      title={plan ? lang('Edit rate plan', 'Hariri mpango wa bei') : lang('New rate plan', 'Mpango mpya wa bei')}
      footer={
        plan && (
          <Button variant="danger" onClick={async () => (await deleteRatePlan(plan)) && close()}>
            {WORDS.delete()}
          </Button>
        )
      }
    >
      <TextField label={WORDS.name()} field={fields.name} maxLength={120} required={required} />
      <RoomTypeField field={fields.roomTypeId} required={required} />
      <MoneyField label={lang('Weekday rate', 'Bei ya siku za wiki')} field={fields.weekdayRate} />
      <MoneyField
        label={lang('Weekend rate', 'Bei ya wikendi')}
        hint={lang('Friday and Saturday nights', 'Usiku wa Ijumaa na Jumamosi')}
        field={fields.weekendRate}
      />
      <TextField label={lang('Cancellation policy', 'Sera ya kughairi')} field={fields.cancellationPolicy} wide />
    </FormDialog>
  );
}

export function openRatePlanForm(plan?: RatePlan) {
  return openDialog((close) => <RatePlanDialog plan={plan} close={close} />);
}

/**
 * The result matters to the dialog, which closes only when it is truthy; otherwise the form stays
 * open. The rate plan list calls this too and needs no such step.
 */
export function deleteRatePlan(plan: RatePlan) {
  return runRequest({
    confirm: { message: lang(`Delete rate plan ${plan.name}?`, `Futa mpango wa bei ${plan.name}?`), danger: true },
    // The whole plan is passed as the parameters, and its `ratePlanId` fills the placeholder of
    // the same name in the route.
    request: () => hotelData.call('DELETE /hotel/rate-plans/:ratePlanId', { params: plan }),
    success: lang('Rate plan deleted', 'Mpango wa bei umefutwa'),
    failure: HOTEL_WORDS.failed(),
  });
}
