/*
 * Creates and edits customers through one dialog. A stored customer makes it an edit; without one
 * it creates. Values go from the customer into form texts, are tidied, and are sent as a PUT or a
 * POST. Either way the caller gets back a whole customer, put together from what was sent and what
 * the server replied. A save also invalidates the customer book, so lists and pickers do not keep
 * the old data.
 */
import type { Customer } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { withLeftDocuments } from '#features/suppliers/left-documents.ts';
import { givenTexts, tidyTexts } from '#features/suppliers/party-texts.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { accountingData } from '../accounting-api.ts';
import { partyStatuses } from '../parties/party-details.ts';
import { customers } from './customer-book.ts';

/**
 * Turns a full or partial customer into form values with no gaps. The country uses || where the
 * others use ??, so an empty stored country also becomes Tanzania, while an empty city stays
 * empty.
 */
function customerValues(from: Partial<Customer>) {
  return {
    displayName: from.displayName ?? '',
    companyName: from.companyName ?? '',
    contactPerson: from.contactPerson ?? '',
    email: from.email ?? '',
    phone: from.phone ?? '',
    tin: from.tin ?? '',
    vrn: from.vrn ?? '',
    address: from.address ?? '',
    city: from.city ?? '',
    country: from.country || 'Tanzania',
    status: from.status ?? 'active',
  };
}

/** A new customer is sent without the empty fields; an edit sends them, so that one can be cleared. */
async function saveCustomer(
  stored: Customer | undefined,
  values: ReturnType<typeof customerValues>,
): Promise<Result<Customer>> {
  const texts = tidyTexts(values);
  if (stored) {
    // The reply is used for leftTo alone. The other fields come from the stored customer with the
    // sent texts laid over it, so fields the form does not show are kept.
    const result = await accountingData.call('PUT /accounting/customers/:customerId', { params: stored, body: texts });
    return mapResult(result, (reply) => ({ ...stored, ...texts, leftTo: reply?.leftTo }));
  }
  // The display name is put back after the empty texts are dropped, so the key is in the body
  // whatever givenTexts does with it.
  const body = { ...givenTexts(texts), displayName: texts.displayName };
  const result = await accountingData.call('POST /accounting/customers', { body });
  return mapResult(result, (reply) => {
    // The reply may wrap the customer or be the customer itself, and the id may come as customerId
    // or id. Server values are spread last and win over what was typed.
    const saved = reply.customer ?? reply;
    return { ...body, ...saved, customerId: saved.customerId ?? saved.id ?? '' };
  });
}

/**
 * The two arguments do different jobs: stored decides between editing and creating, and start
 * merely fills the fields. A new customer can therefore open with a name already typed.
 */
function openCustomerDialog(stored: Customer | undefined, start: Partial<Customer>): Promise<Customer | undefined> {
  return openFormDialog({
    id: 'newCustOverlay',
    title: stored ? lang('Edit Customer', 'Hariri Mteja') : lang('New Customer', 'Mteja Mpya'),
    submitLabel: stored ? lang('Save Changes', 'Hifadhi Mabadiliko') : lang('Save Customer', 'Hifadhi Mteja'),
    initial: customerValues(start),
    record: editedRecord(customers, 'customerId', stored, customerValues),
    submit: (values) => saveCustomer(stored, values),
    onSaved: () => customers.invalidate(),
    // After an edit the message also takes in leftTo from the reply, through withLeftDocuments. A
    // new customer gets the plain text.
    success: (saved) =>
      stored
        ? withLeftDocuments(lang('Customer updated.', 'Mteja amesasishwa.'), saved, 'customer')
        : lang('Customer created.', 'Mteja ameongezwa.'),
    // The status can be changed on an existing customer only. A new one has no such field and
    // keeps the active status set by customerValues.
    body: ({ fields }) => (
      <>
        <TextField
          id="cust_displayName"
          field={fields.displayName}
          label={lang('Display Name', 'Jina')}
          required
          wide
        />
        <TextField id="cust_companyName" field={fields.companyName} label={lang('Company', 'Kampuni')} />
        <TextField id="cust_contactPerson" field={fields.contactPerson} label={lang('Contact Person', 'Mhusika')} />
        <TextField id="cust_email" field={fields.email} label={WORDS.email()} type="email" />
        <TextField id="cust_phone" field={fields.phone} label={WORDS.phone()} type="tel" />
        <TextField id="cust_tin" field={fields.tin} label="TIN" />
        <TextField id="cust_vrn" field={fields.vrn} label="VRN" />
        <TextAreaField id="cust_address" field={fields.address} label={WORDS.address()} rows={2} />
        <TextField id="cust_city" field={fields.city} label={lang('City', 'Mji')} />
        <TextField id="cust_country" field={fields.country} label={lang('Country', 'Nchi')} />
        {stored && <SelectField field={fields.status} label={WORDS.status()} options={partyStatuses()} />}
      </>
    ),
  });
}

/** Resolves with the new customer, for the picker that asked. */
export function openNewCustomerModal(displayName = ''): Promise<Customer | undefined> {
  return openCustomerDialog(undefined, { displayName });
}

/**
 * The customer is both the record to update and the source of the starting values.
 */
export function editCustomer(customer: Customer): Promise<Customer | undefined> {
  return openCustomerDialog(customer, customer);
}
