/*
 * Lists, uploads, deletes and downloads the files attached to an invoice. Listing, uploading and
 * deleting go through one data client that is given the tenant. Served rows are reduced to
 * `DocumentAttachment`, the shape that deleting and downloading take back.
 */
import type { ServedAttachment } from '#contract/accounting/attachment-requests.ts';
import { fetchFile } from '#core/files/fetch-file.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { mapResult } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';

export const MAX_ATTACHMENT_BYTES = 10 * MEGABYTE;

export interface DocumentAttachment {
  fileName: string;
  url: string;
  size?: number | undefined;
}

// Attachments move no figure, so a new one leaves the page's lists as they are.
const data = createModuleData({
  // A function, so the tenant is read when it is called and not when this module loads.
  supplies: () => ({ tenantId: tenantId() }),
  alwaysInQuery: true,
  changes: { '/accounting/attachments': [] },
});

function attachmentFrom({ url, fileName, name, size }: ServedAttachment): DocumentAttachment {
  // An empty `fileName` gives way to `name` just as a missing one does; with neither, the name is
  // an empty string.
  return { url, fileName: fileName || name || '', size };
}

export async function fetchAttachments(invoiceId: string) {
  const result = await data.rows('GET /accounting/attachments', 'attachments?', { query: { invoiceId } });
  return mapResult(result, (attachments) => attachments.map(attachmentFrom));
}

export function uploadAttachment(invoiceId: string, file: File) {
  return data.call('POST /accounting/attachments/upload', { query: { invoiceId }, form: { file } });
}

/**
 * The request picks the file by invoice and name; the attachment's URL plays no part.
 */
export function deleteAttachment(invoiceId: string, { fileName }: DocumentAttachment) {
  return data.call('DELETE /accounting/attachments', { query: { invoiceId, fileName } });
}

export function fetchAttachmentFile({ url }: DocumentAttachment) {
  return fetchFile(url);
}
