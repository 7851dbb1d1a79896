/*
 * Opens the form for recording a customer's deposit and saves it as an accounting document. The
 * values start from `initial`, pass `validate` and are sent by `submit`. After a successful save
 * the chosen account is remembered, and the next form starts with it.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { lastPayAccount } from '#features/financial-data/last-pay-account.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { DepositAccountField } from '../cash-accounts/payment-source-fields.tsx';
import { CustomerField } from '../customers/customer-field.tsx';
import { createDocument } from '../documents/document-changes.ts';

export function openNewAdvanceModal() {
  return openFormDialog({
    id: 'newAdvanceModal',
    title: lang('Record Advance', 'Rekodi Malipo ya Awali'),
    submitLabel: lang('Save Advance', 'Hifadhi Malipo ya Awali'),
    initial: {
      customerId: '',
      customerName: '',
      issueDate: today(),
      totalAmount: 0,
      paymentMethod: lastPayAccount.in.read() ?? '',
      subject: '',
      notes: '',
    },
    // Written as "not above zero" so that NaN is refused too, since NaN compares false with
    // everything. The starting value 0 is refused and 0.01 passes.
    validate: ({ totalAmount }) => ({
      totalAmount: !(totalAmount > 0) && lang('Enter a valid amount.', 'Weka kiasi sahihi.'),
    }),
    // The form's values are sent under their own names, so renaming a key in `initial` changes the
    // request. The type is added last and marks the document as an advance.
    submit: (values) => createDocument({ ...values, documentType: 'customer_advance' }),
    // Runs after the save, so a form that is abandoned or fails leaves the remembered account
    // alone.
    onSaved: (_advance, { paymentMethod }) => lastPayAccount.in.write(paymentMethod),
    success: ({ referenceNumber }) =>
      lang(`Advance ${referenceNumber} recorded.`, `Malipo ya awali ${referenceNumber} yamerekodiwa.`),
    failure: lang('Could not record this advance.', 'Imeshindwa kurekodi malipo haya ya awali.'),
    // `CustomerField` receives the whole set of fields, whereas the other inputs are bound to one
    // each; `customerId` and `customerName` have no input of their own here.
    body: ({ fields }) => (
      <>
        <CustomerField fields={fields} />
        <DateField field={fields.issueDate} label={lang('Date Received', 'Tarehe ya Kupokea')} required />
        <MoneyField field={fields.totalAmount} label={WORDS.amount()} required />
        <DepositAccountField field={fields.paymentMethod} label={lang('Deposit To', 'Weka Kwenye')} />
        <TextField
          field={fields.subject}
          label={lang('What it is for', 'Ni kwa ajili ya nini')}
          hint={lang('Becomes the line of the invoice.', 'Huwa mstari wa ankara.')}
          wide
        />
        <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} />
      </>
    ),
  });
}
