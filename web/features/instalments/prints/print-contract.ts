/*
 * Opens a window for a printed paper, then renders the page and puts it there. The print functions
 * pass `showPrint` a function instead of a finished page, so the page code is fetched after the
 * window has opened.
 */
import type { ServedContract, ServedReceipt } from '#contract/accounting/instalment-requests.ts';
import { lang } from '#core/language.ts';
import { openDocumentWindow, presentHtmlInWindow } from '#documents/output/document-window.ts';
import { toast } from '#ui/feedback/toast.tsx';

/**
 * A module that has loaded once is reused by later prints.
 */
const pages = () => import('./contract-pages.tsx');

/** The window is opened inside the click, so that it is not taken for a pop-up. */
export async function showPrint(render: () => Promise<string>): Promise<void> {
  const target = openDocumentWindow();
  if (target.closed) return toast(lang('Allow pop-ups to open the document.', 'Ruhusu pop-up kufungua hati.'), 'error');
  presentHtmlInWindow(target, await render(), () => target.focus());
}

export function printStatement(contract: ServedContract, receipts: ServedReceipt[]): Promise<void> {
  return showPrint(async () => (await pages()).statementPage(contract, receipts));
}

export function printReceipt(contract: ServedContract | undefined, receipt: ServedReceipt): Promise<void> {
  return showPrint(async () => (await pages()).receiptPage(contract, receipt));
}
