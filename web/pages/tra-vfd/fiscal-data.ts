import type { AccountingDocument } from '#contract/accounting/document.ts';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { FiscalReceipt } from '#contract/fiscal/receipt.ts';
import type { TeamworkTask } from '#contract/teamwork/task.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText, mapResult, succeed, type FailureWording } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { readList } from '#core/session/tenant-api.ts';
import { isFiscalInvoice } from './invoices/fiscal-status.ts';
import { collectReceiptRows } from './receipts/receipt-rows.ts';

export const readReceipts = () => readList<FiscalReceipt>('/tra-vfd/receipts', 'receipts');

export const readCaptureTasks = (sourceEntityId?: string) =>
  readList<TeamworkTask>('/teamwork/tasks', 'tasks', { sourceModule: CAPTURE_MODULE, sourceEntityId });

export const receiptPath = (recordId: string, action = '') =>
  `/tra-vfd/receipts/${encodeURIComponent(recordId)}${action}`;

export const captureTasks = createResource(() => readCaptureTasks());

export const fiscalInvoices = createResource(async () => {
  const query = { documentType: 'invoice', includeLines: 0 };
  const listed = await readList<AccountingDocument>('/accounting/invoices', 'invoices', query);
  return mapResult(listed, (invoices) => invoices.filter(isFiscalInvoice));
});

/** A record says enough by itself, so the rows still show when the tasks or the invoices cannot be read. */
export const receiptRows = createResource(async () => {
  const [records, tasks, invoices] = await Promise.all([readReceipts(), captureTasks.load(), fiscalInvoices.load()]);
  if (!records.ok) return records;
  return succeed(collectReceiptRows(records.data, tasks.ok ? tasks.data : [], invoices.ok ? invoices.data : []));
});

/** Filing one receipt changes its record, its invoice and its task together. */
export const fiscalRecords = {
  invalidate() {
    for (const resource of [captureTasks, fiscalInvoices, receiptRows]) resource.invalidate();
  },
};

const REASON_FIELDS = ['detail', 'message', 'error', 'ackMessage'];

/** How this page words a failure: the opening, then the server's or the tax authority's reason. */
export function refusedAs(opening: string, fallback = lang('unknown error', 'hitilafu isiyojulikana')): FailureWording {
  return { opening, fallback, order: REASON_FIELDS, unreachable: lang('Network error', 'Hitilafu ya mtandao') };
}

export const reasonOf = (failure: Failure, fallback?: string) => failureText(failure, refusedAs('', fallback));
