/*
 * Holds the guest form in its two uses, a dialog that registers a new guest and a profile that
 * edits one in place. Form fields hold only strings, so a record passes through valuesOf on its
 * way in and through sentGuest on its way out. Both lean on trimmedIdentity and mapDetails, which
 * keeps the two directions in step. After a save the guest is also handed to the CRM, and a new
 * guest may get a welcome message. The identity fields are exported for use in other forms.
 */
import { today } from '#contract/calendar-day.ts';
import type { Guest, GuestInput } from '#contract/hotel/guests.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { may } from '../frame/access.ts';
import { guests } from '../hotel-data.ts';
import { createGuest, crmSyncGuest, msgSendNotification, updateGuest } from '../hotel-writes.ts';
import { idDocuments } from '../terms.ts';

/**
 * Serves both as the starting values of a new guest and as the source of the Identity type, so a
 * field added here becomes part of that type too.
 */
export const BLANK_IDENTITY = { firstName: '', lastName: '', phone: '', email: '', idDocType: 'nida', idDocNumber: '' };

type Identity = typeof BLANK_IDENTITY;
/**
 * Every field a guest can have, each as text. A field added to GuestInput will not compile until
 * valuesOf fills it.
 */
type GuestValues = Record<keyof GuestInput, string>;

/** A server may give null for what was left empty. */
const trimmed = (text: string | null) => text?.trim() ?? '';

/**
 * The document type is passed on as it is, since it comes from a fixed list of options and not
 * from typing.
 */
export function trimmedIdentity({ firstName, lastName, phone, email, idDocType, idDocNumber }: Identity): Identity {
  return {
    firstName: trimmed(firstName),
    lastName: trimmed(lastName),
    phone: trimmed(phone),
    email: trimmed(email),
    idDocType,
    idDocNumber: trimmed(idDocNumber),
  };
}

/**
 * Names the eight optional details once for both directions. Reading a guest passes String, which
 * keeps the text. Sending passes a map that turns '' into null. The company ' Acme ' becomes
 * 'Acme' either way, but an empty one is '' in the form and null in the request.
 */
function mapDetails<Mapped>(guest: Partial<GuestInput>, map: (detail: string) => Mapped) {
  // A missing or null detail reaches the map as '', so the map need only deal with strings.
  const of = (field: keyof GuestInput) => map(guest[field]?.trim() ?? '');
  return {
    dateOfBirth: of('dateOfBirth'),
    gender: of('gender'),
    company: of('company'),
    occupation: of('occupation'),
    address: of('address'),
    emergencyContactName: of('emergencyContactName'),
    emergencyContactPhone: of('emergencyContactPhone'),
    notes: of('notes'),
  };
}

/**
 * TZ fills in only for a nationality that is null or absent. An empty string is kept as it is.
 */
function valuesOf(guest: Identity & Partial<GuestInput>): GuestValues {
  return { ...trimmedIdentity(guest), nationality: guest.nationality ?? 'TZ', ...mapDetails(guest, String) };
}

/**
 * Only the details turn from '' to null. An empty email or phone, or an empty nationality, is sent
 * as ''.
 */
function sentGuest(values: GuestValues): GuestInput {
  return {
    ...trimmedIdentity(values),
    nationality: values.nationality.trim(),
    ...mapDetails(values, (detail) => detail || null),
  };
}

interface IdentityFieldsProps {
  fields: Fields<Identity>;
  /** What to say of a missing first name, and of a missing last one. */
  required?: string | undefined;
  /**
   * Apart from the first, because the profile insists on a first name only, while registering asks
   * for both.
   */
  lastNameRequired?: string | undefined;
}

export function IdentityFields({ fields, required, lastNameRequired }: IdentityFieldsProps) {
  return (
    <>
      <TextField
        label={lang('First name', 'Jina la kwanza')}
        field={fields.firstName}
        maxLength={120}
        required={required}
      />
      <TextField
        label={lang('Last name', 'Jina la mwisho')}
        field={fields.lastName}
        maxLength={120}
        required={lastNameRequired}
      />
      <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
      <TextField label={WORDS.email()} type="email" field={fields.email} />
      <SelectField<string>
        label={lang('ID type', 'Aina ya kitambulisho')}
        field={fields.idDocType}
        options={idDocuments.options()}
      />
      <TextField label={lang('ID number', 'Namba ya kitambulisho')} field={fields.idDocNumber} />
    </>
  );
}

interface GuestFieldsProps extends Omit<IdentityFieldsProps, 'fields'> {
  fields: Fields<GuestValues>;
  disabled?: boolean;
}

/**
 * The two messages about names travel on in the rest props, so a prop added to IdentityFieldsProps
 * passes through here without a change.
 */
function GuestFields({ fields, disabled, ...names }: GuestFieldsProps) {
  // The dash lets the gender be left open. Its '' is sent as null by sentGuest.
  const genders = [
    { value: '', label: '—' },
    { value: 'female', label: lang('Female', 'Mwanamke') },
    { value: 'male', label: lang('Male', 'Mwanaume') },
  ];
  return (
    <>
      <FieldSet legend={lang('Identity and contact', 'Utambulisho na mawasiliano')} disabled={disabled}>
        <IdentityFields fields={fields} {...names} />
      </FieldSet>
      <FieldSet legend={lang('Personal details', 'Taarifa binafsi')} disabled={disabled}>
        <TextField label={lang('Nationality', 'Uraia')} field={fields.nationality} />
        <DateField label={lang('Date of birth', 'Tarehe ya kuzaliwa')} field={fields.dateOfBirth} max={today()} />
        <SelectField label={lang('Gender', 'Jinsia')} field={fields.gender} options={genders} />
        <TextField label={lang('Company', 'Kampuni')} field={fields.company} />
        <TextField label={lang('Occupation', 'Kazi')} field={fields.occupation} />
        <TextField label={WORDS.address()} field={fields.address} />
        <TextField label={lang('Emergency contact', 'Mtu wa dharura')} field={fields.emergencyContactName} />
        <TextField label={lang('Emergency phone', 'Simu ya dharura')} type="tel" field={fields.emergencyContactPhone} />
        <TextAreaField label={WORDS.notes()} field={fields.notes} rows={2} wide />
      </FieldSet>
    </>
  );
}

/**
 * The blank identity goes through valuesOf like a stored guest, so a new form starts with the
 * nationality TZ and every detail empty.
 */
export function registerGuest() {
  const bothNames = lang('First and last name are required', 'Jina la kwanza na la mwisho yanahitajika');
  return openFormDialog({
    title: lang('Register guest', 'Sajili mgeni'),
    size: 'large',
    initial: valuesOf(BLANK_IDENTITY),
    submit: (values) => createGuest(sentGuest(values)),
    failure: lang('Failed to save guest', 'Imeshindwa kuhifadhi mgeni'),
    success: lang('Guest registered', 'Mgeni amesajiliwa'),
    // Runs once the guest is stored. The sync and the message are not waited for, so neither holds
    // up the form. The message goes out only when there is a phone number and the save brought no
    // warning.
    onSaved(guest, _values, warning) {
      void crmSyncGuest(guest);
      // With a warning, it may be the number that has been corrected since.
      if (guest.phone && !warning)
        void msgSendNotification('sms', { phone: guest.phone }, 'hotel-welcome', { guestName: guest.firstName });
    },
    body: ({ fields }) => <GuestFields fields={fields} required={bothNames} lastNameRequired={bothNames} />,
  });
}

/**
 * Works inside the drawer and not as a dialog of its own, so it shows its own toast after a save.
 */
export function GuestProfile({ guest }: { guest: Guest }) {
  const form = useForm({
    initial: valuesOf(guest),
    record: editedRecord(guests, 'guestId', guest, valuesOf),
    // The id comes from the guest passed in, as the form values do not hold one.
    submit: (values) => updateGuest(guest.guestId, sentGuest(values)),
    failure: lang('Failed to update guest', 'Imeshindwa kusasisha mgeni'),
    // Syncs the record the server gave back and not the typed values.
    onSaved(saved) {
      toast(lang('Guest updated', 'Mgeni amesasishwa'));
      void crmSyncGuest(saved);
    },
  });
  // Without the right to write guests the same fields are shown disabled, and the footer is given
  // as null.
  const isReadOnly = !may('guests.write');
  return (
    <Form form={form} footer={isReadOnly ? null : undefined}>
      <GuestFields
        fields={form.fields}
        disabled={isReadOnly}
        required={lang('First name is required', 'Jina la kwanza linahitajika')}
      />
    </Form>
  );
}
