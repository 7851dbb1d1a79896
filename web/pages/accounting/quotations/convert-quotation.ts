import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import { editCurrent } from '../documents/document-requests.ts';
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

function invoiceFrom(quotation: AccountingDocument, leave?: () => void): void {
  if (quotation.status === 'invoiced') {
    toast(lang('This quotation has been invoiced meanwhile.', 'Nukuu hii tayari imetolewa ankara.'), 'warning');
    return announceBooksChanged();
  }
  const { customerId, customerName, notes, paymentDetails, hasSalesPerson, salesPersonName } =
    documentValues(quotation);
  leave?.();
  void openNewInvoiceModal({
    ...valuesFromQuotation(quotation),
    customerId,
    customerName,
    notes,
    paymentDetails,
    hasSalesPerson,
    salesPersonName,
  });
}
