import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { fetchItemsOf } from '#features/item-catalogue/catalogue.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import { editCurrent, findInvoiceFrom, updateDocument } from '../documents/document-changes.ts';
import { documentValues } from '../documents/document-values.ts';
import { openNewInvoiceModal } from '../invoices/invoice-editor.tsx';
import { valuesFromQuotation } from '../invoices/order-reference-field.tsx';

/**
 * Opens a new invoice filled from the quotation, which counts as invoiced once that invoice is saved. A colleague may
 * have done so, or deleted it, since the list was read. `leave` closes the detail view that offered it.
 */
export function convertQuoteToInvoice(listed: AccountingDocument, leave?: () => void): Promise<void> {
  return editCurrent(listed, (quotation) => invoiceFrom(quotation, leave));
}

/** Completes a conversion of which only the quotation has not heard. */
function markInvoiced({ invoiceId }: AccountingDocument, { referenceNumber }: AccountingDocument) {
  return runRequest({
    request: () => updateDocument(invoiceId, { status: 'invoiced' }),
    success: lang(
      `Invoice ${referenceNumber} had already been made from this quotation.`,
      `Ankara ${referenceNumber} ilikuwa imeshatengenezwa kutoka nukuu hii.`,
    ),
  });
}

async function invoiceFrom(quotation: AccountingDocument, leave?: () => void): Promise<unknown> {
  if (quotation.status === 'invoiced') {
    toast(lang('This quotation has been invoiced meanwhile.', 'Nukuu hii tayari imetolewa ankara.'), 'warning');
    return announceBooksChanged();
  }
  const read = await forDialog(
    Promise.all([findInvoiceFrom({ convertedFromQuoteId: quotation.invoiceId }), fetchItemsOf(quotation.lines)]),
  );
  if (!read) return undefined;
  const [made] = read;
  if (made.ok && made.data) return markInvoiced(quotation, made.data);
  const { customerId, customerName, notes, paymentDetails, hasSalesPerson, salesPersonName } =
    documentValues(quotation);
  leave?.();
  return void openNewInvoiceModal({
    ...valuesFromQuotation(quotation),
    customerId,
    customerName,
    notes,
    paymentDetails,
    hasSalesPerson,
    salesPersonName,
  });
}
