import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { TaskContext, TeamworkTask } from '#contract/teamwork/task.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';

/** Answers nothing when the record is gone. */
type Describer = (context: TenantContext, sourceEntityId: string) => TaskContext | undefined;

const describeDocument: Describer = (context, invoiceId) => {
  const document = documents.find(context, invoiceId);
  if (!document) return undefined;
  const { referenceNumber: title, customerName, issueDate: date, totalAmount: amount, currencyCode, status } = document;
  const href = document.documentType === 'invoice' ? `/accounting/?invoice=${invoiceId}` : '/accounting/';
  return { title, customerName, date, amount, currencyCode, status, href };
};

const describers = new Map<string | undefined, Describer>([
  [CAPTURE_MODULE, describeDocument],
  ['expenses', describeDocument],
  ['bills', describeDocument],
]);

/**
 * Lets a module tell of the record behind each of its tasks.
 * @public
 */
export function describeTasksOf(sourceModule: string, describe: Describer): void {
  describers.set(sourceModule, describe);
}

export function taskContext(context: TenantContext, { sourceModule, sourceEntityId }: TeamworkTask) {
  const describe = describers.get(sourceModule);
  if (!describe || !sourceEntityId) return { status: 'ok', context: null };
  const record = describe(context, sourceEntityId);
  return record ? { status: 'ok', context: record } : { status: 'not_found', context: null };
}
