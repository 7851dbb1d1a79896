/*
 * Defines the values of a supplier form and lays out their fields. `supplierValues` makes the
 * starting values from whatever part of a record is known, and `SupplierFields` binds one input to
 * each of them.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';

/**
 * Absent fields become empty strings, so each input has a text from the start. Ids and status are
 * left behind: a caller that needs them must add them itself, as `normalize` does in the quick
 * dialog.
 */
export function supplierValues(supplier: Partial<Vendor>) {
  const { displayName = '', contactPerson = '', email = '', phone = '', tin = '', vrn = '' } = supplier;
  const { companyName = '', address = '', city = '', country = '' } = supplier;
  return { displayName, companyName, contactPerson, email, phone, tin, vrn, address, city, country };
}

/**
 * Taken from the function, so a field added there is at once part of the form's type.
 */
export type SupplierValues = ReturnType<typeof supplierValues>;

export function SupplierFields({ fields }: { fields: Fields<SupplierValues> }) {
  return (
    <>
      <TextField
        field={fields.displayName}
        label={lang('Supplier name', 'Jina la msambazaji')}
        required={lang('Display name is required.', 'Jina linahitajika.')}
        wide
      />
      <TextField field={fields.companyName} label={lang('Company', 'Kampuni')} />
      <TextField field={fields.contactPerson} label={lang('Contact Person', 'Mhusika')} />
      <TextField field={fields.email} type="email" label={WORDS.email()} />
      <TextField field={fields.phone} type="tel" label={WORDS.phone()} />
      <TextField field={fields.tin} label="TIN" />
      <TextField field={fields.vrn} label="VRN" />
      <TextAreaField field={fields.address} rows={2} label={WORDS.address()} />
      <TextField field={fields.city} label={lang('City', 'Mji')} />
      <TextField field={fields.country} label={lang('Country', 'Nchi')} />
    </>
  );
}
