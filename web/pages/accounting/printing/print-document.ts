import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import type { DocumentWindow } from '#documents/output/document-window.ts';
import { openWindowInClick } from '#documents/output/window-in-click.ts';
import { toast } from '#ui/feedback/toast.tsx';

export type Output = 'print' | 'download';

/** The window opens inside the click, before the printing code loads: later it would be blocked as a pop-up. */
async function runOutput(
  output: Output,
  produce: (target: DocumentWindow | undefined) => Promise<void>,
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
    await produce(target);
  } catch (error) {
    console.error('[Vexla Print]', error);
    target?.close();
    toast(lang('Could not open print preview.', 'Imeshindwa kufungua hati ya kuchapisha.'), 'error');
  }
}

/** An invoice, a quotation, a credit note, a delivery note or a packing slip. Call these three inside the click. */
export function printDocument(document: AccountingDocument, output: Output = 'print'): Promise<void> {
  return runOutput(output, async (target) => (await import('./print-output.ts')).outputDocument(document, target));
}

/** `onNone` runs before the user is led to write the first one. */
export function printCreditNoteOf(invoice: AccountingDocument, onNone: () => void): Promise<void> {
  return runOutput('print', async (target) =>
    (await import('./print-output.ts')).outputCreditNoteOf(invoice, target, onNone),
  );
}

export function printReceipt(invoice: AccountingDocument, output: Output = 'print'): Promise<void> {
  return runOutput(output, async (target) => (await import('./fiscal-receipt.ts')).outputReceipt(invoice, target));
}
