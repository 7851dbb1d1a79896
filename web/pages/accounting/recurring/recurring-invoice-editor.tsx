import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { openDocumentEditor } from '../documents/document-editor.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { invoiceEditor } from '../invoices/invoice-editor.tsx';
import { scheduleInvoice } from './schedule-dialogs.tsx';
import { scheduledEditor, withSchedule } from './with-schedule.tsx';

/** The invoice is kept as a draft: it is only the pattern of those that the schedule issues. */
export async function openNewRecurringInvoiceModal(): Promise<void> {
  await openDocumentEditor({
    ...withSchedule(invoiceEditor()),
    title: lang('New Recurring Invoice', 'Ankara Mpya ya Kujirudia'),
    saveChoices: () => [
      {
        label: lang('Save Recurring Invoice', 'Hifadhi Ankara ya Kujirudia'),
        status: 'draft',
        success: () => lang('Recurring invoice created!', 'Ankara ya kujirudia imeundwa!'),
      },
    ],
    alsoSave: (invoice, { schedule }) => scheduleInvoice(invoice, schedule),
  });
}

/** Edits a schedule together with its source invoice. One that was issued stays as it is: the new terms are a draft. */
export async function editRecurringInvoice(stored: RecurringSchedule): Promise<void> {
  if (stored.status === 'cancelled') {
    return toast(
      lang('A cancelled recurring invoice cannot be edited.', 'Ankara ya kujirudia iliyoghairiwa haiwezi kuhaririwa.'),
      'error',
    );
  }
  const source = await forDialog(fetchDocument(stored.sourceInvoiceId));
  if (!source) return;
  if (!source.ok)
    return toast(
      isNetworkFailure(source) ? failureText(source) : lang('Invoice not found.', 'Ankara haikupatikana.'),
      'error',
    );

  void openDocumentEditor({
    ...scheduledEditor(stored, source.data, invoiceEditor),
    title: lang('Edit Recurring Invoice', 'Hariri Ankara ya Kujirudia'),
    saveChoices: () => [
      {
        label: lang('Update Recurring Invoice', 'Sasisha Ankara ya Kujirudia'),
        success: () => lang('Recurring invoice updated.', 'Ankara ya kujirudia imesasishwa.'),
      },
    ],
  });
}
