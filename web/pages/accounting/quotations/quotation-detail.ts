/*
 * Describes a quotation for the shared detail view and decides from its status which actions are
 * offered. Accepting and declining write the new status and close the view if that succeeded.
 * Sending, editing and cloning first load the code they need, then close the view and move on.
 * Converting hands `close` along, so that the conversion decides when the view goes.
 */
import { Check, Copy, FileText, Pencil, Send, X } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { deleteAction } from '../documents/delete-action.ts';
import { editCurrent, updateDocument } from '../documents/document-changes.ts';
import { type DetailDescription, openDocumentDetail } from '../documents/document-detail.tsx';
import { downloadAction, mailAction, printAction } from '../documents/output-actions.ts';

const editor = () => import('./quotation-editor.tsx');

/**
 * Resolves to whether the update succeeded. The callers close the view only on true, so after a
 * failure the user can try again from the same place.
 */
function recordAnswer({ invoiceId }: AccountingDocument, status: 'accepted' | 'declined'): Promise<boolean> {
  return runRequest({
    request: () => updateDocument(invoiceId, { status }),
    success:
      status === 'accepted'
        ? lang('Quote marked as accepted.', 'Nukuu imewekwa kuwa imekubaliwa.')
        : lang('Quote marked as declined.', 'Nukuu imewekwa kuwa imekataliwa.'),
    failure: lang('Failed to update quote.', 'Imeshindwa kusasisha nukuu.'),
  });
}

function deleteWording() {
  return {
    question: lang(
      'Move this quotation to the Trash? You can restore it from there.',
      'Hamishia nukuu hii Tupioni? Unaweza kuirejesha kutoka hapo.',
    ),
    success: lang('Quotation deleted successfully.', 'Nukuu imefutwa.'),
    failure: lang('Failed to delete quote.', 'Imeshindwa kufuta nukuu.'),
  };
}

function describe(quotation: AccountingDocument, close: () => void): DetailDescription {
  const { status } = quotation;
  // A voided quotation is not live, and an invoiced one is live but no longer open. So 'invoiced'
  // still offers sending and editing, but not accepting, declining or converting, while 'voided'
  // offers none of these five.
  const isLive = status !== 'voided';
  const isOpen = isLive && status !== 'invoiced';

  /** The detail view stays until the next step's code has arrived. */
  function askAndGoTo<Step>(load: () => Promise<Step>, go: (step: Step) => unknown) {
    // The order matters: if `load` rejects, `close` is never reached and the view remains. The
    // function only prepares the step, which runs when the returned function is called.
    return async () => {
      const step = await load();
      close();
      go(step);
    };
  }

  return {
    id: 'quoteDetailModal',
    facts: [
      { label: WORDS.customer(), value: quotation.customerName },
      { label: WORDS.date(), value: formatCalendarDate(quotation.issueDate) },
      { label: lang('Valid Until', 'Halali Hadi'), value: formatCalendarDate(quotation.dueDate) },
      quotation.salesPersonName && { label: lang('Sales person', 'Muuzaji'), value: quotation.salesPersonName },
    ],
    actions: [
      isOpen &&
        status !== 'accepted' && {
          label: lang('Accept', 'Kubali'),
          icon: Check,
          // Hidden only for the answer already given, so a declined quotation can still be
          // accepted, and the other way round.
          run: async () => (await recordAnswer(quotation, 'accepted')) && close(),
        },
      isOpen &&
        status !== 'declined' && {
          label: lang('Decline', 'Kataa'),
          icon: X,
          run: async () => (await recordAnswer(quotation, 'declined')) && close(),
        },
      isLive && {
        label: WORDS.send(),
        icon: Send,
        run: askAndGoTo(
          () => import('../documents/send-document.ts'),
          ({ sendDocToCustomer }) => sendDocToCustomer('quotation', quotation),
        ),
      },
      isLive && {
        label: WORDS.edit(),
        icon: Pencil,
        // The editor gets `current`, as handed over by `editCurrent`, and not the `quotation` that
        // the view was drawn from. The view closes only once the editor's code is there.
        run: () =>
          editCurrent(quotation, async (current) => {
            const { editQuotation } = await editor();
            close();
            void editQuotation(current);
          }),
      },
      printAction(quotation),
      downloadAction(quotation),
      isLive && mailAction('quotation', quotation),
      {
        label: lang('Clone', 'Nakili'),
        icon: Copy,
        // The trailing call is needed: `askAndGoTo` returns a function, and without the call
        // `editCurrent` would get that function back and no copy would open.
        run: () =>
          editCurrent(quotation, (current) => askAndGoTo(editor, ({ cloneQuotation }) => cloneQuotation(current))()),
      },
      deleteAction(quotation, deleteWording(), close),
    ],
    primary: isOpen && {
      label: lang('Convert to Invoice', 'Geuza kuwa Ankara'),
      icon: FileText,
      // `close` becomes the conversion's `leave`, which is called just before the invoice editor
      // opens. If the quotation turns out to be invoiced already, the conversion ends without
      // closing this view.
      run: async () => (await forDialog(import('./convert-quotation.ts')))?.convertQuoteToInvoice(quotation, close),
    },
  };
}

export function showQuotation(quotation: AccountingDocument): void {
  void openDocumentDetail(quotation, describe);
}
