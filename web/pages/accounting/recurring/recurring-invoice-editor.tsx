import type { AccountingDocument, DocumentInput } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, succeed } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { addToToast, toast } from '#ui/feedback/toast.tsx';
import { wentThrough } from '#ui/form/form-save.ts';
import { createStoredMessage } from '#ui/form/message-save.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { createDocument, saveDocument } from '../documents/document-changes.ts';
import { type EditorDescription, openDocumentEditor } from '../documents/document-editor.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { invoiceEditor } from '../invoices/invoice-editor.tsx';
import { scheduleInvoice } from './schedule-dialogs.tsx';
import { recurs } from './schedule-requests.ts';
import { scheduledEditor, withSchedule } from './with-schedule.tsx';

/**
 * A schedule bills at once, and may write to the customer. So after a lost reply, what was corrected is stored before the
 * schedule is made. One that an earlier try has made stands as it is, and the person is told.
 */
function savedBeforeSchedule(): Pick<EditorDescription, 'save' | 'alsoSave'> {
  /** As first sent. The server may have given the invoice another one, which then stays. */
  let number: string | undefined;
  let isTooLate = false;
  const { store, send } = createStoredMessage({
    create: (input: DocumentInput) => createDocument({ referenceNumber: number, ...input }),
    async change(invoice: AccountingDocument, input) {
      const found = await recurs(invoice);
      if (!found.ok) return found;
      isTooLate = found.data;
      return isTooLate ? succeed(invoice) : askOnce(() => saveDocument(invoice, input));
    },
    idOf: ({ invoiceId }) => invoiceId,
    find: fetchDocument,
  });
  return {
    save({ referenceNumber, ...input }) {
      number ??= referenceNumber;
      return store(referenceNumber && referenceNumber !== number ? { ...input, referenceNumber } : input);
    },
    async alsoSave(invoice, { schedule }) {
      const made = isTooLate ? undefined : await send(() => scheduleInvoice(invoice, schedule));
      if (made && !(made.ok && made.data.alreadyRecurs)) return made;
      addToToast(wentThrough(), 'warning');
      return succeed({});
    },
  };
}

/** The invoice is kept as a draft: it is only the pattern of those that the schedule issues. */
export async function openNewRecurringInvoiceModal(): Promise<void> {
  await openDocumentEditor({
    ...withSchedule(invoiceEditor()),
    ...savedBeforeSchedule(),
    title: lang('New Recurring Invoice', 'Ankara Mpya ya Kujirudia'),
    saveChoices: () => [
      {
        label: lang('Save Recurring Invoice', 'Hifadhi Ankara ya Kujirudia'),
        status: 'draft',
        success: () => lang('Recurring invoice created!', 'Ankara ya kujirudia imeundwa!'),
      },
    ],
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
