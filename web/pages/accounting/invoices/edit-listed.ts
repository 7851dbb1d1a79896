/*
 * Leads from a listed invoice to its editor: a warning if there is one, a fresh copy, then the
 * switch of dialogs. Each step can end the action, and until the last one the dialog underneath
 * stays open.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { fetchForEditing } from '../documents/document-changes.ts';
import { filedWarning } from '../printing/filed-receipt.ts';
import { editInvoice } from './invoice-editor.tsx';

/** Opens the editor on an invoice as it now stands. `leave` closes what it was opened from. */
export async function editListed(invoice: AccountingDocument, leave: () => void): Promise<void> {
  const warning = await forDialog(filedWarning(invoice));
  // Only undefined stops here; another empty value means there is nothing to confirm.
  if (warning === undefined) return;
  if (warning && !(await vxConfirm(warning, { okText: WORDS.edit() }))) return;
  const current = await forDialog(fetchForEditing(invoice));
  if (!current) return;
  if (!current.ok) return toast(failureText(current, lang('Invoice not found.', 'Ankara haikupatikana.')), 'error');
  // Called after the fetch has succeeded, so a failure leaves the user where they were.
  leave();
  void editInvoice(current.data);
}
