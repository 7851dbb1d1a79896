/*
 * Opens the dialogs that log, edit, resolve and delete a guest's complaint. Logging and editing
 * share one set of fields and one conversion, so what is typed reaches the server in the same
 * shape from both. The form keeps plain strings, and an empty reservation id there stands for the
 * null of the record. Logging and resolving also note the event in the guest's activity, after the
 * save has gone through.
 */
import type { Complaint, ComplaintInput } from '#contract/hotel/guests.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { logActivity } from '../hand-offs.ts';
import { hotelData } from '../hotel-data.ts';
import { addGuestComplaint, resolveComplaint } from '../hotel-writes.ts';
import { GuestField } from '../pickers.tsx';
import { HOTEL_WORDS, severities } from '../terms.ts';

/**
 * The guest id is needed for the path and for the list of stays, though it is not part of the
 * body. The reservation id is narrowed to a string, as the select field has '' for None.
 */
type Values = ComplaintInput & { guestId: string; reservationId: string };

const SEVERITIES = ['low', 'medium', 'high'] as const;

/**
 * Picks the body's fields by name, which leaves the guest id out. A reservation id of '' becomes
 * null and the text loses its outer spaces, so '  Cold water ' is sent as 'Cold water'.
 */
const sent = ({ severity, reservationId, text }: Values): ComplaintInput => ({
  severity,
  reservationId: reservationId || null,
  text: text.trim(),
});

function ComplaintFields({ fields, values: { guestId } }: Pick<FormState<Values>, 'fields' | 'values'>) {
  // Runs again when the guest id changes, as that is its only dependency. With no guest chosen it
  // succeeds with an empty list and makes no request, since there is nobody to filter by.
  const stays = useResource(
    async () =>
      guestId ? hotelData.rows('GET /hotel/reservations', 'reservations', { query: { guestId } }) : succeed([]),
    [guestId],
  );
  // Until the stays have arrived the list is empty, and the field offers only None.
  const options = (stays.data ?? []).map((stay) => ({
    value: stay.reservationId,
    label: stay.code,
    aside: formatCalendarDate(stay.checkIn),
  }));
  return (
    <>
      <SelectField
        label={HOTEL_WORDS.severity()}
        field={fields.severity}
        options={SEVERITIES.map((value) => ({ value, label: severities.label(value) }))}
      />
      <SearchSelectField
        label={HOTEL_WORDS.reservation()}
        field={fields.reservationId}
        options={[{ value: '', label: lang('None', 'Hakuna') }, ...options]}
        madeFrom={stays}
      />
      <TextAreaField
        label={lang('Details', 'Maelezo')}
        field={fields.text}
        required={lang('Complaint details are required', 'Maelezo ya lalamiko yanahitajika')}
        wide
      />
    </>
  );
}

/**
 * Without a guest id the form shows a picker and demands a choice. With one, the picker is left
 * out and the given guest stands. The dialog's result is returned, because the guest drawer waits
 * for it before it closes.
 */
export function logComplaint(ofGuestId = '') {
  return openFormDialog<Values, unknown>({
    title: lang('Log complaint', 'Andika lalamiko'),
    initial: { guestId: ofGuestId, severity: 'low', reservationId: '', text: '' },
    submit: (values) => addGuestComplaint(values.guestId, sent(values)),
    failure: lang('Failed to file complaint', 'Imeshindwa kuandika lalamiko'),
    success: lang('Complaint logged', 'Lalamiko limeandikwa'),
    // Uses the submitted values and not the server's answer. A high complaint about a cold shower
    // is noted as 'Severity: high - Cold shower'.
    onSaved: (_, { guestId, severity, text }) =>
      logActivity(guestId, 'hotel-complaint', `Severity: ${severity} - ${text.trim()}`),
    // Choosing another guest clears the reservation, or the complaint could be sent with a stay
    // that belongs to the guest chosen before.
    body: ({ fields, values, set }) => (
      <>
        {!ofGuestId && (
          <GuestField
            field={fields.guestId}
            onChange={() => set({ reservationId: '' })}
            required={lang('Please select a guest', 'Tafadhali chagua mgeni')}
            wide
          />
        )}
        <ComplaintFields fields={fields} values={values} />
      </>
    ),
  });
}

/**
 * The way back from sent: a null reservation becomes '', which matches the None option.
 */
const complaintValues = ({ guestId, severity, reservationId, text }: Complaint) => ({
  guestId,
  severity,
  reservationId: reservationId ?? '',
  text,
});

const readComplaints = () => hotelData.rows('GET /hotel/complaints', 'complaints');

/**
 * There is no guest picker here, so a complaint stays with its guest. The same mapping makes the
 * first values and reads the record for editedRecord, which keeps both in the form's shape.
 */
export function editComplaint(complaint: Complaint) {
  return openFormDialog<Values, unknown>({
    title: lang('Edit complaint', 'Hariri lalamiko'),
    description: complaint.guestName,
    initial: complaintValues(complaint),
    record: editedRecord(readComplaints, 'complaintId', complaint, complaintValues),
    submit: (values) => hotelData.call('PUT /hotel/complaints/:complaintId', { params: complaint, body: sent(values) }),
    failure: HOTEL_WORDS.failed(),
    success: lang('Complaint updated', 'Lalamiko limesasishwa'),
    body: ({ fields, values }) => <ComplaintFields fields={fields} values={values} />,
  });
}

/**
 * The note is used twice, first for the request that resolves the complaint and then, once that is
 * saved, for the guest's activity.
 */
export function settleComplaint({ guestId, complaintId, text }: Complaint) {
  return openFormDialog({
    title: lang('Resolve complaint', 'Tatua lalamiko'),
    description: text,
    size: 'small',
    submitLabel: lang('Resolve', 'Tatua'),
    initial: { note: '' },
    submit: ({ note }) => resolveComplaint(guestId, complaintId, note),
    failure: lang('Failed to resolve complaint', 'Imeshindwa kutatua lalamiko'),
    success: lang('Complaint resolved', 'Lalamiko limetatuliwa'),
    onSaved: (_, { note }) => logActivity(guestId, 'complaint-resolved', `Hotel complaint resolved: ${note}`),
    body: ({ fields }) => (
      <TextAreaField label={lang('Resolution note', 'Jinsi lilivyotatuliwa')} field={fields.note} />
    ),
  });
}

export function deleteComplaint(complaint: Complaint) {
  return runRequest({
    confirm: { message: lang('Delete this complaint?', 'Futa lalamiko hili?'), danger: true },
    // Wrapped in a function so that nothing is deleted merely by building these options.
    request: () => hotelData.call('DELETE /hotel/complaints/:complaintId', { params: complaint }),
    success: lang('Complaint deleted', 'Lalamiko limefutwa'),
    failure: HOTEL_WORDS.failed(),
  });
}
