import type { AccountingDocument } from '#contract/accounting/document.ts';
import { mapResult } from '#core/requests/request.ts';
import { booksResource } from '../accounting-api.ts';
import { fetchDocuments } from '../documents/document-requests.ts';

/** Procurement's copy of an expense. The expense itself is what is listed and paid. */
export function isExpenseMirrorBill({ documentType, referenceNumber, sourceModule }: AccountingDocument): boolean {
  return documentType === 'bill' && (referenceNumber.startsWith('PI-EXP-') || sourceModule === 'expense');
}

export const bills = booksResource(async () =>
  mapResult(await fetchDocuments('bill'), (all) =>
    all.filter((document) => document.documentType === 'bill' && !isExpenseMirrorBill(document)),
  ),
);
