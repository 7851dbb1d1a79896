/*
 * Turns the invoice editor into a form for a sale that is paid on the spot. The setup from
 * invoiceEditor is spread first and then partly replaced, so whatever is not named here behaves as
 * it does for an invoice. Saving takes two steps: the invoice is stored, then payInFull books its
 * payment.
 */
import type { AccountingDocument, PaymentInput } from '#contract/accounting/document.ts';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { succeed } from '#core/requests/request.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { lastPayAccount } from '#features/financial-data/last-pay-account.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { DepositAccountField } from '../cash-accounts/payment-source-fields.tsx';
import { CustomerField } from '../customers/customer-field.tsx';
import { payDocument } from '../documents/document-changes.ts';
import { openDocumentEditor } from '../documents/document-editor.tsx';
import { MoreOptions, SalesPersonField } from '../documents/editor-fields.tsx';
import { invoiceEditor } from '../invoices/invoice-editor.tsx';

async function payInFull(sale: AccountingDocument, paymentMethod: string) {
  // A sale with nothing left to pay, such as one with a total of zero, succeeds without a payment
  // being sent.
  if (sale.outstandingAmount <= 0) return succeed(sale);
  // The amount comes from the sale passed in, not from the form: with 50,000 outstanding on a sale
  // issued on 3 March, the payment is 50,000 dated 3 March.
  const payment: PaymentInput = { paidAmount: sale.outstandingAmount, paymentMethod, paymentDate: sale.issueDate };
  const result = await payDocument(sale.invoiceId, payment);
  // Remembered only after the payment went through, so a failed one does not change the account
  // that the next receipt starts with.
  if (result.ok) lastPayAccount.in.write(paymentMethod);
  return result;
}

/** A sale paid on the spot: an invoice and its payment in one step. */
export function openNewSalesReceiptModal() {
  // The invoice's own record is taken out of the spread so that the replacement below can still
  // call it.
  const { record, ...invoice } = invoiceEditor(undefined, {
    customerName: lang(...WALK_IN),
    depositTo: lastPayAccount.in.read() ?? '',
  });

  // Order matters here: the keys after the spread win, and those set to undefined switch off what
  // the invoice editor would have supplied.
  return openDocumentEditor({
    ...invoice,
    id: 'newSalesReceiptModal',
    title: lang('New Sales Receipt', 'Risiti Mpya ya Mauzo'),
    defaults: undefined,
    Head: ({ form: { fields } }) => (
      <>
        <CustomerField fields={fields} />
        <DateField field={fields.issueDate} label={WORDS.date()} required />
        <DepositAccountField field={fields.depositTo} label={lang('Deposit To', 'Weka Kwenye')} />
      </>
    ),
    More: ({ form }) => (
      <MoreOptions>
        <DocumentCurrencyFields prefix="inv" fields={form.fields} />
        <SalesPersonField form={form} prefix="inv" />
      </MoreOptions>
    ),
    footerNote: undefined,
    saveChoices: () => [
      {
        label: lang('Save Receipt', 'Hifadhi Risiti'),
        status: 'sent',
        success({ referenceNumber, totalAmount, currencyCode }) {
          const total = formatMoney(totalAmount, currencyCode);
          return lang(
            `Sales receipt ${referenceNumber} saved: ${total}.`,
            `Risiti ya mauzo ${referenceNumber} imehifadhiwa: ${total}.`,
          );
        },
      },
    ],
    // The due date is written last and so overrides any that record returned, making the sale due
    // on the day it is issued. If there is no record, the spread adds nothing.
    record: (values) => ({ ...record?.(values), dueDate: values.issueDate }),
    // By now the invoice exists, so a failure here cannot be told as a failed save. The text of
    // partlySaved covers that case.
    alsoSave: (sale, { depositTo }) => payInFull(sale, depositTo),
    partlySaved: ({ referenceNumber }) =>
      lang(
        `${referenceNumber} is saved, but its payment is not confirmed.`,
        `${referenceNumber} imehifadhiwa, lakini malipo yake hayajathibitishwa.`,
      ),
    failure: lang('Failed to save sales receipt.', 'Imeshindwa kuhifadhi risiti ya mauzo.'),
  });
}
