/*
 * Opens the small form that changes a store customer's name, phone and active state. The customer
 * list offers it only for the store's own rows, since the change is sent to the store under the
 * row's id.
 */
import { typedPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { STORE_WORDS } from '../store-words.ts';
import { type CustomerRow, customers, sendCustomer } from './customer-data.ts';

/**
 * A customer without an active state starts as active, which agrees with the list, where only
 * false is marked inactive.
 */
const valuesOf = (customer: CustomerRow) => ({
  fullName: customer.name ?? '',
  phoneNumber: typedPhone(customer.phone),
  isActive: customer.isActive ?? true,
});

export function editCustomer(customer: CustomerRow) {
  return openFormDialog({
    title: lang('Edit Customer', 'Hariri Mteja'),
    size: 'small',
    initial: valuesOf(customer),
    record: editedRecord(customers, 'id', customer, valuesOf),
    // The form's field names match the body sendCustomer expects, so the values are passed on
    // unchanged.
    submit: (values) => sendCustomer(customer, values),
    success: lang('Customer saved', 'Mteja amehifadhiwa'),
    failure: lang('Failed to save customer', 'Imeshindwa kuhifadhi mteja'),
    body: ({ fields }) => (
      <>
        <TextField field={fields.fullName} label={WORDS.name()} maxLength={254} />
        <TextField field={fields.phoneNumber} label={WORDS.phone()} type="tel" />
        <SwitchField field={fields.isActive} label={STORE_WORDS.active()} />
      </>
    ),
  });
}
