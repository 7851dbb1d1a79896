/*
 * Draws the step of a new contract that asks for the buyer and the guarantor. The name field
 * suggests customers from the shared customer book, and a name that matches one links the contract
 * to that customer and fills in the contact details. Matching itself is done by matchBuyer; here
 * it is decided when its outcome is written to the form. Guarantor fields are plain text and take
 * no part in it.
 */
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { customers } from '../../customers/customer-book.ts';
import { type ContractValues, matchBuyer } from './contract-values.ts';

/**
 * The display name is the value as well as the label, because matchBuyer finds the customer by
 * name. The phone beneath it helps tell namesakes apart.
 */
async function customerNames() {
  return mapResult(await customers.load(), (book) =>
    book.map(({ displayName, phone }) => ({ value: displayName, label: displayName, sub: phone })),
  );
}

export function BuyerStage({ form }: { form: FormState<ContractValues> }) {
  const { fields } = form;
  const phone = WORDS.phone();
  const nationalId = lang('National ID (NIDA)', 'Kitambulisho (NIDA)');
  const address = WORDS.address();
  // A function, so that it reads the form and the book at the moment of the event. Until the book
  // has loaded it matches against an empty list, which finds nobody and leaves typed details as
  // they are.
  const matched = () => matchBuyer(form.values, customers.data ?? []);

  /** Not with each key: a slip in the name of a known buyer must not cost what was typed about them. */
  function settleBuyer() {
    const buyer = matched();
    // Written only when the link changes. If the same customer is matched again, a phone the user
    // has cleared on purpose stays empty; picking from the list, by contrast, applies the match in
    // any case.
    if (buyer.customerId !== form.values.customerId) form.set(buyer);
  }

  return (
    <>
      <FieldSet legend={lang('Buyer', 'Mnunuzi')} columns={3}>
        <SuggestField
          label={lang('Buyer’s name', 'Jina la mnunuzi')}
          placeholder={lang('Type, or pick a customer', 'Andika, au chagua mteja')}
          field={fields.customerName}
          load={customerNames}
          ofPeople
          onSelect={() => form.set(matched())}
          onSettled={settleBuyer}
        />
        <TextField label={phone} type="tel" field={fields.customerPhone} />
        <TextField label={nationalId} field={fields.customerNationalId} />
        <TextField label={WORDS.email()} type="email" field={fields.customerEmail} />
        <TextField label={lang('Occupation', 'Kazi')} field={fields.customerOccupation} />
        <TextField label={lang('Employer', 'Mwajiri')} field={fields.customerEmployer} />
        <TextField label={address} field={fields.customerAddress} wide />
      </FieldSet>
      <FieldSet legend={lang('Guarantor', 'Mdhamini')} columns={3}>
        <TextField label={lang('Guarantor’s name', 'Jina la mdhamini')} field={fields.guarantorName} />
        <TextField label={phone} type="tel" field={fields.guarantorPhone} />
        <TextField label={nationalId} field={fields.guarantorNationalId} />
        <TextField
          label={lang('Relationship to the buyer', 'Uhusiano na mnunuzi')}
          field={fields.guarantorRelationship}
        />
        <TextField label={address} field={fields.guarantorAddress} />
      </FieldSet>
    </>
  );
}
