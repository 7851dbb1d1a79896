import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentValues } from '../documents/document-values.ts';
import { openNewInvoiceModal } from '../invoices/invoice-editor.tsx';
import { valuesFromQuotation } from '../invoices/order-reference-field.tsx';

/** Opens a new invoice filled from the quotation, which counts as invoiced once that invoice is saved. */
export function convertQuoteToInvoice(quotation: AccountingDocument) {
  const { customerId, customerName, notes, paymentDetails, hasSalesPerson, salesPersonName } =
    documentValues(quotation);
  return openNewInvoiceModal({
    ...valuesFromQuotation(quotation),
    customerId,
    customerName,
    notes,
    paymentDetails,
    hasSalesPerson,
    salesPersonName,
  });
}
