/*
 * Shows one invoice in the shared document detail dialog. `showInvoice` takes a loaded invoice and
 * describes its facts, actions and attachments; `viewInvoice` starts from an id, fetches the
 * document and then goes the same way. The actions come from `invoiceActions`, with the dialog's
 * `close` as their way to leave.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { isNetworkFailure, failureText } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Attachments } from '../attachments/attachments.tsx';
import { openDocumentDetail } from '../documents/document-detail.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { invoiceActions } from './invoice-actions.ts';
import { shownTerms } from './shown-terms.ts';

export function showInvoice(opened: AccountingDocument): void {
  // The description is built from the invoice given to the callback, not from `opened`, so facts
  // and actions always belong to the same record.
  void openDocumentDetail(opened, (invoice, close) => {
    // `pay` is set apart as the primary button under a longer label. When nothing is owed it is
    // `false`, and so is `primary`.
    const { pay, edit, print, send, others } = invoiceActions(invoice, close);
    return {
      id: 'invoiceDetailModal',
      facts: [
        { label: WORDS.customer(), value: invoice.customerName },
        { label: lang('Issue Date', 'Tarehe ya Ankara'), value: formatCalendarDate(invoice.issueDate) },
        {
          label: lang('Due Date', 'Tarehe ya Mwisho'),
          value: formatCalendarDate(invoice.dueDate),
          tone: invoice.status === 'overdue' ? 'danger' : undefined,
        },
        invoice.paymentTerms && { label: lang('Terms', 'Muda wa Malipo'), value: shownTerms(invoice.paymentTerms) },
        invoice.orderNumber && { label: lang('Order Reference', 'Kumbukumbu ya Oda'), value: invoice.orderNumber },
        invoice.salesPersonName && { label: lang('Sales person', 'Muuzaji'), value: invoice.salesPersonName },
        invoice.fiscalReceiptNumber && {
          label: lang('Fiscal receipt', 'Risiti ya TRA'),
          value: invoice.fiscalReceiptNumber,
        },
      ],
      actions: [edit, print, send, ...others],
      primary: pay && { ...pay, label: lang('Record Payment', 'Rekodi Malipo') },
      more: <Attachments invoiceId={invoice.invoiceId} />,
    };
  });
}

/** For a link, or a list that has only the id. */
export async function viewInvoice(invoiceId: string): Promise<void> {
  const found = await forDialog(fetchDocument(invoiceId));
  // No result means there is nothing to show, and no message is given here.
  if (!found) return;
  // A network failure keeps its own text, so a lost connection is not reported as a missing
  // invoice. Other failures read as "not found".
  if (found.ok) showInvoice(found.data);
  else
    toast(isNetworkFailure(found) ? failureText(found) : lang('Invoice not found.', 'Ankara haikupatikana.'), 'error');
}
