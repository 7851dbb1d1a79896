import type { DocumentData } from '#contract/documents/document-data.ts';
import { VexlaTaxId, vxTaxIdLine, vxTaxIdValue } from '#contract/documents/tax-id.ts';
import { loadTenantContext } from './letterhead/tenant-context.ts';
import {
  type DocumentWindow,
  openDocumentWindow,
  openPrintableWindow,
  presentHtmlInWindow,
  writeDocLoading,
} from './output/document-window.ts';
import type { PayslipModel } from './payslip/payslip-model.ts';
import { resolveTemplateSettings } from './templates/template-settings.ts';
import { normalizeLineDescription, splitLineDescription } from './text/line-description.ts';
import { partyAddressLines } from './text/party-lines.ts';
import { formatCurrency, formatDate } from './text/print-formats.ts';

/**
 * Shows a document for printing. Call it inside the click; a caller that must fetch first takes a
 * window from `openDocumentWindow` in the click and passes it here.
 */
export async function openHtmlDocument(model: DocumentData, opened?: DocumentWindow | null): Promise<DocumentWindow> {
  const target = opened ?? openDocumentWindow();
  if (opened) writeDocLoading(opened);
  const { showDocument } = await import('./output/document-output.ts');
  await showDocument(model, target);
  return target;
}

/** Saves the server's PDF. Rejects on any failure, so that the caller can open the preview instead. */
export async function downloadHtmlDocument(model: DocumentData): Promise<void> {
  const { saveDocument } = await import('./output/document-output.ts');
  await saveDocument(model);
}

/** Call it inside the click. Rejects, with the window closed again, when the payslip cannot be shown. */
export async function openPayslip(model: PayslipModel): Promise<true> {
  const target = openDocumentWindow();
  try {
    const { renderPayslipHtml } = await import('./payslip/payslip-page.tsx');
    presentHtmlInWindow(target, await renderPayslipHtml(model));
    return true;
  } catch (error) {
    target.close();
    throw error;
  }
}

/** @public */
export const VexlaDocumentPrint = {
  openHtmlDocument,
  downloadHtmlDocument,
  openPrintableWindow,
  presentHtmlInWindow,
  openPayslip,
  loadTenantContext,
  resolveTemplateSettings,
  formatCurrency,
  formatDate,
  normalizeLineDescription,
  splitLineDescription,
  partyAddressLines,
};

Object.assign(globalThis, { VexlaDocumentPrint, VexlaTaxId, vxTaxIdLine, vxTaxIdValue });
