import { computed } from '@preact/signals';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentSearchText } from './document-list.tsx';
import { listedDocuments } from './document-requests.ts';

/** Read only where the server doesn't tell which invoice a note follows. */
const invoices = listedDocuments('invoice');

const references = computed(
  () => new Map(invoices.data?.rows.map(({ invoiceId, referenceNumber }) => [invoiceId, referenceNumber || invoiceId])),
);

/** Empty without a link, and once the invoice has been deleted. */
export function linkedInvoiceRef({ linkedReference, linkedDocumentId }: AccountingDocument): string {
  return linkedReference ?? ((linkedDocumentId && references.value.get(linkedDocumentId)) || '');
}

export function noteSearchText(note: AccountingDocument) {
  return [documentSearchText(note), linkedInvoiceRef(note), note.shippingMethod, note.trackingNumber];
}
