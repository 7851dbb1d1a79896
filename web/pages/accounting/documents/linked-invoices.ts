import { computed, type ReadonlySignal } from '@preact/signals';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { booksResource } from '../accounting-api.ts';
import { documentSearchText } from './document-list.tsx';
import { documentsOfType, fetchDocuments } from './document-requests.ts';

export const allDocuments = booksResource(() => fetchDocuments());

/** Notes of one type. The invoices that they follow are read with them, so that both are known together. */
export function notesOnInvoices(type: DocumentType) {
  return partOf(documentsOfType(type, 'invoice'), (documents) =>
    documents.filter(({ documentType }) => documentType === type),
  );
}

const references = new Map<DocumentType, ReadonlySignal<Map<string, string>>>();

function referencesFor(type: DocumentType) {
  const known = references.get(type);
  if (known) return known;
  const list = documentsOfType(type, 'invoice');
  const made = computed(
    () => new Map(list.data?.map(({ invoiceId, referenceNumber }) => [invoiceId, referenceNumber || invoiceId])),
  );
  references.set(type, made);
  return made;
}

/** Empty without a link, and once the invoice has been deleted. */
export function linkedInvoiceRef({ documentType, linkedDocumentId = '' }: AccountingDocument): string {
  return referencesFor(documentType).value.get(linkedDocumentId) ?? '';
}

export function noteSearchText(note: AccountingDocument) {
  return [documentSearchText(note), linkedInvoiceRef(note), note.shippingMethod, note.trackingNumber];
}
