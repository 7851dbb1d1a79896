/*
 * Opens one drawer form that books a new appointment or edits a stored one; whether an appointment
 * is passed in decides which. The form starts from bookingValues, is shown by Particulars and
 * Links over the same form state, and goes back through bookingBody as a POST or a PATCH. While
 * editing, the stored record is read again through the calendar, because that is where
 * appointments are listed. Deleting runs beside the form with its own confirmation, and closes the
 * drawer when it succeeds.
 */
import { useState } from 'preact/hooks';
import type { Appointment } from '#contract/attorneys/appointment.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { today } from '#contract/calendar-day.ts';
import { DAY_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet, FormGrid } from '#ui/form/form-layout.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { keptTogether } from '../field-log/draft-rules.ts';
import { firm, matters } from '../firm-data.ts';
import { firmFailure, titleNeeded } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { appointmentStatuses, appointmentTypes } from '../labels/terms.ts';
import { ClientPicker, MatterPicker, ServiceTypePicker } from '../pickers/record-pickers.tsx';
import { ProceedingKindPicker } from '../pickers/term-pickers.tsx';
import { UsersPicker } from '../pickers/user-picker.tsx';
import { firmTasks, myTasks, taskStatuses } from '../tasks/task-data.ts';
import { bookingBody, type BookingValues, bookingValues } from './booking-values.ts';

/**
 * Reach of the second read on either side of the known start. An appointment moved further than 90
 * days falls outside the answer.
 */
const MOVED_WITHIN_MS = 90 * DAY_MS;

const modes = vocabulary({ in_person: ['In person', 'Ana kwa ana'], online: ['Online', 'Mtandaoni'] });

/**
 * Tasks from both lists, offered once each. The Map is keyed by taskId, so a task found in both
 * keeps its first place but takes the later copy, the one from myTasks. A list without data counts
 * as empty, and a task without a shown name is labelled by its id.
 */
const linkableTasks = joined([firmTasks, myTasks], () => {
  const byId = new Map([...(firmTasks.data ?? []), ...(myTasks.data ?? [])].map((task) => [task.taskId, task]));
  return [...byId.values()].map(({ taskId, title, status }) => ({
    value: taskId,
    label: shownName(title) || taskId,
    sub: taskStatuses.label(status),
  }));
});

/**
 * Status is offered on an edit alone, as a new booking starts as scheduled. Location is wide on a
 * new booking and gives up that width when the status field joins it.
 */
function Particulars({ form: { fields }, isEdit }: { form: FormState<BookingValues>; isEdit: boolean }) {
  return (
    <FormGrid>
      <TextField wide required={titleNeeded()} field={fields.title} label={lang('Title', 'Kichwa')} />
      <PickerField
        allowFreeText
        field={fields.type}
        nameField={fields.typedType}
        label={WORDS.type()}
        options={appointmentTypes.options()}
      />
      <SelectField field={fields.meetingMode} label={lang('Meeting mode', 'Njia ya kikao')} options={modes.options()} />
      <DateTimeField required field={fields.startsAt} label={lang('Starts', 'Inaanza')} />
      <DateTimeField field={fields.endsAt} label={lang('Ends', 'Inaisha')} />
      <TextField wide={!isEdit} field={fields.location} label={lang('Location', 'Mahali')} />
      {isEdit && <SelectField field={fields.status} label={WORDS.status()} options={appointmentStatuses.options()} />}
      <UsersPicker
        wide
        field={fields.assignedUserIds}
        label={lang('Assigned to', 'Wahusika')}
        hint={lang('Left empty, it is booked for you.', 'Ukiacha wazi, inawekwa kwa ajili yako.')}
      />
    </FormGrid>
  );
}

/**
 * Picking a case fills in its client and service through applyMatter. Changing the client goes the
 * other way: keptTogether gets the new client, the current values and the loaded matters, and the
 * fields it returns are set in one step. The attendance tick is shown while a client is chosen,
 * which matches bookingBody, where clientAttends is sent under the same condition.
 */
function Links({ form }: { form: FormState<BookingValues> }) {
  const { fields, set } = form;
  // Built in a useState initialiser so that one filler lives as long as the form; a new one on
  // every render would start again from the values of that moment. A stored service is handed over
  // as already filled when the booking has a case, and otherwise counts as the person's own
  // choice.
  const [fillService] = useState(() =>
    createFillIn<string>({ filled: fields.matterId.value ? fields.serviceTypeId.value : undefined }),
  );

  // Same starting rule as for the service, but overTyped is set for the client alone.
  const [fillClient] = useState(() =>
    createFillIn<string>({ filled: fields.matterId.value ? fields.clientId.value : undefined, overTyped: true }),
  );

  // A case without a client or service yields empty strings, so the fillers get a string in either
  // case.
  function applyMatter({ clientId = '', serviceTypeId = '' }: Matter) {
    fillClient(fields.clientId, clientId);
    fillService(fields.serviceTypeId, serviceTypeId);
  }

  return (
    <FieldSet legend={lang('What it is about', 'Inahusu nini')}>
      <MatterPicker field={fields.matterId} label={lang('Case', 'Shauri')} onSelect={applyMatter} />
      <ClientPicker
        field={fields.clientId}
        label={lang('Client', 'Mteja')}
        onChange={(clientId) => set(keptTogether({ clientId }, form.values, matters.data))}
      />
      {fields.clientId.value && (
        <CheckboxField wide field={fields.clientAttends} label={lang('The client attends', 'Mteja atahudhuria')} />
      )}
      <ServiceTypePicker field={fields.serviceTypeId} label={lang('Service', 'Huduma')} />
      <ProceedingKindPicker
        field={fields.proceedingKind}
        label={lang('Proceeding', 'Kikao')}
        placeholder={lang('Type of proceeding (optional)', 'Aina ya kikao (si lazima)')}
      />
      <PickerField
        wide
        field={fields.taskId}
        label={lang('Task', 'Kazi')}
        placeholder={lang('Search a task (optional)…', 'Tafuta kazi (si lazima)…')}
        options={linkableTasks}
        valueLabel={lang('Task', 'Kazi')}
      />
      <TextAreaField wide rows={2} field={fields.purpose} label={lang('Purpose', 'Madhumuni')} />
      <RowsField
        wide
        field={fields.agenda}
        minRows={1}
        newRow={() => ({ line: '' })}
        addLabel={lang('Add agenda item', 'Ongeza ajenda')}
        columns={[
          {
            header: lang('Agenda', 'Ajenda'),
            // The field has no label of its own, so aria-label names it for screen readers.
            cell: ({ line }) => <TextField field={line} aria-label={lang('Agenda item', 'Kipengele cha ajenda')} />,
          },
        ]}
      />
    </FieldSet>
  );
}

/**
 * Resolves to runRequest's outcome. The footer button closes the drawer on a truthy outcome, so
 * otherwise the form stays open with its values.
 */
function deleteAppointment({ appointmentId }: Appointment) {
  const message = lang(
    "Delete this appointment? It leaves everyone's Bookings and they are told it is off.",
    'Futa miadi hii? Itaondoka kwenye Ratiba za wote na wataarifiwa kuwa imefutwa.',
  );
  return runRequest({
    confirm: { message, danger: true },
    request: () => firm.call('DELETE /attorneys/appointments/:appointmentId', { params: { appointmentId } }),
    success: lang('Appointment deleted', 'Miadi imefutwa'),
    failure: firmFailure(),
  });
}

interface Opening {
  appointment?: Appointment | undefined;
  /** For a new booking: today unless said. */
  day?: string | undefined;
}

/** Only the calendar lists appointments, and a colleague may have moved this one. */
async function readAround(startsAt = ''): Promise<Result<Appointment[]>> {
  // The window is centred on the start the dialog was opened with, not on now. A start of
  // 2026-06-01T06:00Z asks for 2026-03-03T06:00Z to 2026-08-30T06:00Z. The start must be a
  // readable date, since toISOString throws on an invalid one.
  const at = Date.parse(startsAt);
  const query = {
    from: new Date(at - MOVED_WITHIN_MS).toISOString(),
    to: new Date(at + MOVED_WITHIN_MS).toISOString(),
  };
  // Unwraps the list from a successful answer; an answer without appointments becomes an empty
  // list.
  return mapResult(await firm.call('GET /attorneys/calendar', { query }), ({ appointments = [] }) => appointments);
}

function BookingDialog({ appointment, day = today(), close }: Opening & { close: () => void }) {
  // The record read again goes through the same conversion as the initial values, so both have the
  // same shape and can be compared field by field.
  const valuesOf = (stored: Appointment) => bookingValues(stored, day);
  // The start and end are named as a pair under together, since the end has meaning only beside
  // its start.
  const form = useForm({
    initial: bookingValues(appointment, day),
    record: editedRecord(() => readAround(appointment?.startsAt), 'appointmentId', appointment, valuesOf, {
      together: ['startsAt', 'endsAt'],
    }),
    // Both values are day-and-time text such as 2026-01-05T14:30, which sorts as text in time
    // order. With that start, an end of 2026-01-05T09:00 is refused because 09 sorts before 14. An
    // empty end passes, and so does an end equal to the start.
    validate: ({ startsAt, endsAt }) => ({
      endsAt:
        endsAt !== '' &&
        endsAt < startsAt &&
        lang('The end time is before the start time.', 'Muda wa kuisha uko kabla ya muda wa kuanza.'),
    }),
    submit(values) {
      // The edit flag must agree with the choice of call below: it decides whether emptied links
      // are sent or left out.
      const body = bookingBody(values, appointment !== undefined);
      return appointment
        ? firm.call('PATCH /attorneys/appointments/:appointmentId', { params: appointment, body })
        : firm.call('POST /attorneys/appointments', { body });
    },
    onSaved() {
      toast(
        appointment ? lang('Appointment updated', 'Miadi imesasishwa') : lang('Appointment booked', 'Miadi imewekwa'),
      );
      close();
    },
    failure: firmFailure(),
  });
  return (
    <FormDialog
      drawer
      size="large"
      columns={1}
      form={form}
      title={appointment ? lang('Edit appointment', 'Hariri miadi') : lang('New appointment', 'Miadi mpya')}
      footer={
        appointment && (
          <Button variant="danger" onClick={async () => (await deleteAppointment(appointment)) && close()}>
            {WORDS.delete()}
          </Button>
        )
      }
    >
      <Particulars form={form} isEdit={appointment !== undefined} />
      <Links form={form} />
    </FormDialog>
  );
}

/**
 * Without an argument this opens a new booking for today. A day passed as undefined does the same,
 * because the default in BookingDialog applies to undefined as well.
 */
export function openBookingDialog(opening: Opening = {}) {
  return openDialog((close) => <BookingDialog {...opening} close={close} />);
}
