/*
 * Turns a page's HTML into an address that can be opened outside the app, and builds the file
 * names used for saving and publishing.
 */
import { cleanFileName } from '#contract/files/file-name.ts';
import { companyData } from '#core/session/company-data.ts';
import { absoluteUrl, apiPathOf, withBaseHref } from '../output/addresses.ts';

/**
 * A known extension is removed first, so the new one does not follow the old. A name with nothing
 * left becomes `document`.
 */
export function safeFileName(name: string, extension: '.pdf' | '.html'): string {
  return (cleanFileName(name.replace(/\.(?:pdf|html?)$/i, '').trim()) || 'document') + extension;
}

/** Has the server keep the document at a temporary address, which the system browser can open. */
export async function publishHtml(html: string, fileName: string): Promise<string> {
  const reply = await companyData.call('POST /messaging/document-html', {
    body: { fileName: safeFileName(fileName, '.html'), html: withBaseHref(html) },
  });
  if (!reply.ok) throw new Error(reply.data.message || reply.data.error || 'document_publish_failed');

  const path = apiPathOf(reply.data.downloadUrl);
  if (!path) throw new Error('document_publish_failed');
  return absoluteUrl(path);
}
