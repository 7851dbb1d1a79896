import type { Customer } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { accountingApi } from '../accounting-api.ts';
import { customers } from './customer-book.ts';

/** Resolves with the new customer, for the picker that asked. */
export function openNewCustomerModal(displayName = ''): Promise<Customer | undefined> {
  return openFormDialog({
    id: 'newCustOverlay',
    title: lang('New Customer', 'Mteja Mpya'),
    submitLabel: lang('Save Customer', 'Hifadhi Mteja'),
    initial: {
      displayName,
      companyName: '',
      contactPerson: '',
      email: '',
      phone: '',
      tin: '',
      vrn: '',
      address: '',
      city: '',
      country: 'Tanzania',
    },
    async submit(values) {
      const result = await accountingApi.post<Customer & { customer?: Customer }>('/accounting/customers', {
        ...values,
        tenantId: tenantId(),
      });
      return mapResult(result, (reply): Customer => reply.customer ?? reply);
    },
    onSaved: () => customers.invalidate(),
    success: lang('Customer created.', 'Mteja ameongezwa.'),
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
        <TextField id="cust_email" field={fields.email} label={lang('Email', 'Barua pepe')} type="email" />
        <TextField id="cust_phone" field={fields.phone} label={lang('Phone', 'Simu')} type="tel" />
        <TextField id="cust_tin" field={fields.tin} label="TIN" />
        <TextField id="cust_vrn" field={fields.vrn} label="VRN" />
        <TextAreaField id="cust_address" field={fields.address} label={lang('Address', 'Anwani')} rows={2} />
        <TextField id="cust_city" field={fields.city} label={lang('City', 'Mji')} />
        <TextField id="cust_country" field={fields.country} label={lang('Country', 'Nchi')} />
      </>
    ),
  });
}
