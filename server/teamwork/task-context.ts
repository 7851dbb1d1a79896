/*
 * Describes the accounting document that a task was raised for, cut down to the few fields in
 * `describeDocument`. The caller can tell a task that has no document, which is `ok` with a null
 * context, from one whose document cannot be found, which is `not_found`.
 */
import { shownStatus } from '#contract/accounting/document-status.ts';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { TaskContext, TeamworkTask } from '#contract/teamwork/task.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** The modules whose tasks are about a document of Accounting. */
const DOCUMENT_MODULES: (string | undefined)[] = [CAPTURE_MODULE, 'expenses', 'bills'];

/** Nothing when the document is gone. */
function describeDocument(context: TenantContext, invoiceId: string): TaskContext | undefined {
  const document = documents.find(context, invoiceId);
  if (!document) return undefined;
  const { referenceNumber: title, customerName, issueDate: date, totalAmount: amount, currencyCode } = document;
  const status = shownStatus(document);
  // An invoice has a link that names it, and other document types lead to the front page of
  // Accounting.
  const href = document.documentType === 'invoice' ? `/accounting/?invoice=${invoiceId}` : '/accounting/';
  return { title, customerName, date, amount, currencyCode, status, href };
}

export function taskContext(context: TenantContext, { sourceModule, sourceEntityId }: TeamworkTask) {
  // The source id of a task from another module, such as `farm-manager`, is not a document id, so
  // it must not be looked up here.
  if (!sourceEntityId || !DOCUMENT_MODULES.includes(sourceModule)) return { status: 'ok', context: null };
  const record = describeDocument(context, sourceEntityId);
  return record ? { status: 'ok', context: record } : { status: 'not_found', context: null };
}
