import { lang } from '#core/language.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { bills } from '../bills/bill-book.ts';
import { CreditedDocumentField } from '../documents/credited-document.tsx';
import { openDocumentEditor } from '../documents/document-editor.tsx';
import { type DocumentForm, documentValues } from '../documents/document-values.ts';
import { purchaseSheet, SupplierField, SupplierNumberField } from '../purchases/purchase-fields.tsx';

function CreditHead({ form }: { form: DocumentForm }) {
  const { fields } = form;
  return (
    <>
      <SupplierField id="vc_vendorId" fields={fields} />
      <CreditedDocumentField
        id="vc_billId"
        form={form}
        documents={bills}
        label={lang('Credited Bill', 'Bili Inayopunguzwa')}
        noMatch={lang('No bills found', 'Hakuna bili iliyopatikana')}
      />
      <DateField id="vc_date" field={fields.issueDate} label={lang('Credit Date', 'Tarehe ya Krediti')} required />
      <SupplierNumberField id="vc_ref" field={fields.referenceNumber} label={lang('Credit #', 'Namba ya Krediti')} />
      <DocumentCurrencyFields prefix="vc" fields={fields} />
    </>
  );
}

export function openNewVendorCreditModal() {
  return openDocumentEditor({
    documentType: 'vendor_credit',
    id: 'newVendorCreditModal',
    prefix: 'vc',
    title: lang('New Supplier Credit', 'Krediti Mpya ya Msambazaji'),
    initial: documentValues(),
    sheet: purchaseSheet('vcLines'),
    Head: CreditHead,
    Foot: ({ form }) => <TextAreaField field={form.fields.notes} label={WORDS.reason()} rows={3} />,
    saveChoices: () => [
      {
        label: lang('Save Supplier Credit', 'Hifadhi Krediti'),
        success: () => lang('Supplier credit recorded.', 'Krediti ya msambazaji imerekodiwa.'),
      },
    ],
    // The credit belongs where the bill was booked.
    record: ({ linkedDocumentId }) => ({
      branchId: bills.data?.find(({ invoiceId }) => invoiceId === linkedDocumentId)?.branchId,
    }),
    failure: lang('Failed to save supplier credit.', 'Imeshindwa kuhifadhi krediti ya msambazaji.'),
  });
}
