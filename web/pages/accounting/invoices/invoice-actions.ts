/*
 * Decides which actions an invoice offers and what each of them runs. `invoiceActions` derives a
 * few flags from the invoice's state, the cashier view and a possible hosting invoice, then
 * returns the main actions by name and the rest in `others`. An action that does not apply is
 * `false`, so whoever shows them must accept `false` entries. Several dialogs are imported only
 * when their action runs, which keeps their code out of the first load of a list.
 */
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
import { hostingInvoiceIdOf } from '#contract/hosting/mirror-tag.ts';
import { lang } from '#core/language.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { copyLink } from '#ui/actions/copy-text.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import { isCashierHere } from '../frame/cashier-view.ts';
import { printCreditNoteOf, printDocument, printReceipt } from '../printing/print-document.ts';
import { isPattern } from '../recurring/running-schedules.ts';

const sending = () => import('../documents/send-document.ts');
const removal = () => import('./remove-invoice.ts');

async function shareInvoiceLink({ invoiceId }: AccountingDocument): Promise<void> {
  // Encoding keeps a character such as & or # in the id from cutting the query value short.
  const link = `${publicOrigin()}/accounting?invoice=${encodeURIComponent(invoiceId)}`;
  await copyLink(link, lang('Invoice link copied to clipboard', 'Kiungo cha ankara kimenakiliwa'));
}

function onlyWhen(condition: unknown, action: Action): Action | false {
  // `Boolean` matters because conditions may be ids or other values: an undefined or empty id
  // becomes `false` rather than ending up in the list itself.
  return Boolean(condition) && action;
}

/** What can be done with an invoice in its present state. `leave` closes the detail view, for actions that end it. */
export function invoiceActions(invoice: AccountingDocument, leave: () => void = () => undefined) {
  const isLive = invoice.status !== 'voided';
  // An issued invoice with 40 outstanding is owed. The same 40 on a voided invoice, or on one that
  // `isPattern` matches, is not, and no payment is offered for it.
  const isOwed = isLive && invoice.outstandingAmount > 0 && !isPattern(invoice);
  // A cashier may change what is still a draft, and nothing that has been issued.
  const mayChange = !isCashierHere() || invoice.status === 'draft';
  // Stricter than `mayChange`: a cashier gets no exception for drafts. It guards credit notes,
  // recurring schedules and the deletion of payments.
  const keepsBooks = !isCashierHere();
  // When present, it sends the Pay action to the billing system and adds the two entries that
  // settle the invoice there or here only.
  const hostingInvoiceId = hostingInvoiceIdOf(invoice);
  // `forDialog` may give nothing back, in which case the optional call simply ends the action.
  const recordPayment = async () =>
    (await forDialog(import('../payments/payment-dialog.tsx')))?.openRecordPaymentModal(invoice);
  // The billing system reports the payment back, and stops reminding the customer.
  const payOverThere = async () =>
    void (await forDialog(import('#features/hosting-billing/trigger-paid-dialog.tsx')))?.openWhmcsTriggerPaidModal(
      hostingInvoiceId,
      { find: () => invoice.invoiceId, onPaid: announceBooksChanged, owed: invoice.outstandingAmount },
    );

  // With a hosting invoice that is still owed, Pay and "Mark paid in WHMCS" run the same function,
  // and "Record payment here only" is the way to the ordinary payment dialog. Without one, Pay
  // itself opens that dialog. Print, PDF and the link have no condition, so they remain on a
  // voided invoice.
  return {
    pay: onlyWhen(isOwed, {
      label: lang('Pay', 'Lipa'),
      icon: Banknote,
      run: hostingInvoiceId ? payOverThere : recordPayment,
    }),
    edit: onlyWhen(isLive && mayChange, {
      label: WORDS.edit(),
      icon: Pencil,
      // `leave` is passed on rather than called here, because `editListed` can still stop at its
      // warning or at a failed fetch.
      run: async () => (await forDialog(import('./edit-listed.ts')))?.editListed(invoice, leave),
    }),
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
        run: async () => (await forDialog(sending()))?.openDocSendMail('invoice', invoice),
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
        run: async () =>
          void (await forDialog(import('../recurring/schedule-dialogs.tsx')))?.openRecurringModal(invoice),
      }),
      onlyWhen(isOwed && hostingInvoiceId, {
        label: lang('Mark paid in WHMCS', 'Weka kuwa imelipwa kwenye WHMCS'),
        icon: CircleCheck,
        run: payOverThere,
      }),
      // What was added here alone, such as VAT, is not owed over there.
      onlyWhen(isOwed && hostingInvoiceId, {
        label: lang('Record payment here only', 'Rekodi malipo hapa tu'),
        icon: Banknote,
        run: recordPayment,
      }),
      onlyWhen(keepsBooks && isLive && invoice.payments.some(({ isKeptBack }) => !isKeptBack), {
        label: lang('Delete payments', 'Futa malipo'),
        icon: Undo2,
        // Offered when at least one payment is not marked `isKeptBack`; an invoice whose payments
        // all carry that mark has no such entry.
        run: async () =>
          (await forDialog(import('../payments/delete-payments.ts')))?.deletePaymentOf(invoice.invoiceId),
      }),
      onlyWhen(isLive && mayChange, {
        label: lang('Void', 'Batilisha'),
        icon: Ban,
        danger: true,
        startsGroup: true,
        run: async () => void (await forDialog(removal()))?.voidInvoice(invoice, leave),
      }),
      onlyWhen(mayChange, {
        label: WORDS.delete(),
        icon: Trash2,
        danger: true,
        // Here `leave` waits for a truthy result, so a deletion that reports none does not close
        // the detail view from this line. Unlike Void, the entry does not require a live invoice:
        // a voided one can still be deleted outside the cashier view.
        run: async () => (await (await removal()).deleteInvoice(invoice, leave)) && leave(),
      }),
    ],
  };
}
