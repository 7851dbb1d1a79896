import type { DocumentAttachment } from '#contract/accounting/document.ts';
import { fetchFile } from '#core/files/fetch-file.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { api, mapResult } from '#core/request.ts';
import { tenantId } from '#core/session/session-store.ts';

const ATTACHMENTS = '/accounting/attachments';

export const MAX_ATTACHMENT_BYTES = 10 * MEGABYTE;

// Attachments move no figure, so these calls leave the page's lists as they are.
const queryOf = (invoiceId: string, fileName?: string) => ({ tenantId: tenantId(), invoiceId, fileName });

export async function fetchAttachments(invoiceId: string) {
  const result = await api.get<{ attachments?: DocumentAttachment[] }>(ATTACHMENTS, { query: queryOf(invoiceId) });
  return mapResult(result, (reply) => reply.attachments ?? []);
}

export function uploadAttachment(invoiceId: string, file: File) {
  const body = new FormData();
  body.set('file', file);
  return api.post<{ fileName?: string }>(`${ATTACHMENTS}/upload`, body, { query: queryOf(invoiceId) });
}

export function deleteAttachment(invoiceId: string, fileName: string) {
  return api.delete(ATTACHMENTS, undefined, { query: queryOf(invoiceId, fileName) });
}

export function fetchAttachmentFile(invoiceId: string, fileName: string) {
  return fetchFile(`${ATTACHMENTS}/file`, queryOf(invoiceId, fileName));
}
