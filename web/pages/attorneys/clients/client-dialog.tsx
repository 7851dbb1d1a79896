/*
 * Opens the form that adds a client or edits an existing one. The record passes through two
 * matching steps: valuesOf unpacks it into form values, and bodyOf packs the values back into a
 * request body. The TIN, the address and the free notes share one stored notes text, so both steps
 * must treat it alike or saving would lose part of it. The CRM picker is filled from a separate
 * request and appears only to users with access to the CRM.
 */
import { readClientNotes, writeClientNotes } from '#contract/attorneys/client-notes.ts';
import type { ClientBody } from '#contract/attorneys/client-requests.ts';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import type { ListedContact } from '#contract/crm/people-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { rowsOf } from '#core/requests/list-reply.ts';
import { mapResult } from '#core/requests/request.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { clients, firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { entityKinds, kycStatuses } from '../labels/terms.ts';

/**
 * Turns a CRM contact into a picker option. A company name that differs from the person's only in
 * letter case is left out, so 'ABC' with 'abc' reads as one name. A contact with neither name is
 * labelled by its id.
 */
function contactOption(contact: ListedContact): Option {
  const person = shownName(contact.fullName || contact.displayName);
  const company = shownName(contact.companyName);
  // Either id field will do. A contact with neither gets an empty value, which crmContacts uses to
  // drop it.
  const value = contact.contactId || contact.id || '';
  const label = dotted(person, company.toLowerCase() !== person.toLowerCase() && company) || value;
  return { value, label, sub: contact.phoneNumber || contact.phone };
}

/**
 * Contacts without an id are filtered out, since choosing one would save an empty link.
 */
async function crmContacts() {
  return mapResult(await firm.call('GET /crm/contacts'), (reply) =>
    rowsOf(reply, 'contacts')
      .map(contactOption)
      .filter(({ value }) => value),
  );
}

/**
 * Gives the form's starting values, with blanks and defaults when there is no client yet. Its
 * return type is also the type bodyOf accepts, so a field added here must be handled there too.
 */
function valuesOf(client: FirmClient | undefined) {
  // The leftover notes have no input in the form. They are carried along as otherNotes just so
  // that bodyOf can write them back.
  const { tin, address, others } = readClientNotes(client?.notes);
  return {
    displayName: client?.displayName || client?.name || '',
    clientKind: client?.clientKind ?? 'person',
    contactPersonName: client?.contactPersonName ?? '',
    phone: client?.phone ?? '',
    email: client?.email ?? '',
    tin: tin || (client?.tin ?? ''),
    address,
    otherNotes: others,
    kycStatus: client?.kycStatus ?? 'unknown',
    portalEnabled: client?.portalEnabled ?? false,
    crmContactId: client?.crmContactId ?? '',
  };
}

/**
 * Picks out the values that need their own treatment. What remains in texts is the contact person,
 * phone, email and CRM contact id, which go through textsToSend together with the notes.
 */
function bodyOf(values: ReturnType<typeof valuesOf>, client: FirmClient | undefined): ClientBody {
  const { displayName, clientKind, kycStatus, portalEnabled, tin, address, otherNotes, ...texts } = values;
  // Who was changed to a person has no box in which to remove it. An old organisation may lack its kind.
  const wasOrg = !client || client.clientKind === 'org';
  // This clears the contact person for a new client, or one stored as 'org', that is saved as
  // another kind. A client stored without a kind opens as 'person' through valuesOf, but wasOrg is
  // false for it, so its contact person survives a save.
  if (clientKind !== 'org' && wasOrg) texts.contactPersonName = '';
  // Puts the TIN and address back into the notes text with the untouched notes. Neither is sent as
  // a key of its own.
  const notes = writeClientNotes({ tin, address, others: otherNotes });
  // The client id is added only when editing. Both cases use the same POST route, so the id is
  // what names the existing record.
  return {
    displayName: displayName.trim(),
    clientKind,
    kycStatus,
    portalEnabled,
    ...textsToSend({ ...texts, notes }, client),
    ...(client && { clientId: client.clientId }),
  };
}

/**
 * Called without a client, the dialog creates one; with a client, it edits that one.
 */
export function openClientDialog(client?: FirmClient) {
  return openFormDialog({
    title: client ? lang('Edit client', 'Hariri mteja') : lang('New Customer', 'Mteja Mpya'),
    drawer: true,
    columns: 1,
    initial: valuesOf(client),
    record: editedRecord(clients, 'clientId', client, valuesOf),
    submit: (values) => firm.call('POST /attorneys/clients', { body: bodyOf(values, client), updates: !!client }),
    success: lang('Customer saved', 'Mteja amehifadhiwa'),
    failure: firmFailure(),
    // Reading the kind from its field, not from the client, lets the contact person box come and
    // go as the user changes the kind.
    body: ({ fields }) => (
      <>
        <FieldSet legend={lang('Identity', 'Utambulisho')}>
          <TextField
            wide
            field={fields.displayName}
            label={lang('Customer name', 'Jina la mteja')}
            required={lang('Customer name is required.', 'Jina la mteja linahitajika.')}
          />
          <SelectField field={fields.clientKind} label={lang('Kind', 'Aina')} options={entityKinds.options()} />
          <SelectField field={fields.kycStatus} label="KYC" options={kycStatuses.options()} />
          <TextField
            field={fields.tin}
            label="TIN"
            placeholder={lang('TRA Tax Identification Number', 'Namba ya Mlipakodi ya TRA')}
          />
          {fields.clientKind.value === 'org' && (
            <TextField field={fields.contactPersonName} label={lang('Contact person', 'Mtu wa mawasiliano')} />
          )}
        </FieldSet>
        <FieldSet legend={lang('Contact', 'Mawasiliano')}>
          <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
          <TextField type="email" field={fields.email} label={WORDS.email()} />
          <TextField
            wide
            field={fields.address}
            label={WORDS.address()}
            placeholder={lang('Street address', 'Anwani ya mtaa')}
          />
        </FieldSet>
        <FieldSet legend={lang('Links', 'Viungo')} columns={1}>
          {hasAppAccess('crm') && (
            <PickerField
              field={fields.crmContactId}
              label={lang('CRM contact', 'Anwani ya CRM')}
              placeholder={lang('Search CRM contact (optional)…', 'Tafuta anwani ya CRM (si lazima)…')}
              load={crmContacts}
              ofPeople
            />
          )}
          <CheckboxField field={fields.portalEnabled} label={lang('Portal enabled', 'Portal ya mteja imewashwa')} />
        </FieldSet>
      </>
    ),
  });
}
