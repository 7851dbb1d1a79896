/*
 * Holds the forms for adding and editing a guest, and a direct correction of name and phone. A
 * stored guest becomes form values through valuesOf, and values become a request through inputOf,
 * which editOf extends with what an update adds. Both dialogs share their field groups and differ
 * in the ticket and payment parts. In the edit dialog, status and the paid-in-full tick state one
 * fact twice and are kept in step.
 */
import { nameKey } from '#contract/name-key.ts';
import { formatPhone, normalizePhone, typedPhone } from '#contract/phone-number.ts';
import type { GuestInput } from '#contract/solvane/event-requests.ts';
import type { FamilyEvent } from '#contract/solvane/event.ts';
import { DEFAULT_GROUP, type Guest, PAYMENT_STATUSES } from '#contract/solvane/guest.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { eventData, signed, withWorkspace, type Workspace } from '../event-data.ts';
import { EVENT_WORDS, groupOptions, guestStatuses, savedWithNotice } from '../words.ts';
import { groupChoice } from './guest-filters.ts';

/**
 * Takes a partial guest, so it also gives the blank form. A pledge of 0 becomes null and leaves
 * the field empty; inputOf turns null back into 0. Both message ticks start off, so opening and
 * saving a record does not ask for an SMS.
 */
function valuesOf(guest: Partial<Guest>) {
  return {
    fullName: guest.fullName ?? '',
    phone: typedPhone(guest.phone),
    email: guest.email ?? '',
    pledgeAmountTzs: guest.pledgeAmountTzs || null,
    guestGroup: guest.guestGroup || DEFAULT_GROUP,
    ticketType: guest.ticketType ?? 'single',
    companionName: guest.companionName ?? '',
    companionPhone: typedPhone(guest.companionPhone),
    notes: guest.notes ?? '',
    paymentStatus: guest.paymentStatus ?? 'unpaid',
    markedPaidFull: guest.markedPaidFull ?? false,
    notifyGuest: false,
    welcomeGuest: false,
  };
}

/**
 * Follows valuesOf, so a field added there reaches the form's type by itself. It is not sent until
 * inputOf or editOf lists it too.
 */
type Values = ReturnType<typeof valuesOf>;

/**
 * Typed notes are sent as they are. Cleared notes go as an empty string if some were stored, and
 * as undefined if there were none. The other texts are trimmed.
 */
function inputOf(values: Values, storedNotes?: string): GuestInput {
  return {
    fullName: values.fullName.trim(),
    phone: values.phone.trim(),
    email: values.email.trim(),
    pledgeAmountTzs: values.pledgeAmountTzs ?? 0,
    // Left out, the stored notes would stay.
    notes: values.notes || (storedNotes ? '' : undefined),
    guestGroup: values.guestGroup,
    companionName: values.companionName.trim(),
    companionPhone: values.companionPhone.trim(),
    notifyGuest: values.notifyGuest,
  };
}

/** The whole record as its form sends it. */
const editOf = (values: Values, storedNotes: string | undefined) => ({
  ...inputOf(values, storedNotes),
  paymentStatus: values.paymentStatus,
  markedPaidFull: values.markedPaidFull || values.paymentStatus === 'paid',
  welcomeGuest: values.welcomeGuest,
});

/**
 * Sends the full set of edit fields with just the name and phone replaced, rebuilt from the guest
 * as given. An outdated guest would therefore write its old values back. Its own notes serve as
 * the stored ones, and both message flags stay false.
 */
export const correctGuest = (params: Workspace['params'], guest: Guest, correct: Pick<Guest, 'fullName' | 'phone'>) =>
  eventData.call('PUT /solvane/events/:eventId/guests/:guestId', {
    params: { ...params, guestId: guest.id },
    body: signed(editOf(valuesOf({ ...guest, ...correct }), guest.notes)),
  });

interface PersonFieldsProps {
  fields: Fields<Values>;
  event: FamilyEvent;
  /** The guests who are listed already. */
  others: readonly Guest[];
}

/**
 * Warns of likely duplicates while typing. These are hints and do not stop a save, since two
 * guests may share a name or a phone.
 */
function PersonFields({ fields, event, others }: PersonFieldsProps) {
  // Compared in normalised form, so a number typed in the local way can match a stored one.
  const typedNumber = normalizePhone(fields.phone.value);
  const typedName = nameKey(fields.fullName.value);
  // The first test keeps guests without a phone from matching a field that is still empty.
  const owner = others.find(({ phone }) => phone && phone === typedNumber);
  const namesake = others.find(({ fullName }) => nameKey(fullName) === typedName);
  return (
    <>
      <TextField
        id="gName"
        field={fields.fullName}
        label={lang('Full name', 'Jina kamili')}
        required={lang('Enter full name', 'Andika jina kamili')}
        hint={namesake && dotted(lang('Already on the list', 'Yupo tayari kwenye orodha'), formatPhone(namesake.phone))}
        wide
      />
      <TextField
        id="gPhone"
        field={fields.phone}
        label={WORDS.phone()}
        type="tel"
        placeholder="07XXXXXXXX"
        hint={owner && lang(`${owner.fullName} has this number`, `Namba hii ni ya ${owner.fullName}`)}
      />
      <TextField id="gEmail" field={fields.email} label={WORDS.email()} type="email" />
      <SelectField id="gGroup" field={fields.guestGroup} label={EVENT_WORDS.group()} options={groupOptions(event)} />
      <MoneyField id="gPledge" field={fields.pledgeAmountTzs} nullable label={lang('Pledge', 'Ahadi')} />
    </>
  );
}

/**
 * The add dialog shows these for a double ticket; the edit dialog shows them whatever the ticket.
 */
function CompanionFields({ fields }: { fields: Fields<Values> }) {
  return (
    <>
      <TextField id="gCompName" field={fields.companionName} label={lang('Companion', 'Mwenza')} />
      <TextField
        id="gCompPhone"
        field={fields.companionPhone}
        label={lang("Companion's number", 'Namba ya mwenza')}
        type="tel"
      />
    </>
  );
}

function ClosingFields({ fields }: { fields: Fields<Values> }) {
  return (
    <>
      <TextAreaField id="gNotes" field={fields.notes} label={WORDS.notes()} rows={2} wide />
      <CheckboxField
        id="gNotify"
        field={fields.notifyGuest}
        label={lang('Tell the guest by SMS', 'Mjulishe mwalikwa kwa SMS')}
      />
    </>
  );
}

/**
 * Starts in the group that the list is narrowed to. With no such choice, valuesOf falls back to
 * the default group. The choice is peeked at, which reads the signal without subscribing to it.
 */
export const showAddGuest = withWorkspace(({ event, params, guests }) =>
  openFormDialog({
    title: lang('Add guest', 'Ongeza mwalikwa'),
    initial: valuesOf({ guestGroup: groupChoice.peek() }),
    // No stored notes are passed to inputOf, so blank notes are left out. The ticket type is added
    // here because inputOf, shared with the edit form, does not carry it.
    submit: (values) =>
      eventData.call('POST /solvane/events/:eventId/guests', {
        params,
        body: signed({
          ...inputOf(values),
          // One typed before the ticket was changed to a single one is no longer shown.
          ...(values.ticketType === 'single' && { companionName: '', companionPhone: '' }),
          ticketType: values.ticketType,
        }),
      }),
    success: (saved) => savedWithNotice(saved),
    // Rendered from the current values, so the companion fields come and go as the ticket is
    // switched.
    body: ({ fields, values }) => (
      <>
        <PersonFields fields={fields} event={event} others={guests} />
        <SelectField
          field={fields.ticketType}
          label={lang('Ticket', 'Tiketi')}
          options={[
            { value: 'single', label: lang('Single: one person', 'Single: mtu mmoja') },
            { value: 'double', label: lang('Double: with a companion', 'Double: na mwenza') },
          ]}
          wide
        />
        {values.ticketType === 'double' && <CompanionFields fields={fields} />}
        <ClosingFields fields={fields} />
      </>
    ),
  }),
);

/**
 * Takes an id and looks the guest up in the workspace, so the form starts from the listed record.
 * An id that is no longer there opens nothing.
 */
export const showEditGuest = withWorkspace(({ event, params, guests, guestsById }, guestId: string) => {
  const guest = guestsById.get(guestId);
  if (!guest) return undefined;
  // Without this, the guest's own name and number would be reported as duplicates.
  const others = guests.filter(({ id }) => id !== guestId);
  // Payments decide the status. All that is left to choose is whether the guest has finished.
  const unfinished = guest.paymentStatus === 'paid' ? 'unpaid' : (guest.paymentStatus ?? 'unpaid');
  // Leaves the finished state and one unfinished state. A guest on "partial" can choose between
  // partial and paid; one already paid gets unpaid and paid, since the earlier state is not known
  // here.
  const statuses = PAYMENT_STATUSES.filter((status) => status === 'paid' || status === unfinished);
  return openFormDialog({
    title: lang('Edit guest', 'Hariri mwalikwa'),
    initial: valuesOf(guest),
    record: editedRecord(
      () => eventData.rows('GET /solvane/events/:eventId/guests', 'guests', { params }),
      'id',
      guest,
      valuesOf,
      { together: ['paymentStatus', 'markedPaidFull'] },
    ),
    // Whether cleared notes must be sent as empty is judged by the stored record handed to submit,
    // not by the guest captured when the dialog opened.
    submit: (values, stored) =>
      eventData.call('PUT /solvane/events/:eventId/guests/:guestId', {
        params: { ...params, guestId },
        body: signed(editOf(values, stored.notes)),
      }),
    success: (saved) => savedWithNotice(saved),
    // Status and tick set each other. Were the tick removed while the status stayed "paid", editOf
    // would still send the guest as paid in full. Unticking therefore returns the status to the
    // unfinished one. The welcome SMS is offered just for a guest who had no number when the form
    // opened.
    body: ({ fields, set }) => (
      <>
        <PersonFields fields={fields} event={event} others={others} />
        <SelectField
          id="gStatus"
          field={fields.paymentStatus}
          label={WORDS.status()}
          options={statuses.map((value) => ({ value, label: guestStatuses.label(value) }))}
          onChange={(status) => set({ markedPaidFull: status === 'paid' })}
        />
        <CheckboxField
          id="gFull"
          field={fields.markedPaidFull}
          label={lang('Has paid in full', 'Amemaliza kulipa')}
          onChange={(isFull) => set({ paymentStatus: isFull ? 'paid' : unfinished })}
        />
        <CompanionFields fields={fields} />
        <ClosingFields fields={fields} />
        {!guest.phone && (
          <CheckboxField
            id="gWelcome"
            field={fields.welcomeGuest}
            label={lang('Send a welcome SMS', 'Tuma SMS ya kumkaribisha')}
          />
        )}
      </>
    ),
  });
});
