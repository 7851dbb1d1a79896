import { computed } from '@preact/signals';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { booksResource } from '../accounting-api.ts';
import { documentSearchText } from './document-list.tsx';
import { fetchDocuments } from './document-requests.ts';

export const allDocuments = booksResource(() => fetchDocuments());

const references = computed(
  () => new Map(allDocuments.data?.map(({ invoiceId, referenceNumber }) => [invoiceId, referenceNumber || invoiceId])),
);

/** Notes of one type. They come in one read with the invoices that they follow, so that both are known together. */
export function notesOnInvoices(type: DocumentType) {
  return partOf(allDocuments, (documents) => documents.filter(({ documentType }) => documentType === type));
}

/** Empty without a link, and once the invoice has been deleted. */
export function linkedInvoiceRef({ linkedDocumentId = '' }: AccountingDocument): string {
  return references.value.get(linkedDocumentId) ?? '';
}

export function noteSearchText(note: AccountingDocument) {
  return [documentSearchText(note), linkedInvoiceRef(note), note.shippingMethod, note.trackingNumber];
}
