/*
 * Gives the forms for activities, bundles and card batches the same two contact fields and their
 * starting values.
 */
import type { Contact } from '#contract/solvane/plan.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';

/**
 * A missing name or phone becomes an empty string, as the text fields need one; without a record
 * both are empty.
 */
export const contactValues = (record: Contact = {}) => ({
  contactName: record.contactName ?? '',
  contactPhone: record.contactPhone ?? '',
});

export function ContactFields({ fields }: { fields: Fields<Required<Contact>> }) {
  return (
    <>
      <TextField field={fields.contactName} label={lang('Contact person', 'Mtu wa mawasiliano')} />
      <TextField field={fields.contactPhone} label={WORDS.phone()} type="tel" />
    </>
  );
}
