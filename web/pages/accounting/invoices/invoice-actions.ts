import {
  Ban,
  Banknote,
  CircleCheck,
  Download,
  FileMinus,
  Link,
  Mail,
  Pencil,
  Printer,
  Receipt,
  Repeat,
  Send,
  Trash2,
  Undo2,
} from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { copyLink } from '#ui/actions/copy-text.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import { fetchForEditing, trashDocument, voidDocument } from '../documents/document-requests.ts';
import { isCashierHere } from '../frame/cashier-view.ts';
import { deletePaymentOf } from '../payments/delete-payments.ts';
import { filedWarning } from '../printing/filed-receipt.ts';
import { printCreditNoteOf, printDocument, printReceipt } from '../printing/print-document.ts';

/** The hosting-billing connector tags the notes of the invoices that it mirrors with their id over there. */
const MIRROR_TAG = /\[WHMCS-([^\]]+)\]/i;

const sending = () => import('../documents/send-document.ts');

/** Money that came in must not vanish with its invoice: it leads to a credit note, or its payment is deleted first. */
async function removeInvoice(
  invoice: AccountingDocument,
  { title, question, ...steps }: Removal,
  leave: () => void,
): Promise<boolean> {
  const [warning, { askAboutMoney, holdsMoney, openCreditOf, paidNote, withoutPayments }] = await Promise.all([
    filedWarning(invoice),
    import('../documents/paid-question.tsx'),
  ]);
  const answer = holdsMoney(invoice) && (await askAboutMoney({ title, warning, documents: [invoice] }));
  if (answer === undefined) return false;
  if (answer === 'received') {
    leave();
    await openCreditOf(invoice);
    return false;
  }
  const message = [warning, question + paidNote([invoice])].filter(Boolean).join('\n\n');
  return runRequest({
    ...steps,
    confirm: answer ? undefined : { message, danger: true },
    request: () => withoutPayments(invoice, steps.request),
  });
}

interface Removal {
  title: string;
  question: string;
  request: (invoiceId: string) => Promise<Result<{ pendingApproval?: boolean }>>;
  success: (reply: { pendingApproval?: boolean }) => string;
  failure: string;
}

const voiding = (): Removal => ({
  title: lang('Void invoice', 'Batilisha ankara'),
  question: lang('Are you sure you want to void this invoice?', 'Una uhakika unataka kubatilisha ankara hii?'),
  request: voidDocument,
  success: ({ pendingApproval }) =>
    pendingApproval
      ? lang(
          'Void sent to an admin for approval. A POS sale is voided only when an admin approves.',
          'Ombi la kufuta limetumwa kwa msimamizi. Mauzo ya POS yanafutwa msimamizi akiidhinisha.',
        )
      : lang('Invoice voided.', 'Ankara imebatilishwa.'),
  failure: lang('Failed to void invoice.', 'Imeshindwa kubatilisha ankara.'),
});

const deleting = (): Removal => ({
  title: lang('Delete invoice', 'Futa ankara'),
  question: lang(
    'Move this invoice to the Trash? You can restore it from there.',
    'Hamishia ankara hii Tupioni? Unaweza kuirejesha kutoka hapo.',
  ),
  request: async (invoiceId) => mapResult(await trashDocument(invoiceId), () => ({})),
  success: () => lang('Moved to Trash.', 'Imehamishiwa Tupioni.'),
  failure: lang('Failed to delete invoice.', 'Imeshindwa kufuta ankara.'),
});

async function shareInvoiceLink({ invoiceId }: AccountingDocument): Promise<void> {
  const link = `${location.origin}/accounting?invoice=${encodeURIComponent(invoiceId)}`;
  await copyLink(link, lang('Invoice link copied to clipboard', 'Kiungo cha ankara kimenakiliwa'));
}

function onlyWhen(condition: unknown, action: Action): Action | false {
  return Boolean(condition) && action;
}

/** What can be done with an invoice in its present state. `leave` closes the detail view, for actions that end it. */
export function invoiceActions(invoice: AccountingDocument, leave: () => void = () => undefined) {
  const isLive = invoice.status !== 'voided';
  const isOwed = isLive && invoice.outstandingAmount > 0;
  // A cashier may change what is still a draft, and nothing that has been issued.
  const mayChange = !isCashierHere() || invoice.status === 'draft';
  const keepsBooks = !isCashierHere();
  const hostingInvoiceId = MIRROR_TAG.exec(invoice.notes ?? '')?.[1] ?? '';

  async function edit() {
    const warning = await filedWarning(invoice);
    if (warning && !(await vxConfirm(warning, { okText: WORDS.edit() }))) return;
    const [{ editInvoice }, current] = await Promise.all([import('./invoice-editor.tsx'), fetchForEditing(invoice)]);
    if (!current.ok) return toast(failureText(current, lang('Invoice not found.', 'Ankara haikupatikana.')), 'error');
    leave();
    void editInvoice(current.data);
  }

  return {
    pay: onlyWhen(isOwed, {
      label: lang('Pay', 'Lipa'),
      icon: Banknote,
      run: async () => (await import('../payments/payment-dialog.tsx')).openRecordPaymentModal(invoice),
    }),
    edit: onlyWhen(isLive && mayChange, { label: WORDS.edit(), icon: Pencil, run: edit }),
    print: { label: WORDS.print(), icon: Printer, run: () => printDocument(invoice) },
    send: onlyWhen(isLive, {
      label: WORDS.send(),
      icon: Send,
      run: async () => (await sending()).sendDocToCustomer('invoice', invoice),
    }),
    others: [
      onlyWhen(isLive, {
        label: lang('Send Mail', 'Tuma Barua'),
        icon: Mail,
        run: async () => (await sending()).openDocSendMail('invoice', invoice),
      }),
      { label: lang('Download PDF', 'Pakua PDF'), icon: Download, run: () => printDocument(invoice, 'download') },
      onlyWhen(invoice.status === 'paid', {
        label: WORDS.receipt(),
        icon: Receipt,
        run: () => printReceipt(invoice),
      }),
      onlyWhen(keepsBooks && isLive && invoice.status !== 'draft', {
        label: lang('Credit Note', 'Hati ya Krediti'),
        icon: FileMinus,
        run: () => printCreditNoteOf(invoice, leave),
      }),
      { label: lang('Copy link', 'Nakili kiungo'), icon: Link, run: () => shareInvoiceLink(invoice) },
      onlyWhen(keepsBooks && isLive, {
        label: lang('Make Recurring', 'Ifanye Ijirudie'),
        icon: Repeat,
        run: async () => void (await import('../recurring/schedule-dialogs.tsx')).openRecurringModal(invoice),
      }),
      onlyWhen(isOwed && hostingInvoiceId, {
        label: lang('Mark paid in WHMCS', 'Weka kuwa imelipwa kwenye WHMCS'),
        icon: CircleCheck,
        run: async () =>
          void (await import('#features/hosting-billing/trigger-paid-dialog.tsx')).openWhmcsTriggerPaidModal(
            hostingInvoiceId,
            { find: () => invoice.invoiceId, onPaid: announceBooksChanged, owed: invoice.outstandingAmount },
          ),
      }),
      onlyWhen(keepsBooks && isLive && invoice.payments.some(({ isKeptBack }) => !isKeptBack), {
        label: lang('Delete payments', 'Futa malipo'),
        icon: Undo2,
        run: () => deletePaymentOf(invoice.invoiceId),
      }),
      onlyWhen(isLive && mayChange, {
        label: lang('Void', 'Batilisha'),
        icon: Ban,
        danger: true,
        startsGroup: true,
        run: () => removeInvoice(invoice, voiding(), leave),
      }),
      onlyWhen(mayChange, {
        label: WORDS.delete(),
        icon: Trash2,
        danger: true,
        run: async () => (await removeInvoice(invoice, deleting(), leave)) && leave(),
      }),
    ],
  };
}
