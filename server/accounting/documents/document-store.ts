import { currentStatus } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineTables } from '#server/platform/store/database.ts';

/** Read it freely; write through `save-document.ts`, which keeps the books in step. */
export const documents = defineCollection<AccountingDocument, 'invoiceId'>({
  name: 'accounting-documents',
  module: 'accounting',
  noun: 'invoice',
  idField: 'invoiceId',
  idPrefix: 'doc',
  byBranch: true,
  indexes: ['referenceNumber', 'linkedDocumentId', 'sourceRecordId'],
  ordered: {
    group: 'documentType',
    by: 'issueDate',
    holds: [
      'status',
      'outstandingAmount',
      'paidAmount',
      'dueDate',
      'branchId',
      'totalAmount',
      'referenceNumber',
      'customerName',
    ],
  },
});
defineTables(`DROP INDEX IF EXISTS "records_by_documentType";
  DROP INDEX IF EXISTS "records_by_documentType_and_issueDate"`);

/** An invoice falls overdue without being written to, so its status is worked out again for every reader. */
export function withCurrentStatus(document: AccountingDocument, day = today()): AccountingDocument {
  return { ...document, status: currentStatus(document, day) };
}
