import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import type { DocumentWindow } from '#documents/output/document-window.ts';
import { openWindowInClick } from '#documents/output/window-in-click.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { withLines } from '../documents/document-requests.ts';

export type Output = 'print' | 'download';

/** The window opens inside the click, before the printing code loads: later it would be blocked as a pop-up. */
async function runOutput(
  listed: AccountingDocument,
  output: Output,
  produce: (document: AccountingDocument, target: DocumentWindow | undefined) => Promise<void>,
): Promise<void> {
  if (!tenantId()) {
    const message =
      output === 'print'
        ? lang('Please sign in to print documents.', 'Tafadhali ingia ili kuchapisha hati.')
        : lang('Please sign in to download documents.', 'Tafadhali ingia ili kupakua hati.');
    return toast(message, 'info');
  }
  const target = output === 'print' ? await openWindowInClick() : undefined;
  try {
    const document = await withLines(listed);
    if (document.ok) return await produce(document.data, target);
    target?.close();
    toast(failureText(document, lang('This document was not found.', 'Hati hii haikupatikana.')), 'error');
  } catch (error) {
    console.error('[Vexla Print]', error);
    target?.close();
    toast(lang('Could not open print preview.', 'Imeshindwa kufungua hati ya kuchapisha.'), 'error');
  }
}

/** An invoice, a quotation, a credit note, a delivery note or a packing slip. Call these three inside the click. */
export function printDocument(document: AccountingDocument, output: Output = 'print'): Promise<void> {
  return runOutput(document, output, async (whole, target) =>
    (await import('./print-output.ts')).outputDocument(whole, target),
  );
}

/** `onNone` runs before the user is led to write the first one. */
export function printCreditNoteOf(invoice: AccountingDocument, onNone: () => void): Promise<void> {
  return runOutput(invoice, 'print', async (whole, target) =>
    (await import('./print-output.ts')).outputCreditNoteOf(whole, target, onNone),
  );
}

export function printReceipt(invoice: AccountingDocument, output: Output = 'print'): Promise<void> {
  return runOutput(invoice, output, async (whole, target) =>
    (await import('./fiscal-receipt.ts')).outputReceipt(whole, target),
  );
}
