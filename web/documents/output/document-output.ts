/*
 * Puts a document into a window or saves it as a file, starting in both cases from the PDF that
 * the server makes. Showing falls back to a page rendered here when that fails; saving has no
 * fallback and rejects.
 */
import type { DocumentData } from '#contract/documents/document-data.ts';
import { saveFile } from '#core/files/save-file.ts';
import { buildPrintHtml } from '../layouts/document-layout.tsx';
import { loadTenantContext } from '../letterhead/tenant-context.ts';
import { resolveTemplateSettings } from '../templates/template-settings.ts';
import { type DocumentWindow, presentHtmlInWindow } from './document-window.ts';
import { normalizeModelCurrencyCode } from './model-currency.ts';
import { generateServerPdfDocument } from './server-pdf.ts';

/** The document as a printable page, on its tenant's letterhead and in the template of its type. */
async function renderDocumentHtml(model: DocumentData): Promise<string> {
  const context = await loadTenantContext(model.tenantId);
  return buildPrintHtml({
    model: { ...model, currencyCode: normalizeModelCurrencyCode(model) },
    context,
    template: resolveTemplateSettings(context.settings, model.documentType),
  });
}

/** The server's PDF when it can be had, else the printable page, in the same window. */
export async function showDocument(model: DocumentData, target: DocumentWindow): Promise<void> {
  try {
    const { path, fileName } = await generateServerPdfDocument(model);
    // The viewer overlay carries a file name of its own; a real window has no such field.
    if ('vexlaDocViewer' in target) target.vexlaDocViewer.fileName = fileName;
    target.location.replace(new URL(path, location.href).href);
  } catch (error) {
    console.warn('[Vexla Print] server PDF failed, using browser print fallback:', String(error));
    // A window closed in the meantime counts as presented, so `popup_blocked` is left for a
    // missing one and keeps the server's failure as its cause.
    if (!presentHtmlInWindow(target, await renderDocumentHtml(model)))
      throw new Error('popup_blocked', { cause: error });
  }
}

export async function saveDocument(model: DocumentData): Promise<void> {
  const { path, fileName } = await generateServerPdfDocument(model);
  const response = await fetch(path);
  if (!response.ok) throw new Error('pdf_fetch_failed');
  await saveFile(await response.blob(), fileName);
}
