import { currentStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** Read it freely; write through `save-document.ts`, which keeps the books in step. */
export const documents = defineCollection<AccountingDocument, 'invoiceId'>({
  name: 'accounting-documents',
  module: 'accounting',
  noun: 'invoice',
  idField: 'invoiceId',
  idPrefix: 'doc',
  byBranch: true,
  indexes: ['documentType', 'referenceNumber', 'linkedDocumentId'],
});

/** An invoice falls overdue without being written to, so its status is worked out again for every reader. */
export function withCurrentStatus(document: AccountingDocument, day = today()): AccountingDocument {
  return { ...document, status: currentStatus(document, day) };
}
