import type { DocumentQuery } from '#contract/accounting/document-requests.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { CAPTURE_MODULE } from '#contract/fiscal/capture.ts';
import type { QueryOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { type Failure, failureText, type FailureWording, mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { isFiscalInvoice } from './invoices/fiscal-status.ts';
import type { CaptureTask } from './receipts/receipt-rows.ts';

/** Filing one receipt changes its record, its invoice and its task together. */
export const FISCAL_AREAS = ['/tra-vfd', '/payments/invoices', '/accounting/invoices', '/teamwork/tasks'];

/** All of them, or those of one invoice. A server may send the others too. */
export const readReceipts = (query?: { receiptNumber?: string | undefined; invoiceId: string }) =>
  companyData.rows('GET /tra-vfd/receipts', 'receipts?', { query });

/** A server may send others too. */
export async function readCaptureTasks(
  only?: Pick<QueryOf<'GET /teamwork/tasks'>, 'sourceEntityId' | 'open' | 'summed'>,
): Promise<Result<CaptureTask[]>> {
  const query = { sourceModule: CAPTURE_MODULE, ...only };
  const listed = await companyData.rows('GET /teamwork/tasks', 'tasks', { query });
  return mapResult(listed, (tasks) =>
    tasks.map(({ attachments, ...task }) => ({ ...task, attachments: Array.isArray(attachments) ? attachments : [] })),
  );
}

/** Those that still wait for a person. */
export const openTasks = follow(
  createResource(() => readCaptureTasks({ open: 1 })),
  ...FISCAL_AREAS,
);

/** A server may ignore what `only` asks for. */
export async function readInvoices(only: Omit<DocumentQuery, 'tenantId'> = {}) {
  const query = { ...only, documentType: 'invoice', includeLines: 0 } as const;
  const reply = await companyData.call('GET /accounting/invoices', { query });
  return mapResult(reply, (listed) => {
    const { invoices = [], total, offset } = Array.isArray(listed) ? { invoices: listed } : listed;
    return { rows: invoices.filter(isFiscalInvoice).map(documentFrom), count: invoices.length, total, offset };
  });
}

const REASON_FIELDS = ['detail', 'message', 'error', 'ackMessage'];

/** How this page words a failure: the opening, then the server's or the tax authority's reason. */
export function refusedAs(opening: string, fallback = lang('unknown error', 'hitilafu isiyojulikana')): FailureWording {
  return { opening, fallback, order: REASON_FIELDS, unreachable: lang('Network error', 'Hitilafu ya mtandao') };
}

export const reasonOf = (failure: Failure, fallback?: string) => failureText(failure, refusedAs('', fallback));
