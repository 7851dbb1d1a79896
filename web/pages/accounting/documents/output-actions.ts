/*
 * Builds the menu entries that print, download or mail a document. Each entry holds on to the
 * document it was built with, and nothing happens until its `run` is called.
 */
import { Download, Mail, Printer } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { printDocument } from '../printing/print-document.ts';
import type { MailKind } from './send-document.ts';

export function printAction(document: AccountingDocument): Action {
  return { label: WORDS.print(), icon: Printer, run: () => printDocument(document) };
}

export function downloadAction(document: AccountingDocument): Action {
  return { label: lang('Download PDF', 'Pakua PDF'), icon: Download, run: () => printDocument(document, 'download') };
}

export function mailAction(kind: MailKind, document: AccountingDocument): Action {
  return {
    label: lang('Send Mail', 'Tuma Barua'),
    icon: Mail,
    // The mail module is loaded only when the entry is chosen. If forDialog gives nothing back,
    // the run ends without opening a dialog.
    run: async () => (await forDialog(import('./send-document.ts')))?.openDocSendMail(kind, document),
  };
}
