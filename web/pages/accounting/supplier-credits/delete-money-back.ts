/*
 * Builds the row action that deletes the newest refund a supplier made on a credit. Nothing is
 * read until the action runs: it then fetches the supplier's held money, finds this credit in it
 * and picks the refund. The deletion itself, with its question, is left to deleteAction.
 */
import { Trash2 } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { readHeldBooks } from '#features/held-money/held-books.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { deleteAction } from '../documents/delete-action.ts';

/** The latest first, since no list of payments shows what a supplier gave back. */
export function deleteMoneyBack({ invoiceId, customerId, referenceNumber }: AccountingDocument): Action {
  async function run() {
    const books = await readHeldBooks('purchases', { customerId });
    if (!books.ok) return toast(failureText(books), 'error');
    const credit = books.data.money.find(({ holder }) => holder.invoiceId === invoiceId);
    // Refunds are compared second against first, so the newest comes to the front: one created on
    // 2 May precedes one from 1 May. A credit that is not found and one without refunds both give
    // undefined, and both end in the message below.
    const latest = credit?.drawings
      .filter(({ isRefund }) => isRefund)
      .toSorted((first, second) => second.document.createdAt.localeCompare(first.document.createdAt))[0];
    if (!latest) {
      const none = lang(
        `No money came back on ${referenceNumber}.`,
        `Hakuna pesa zilizorudi kwenye ${referenceNumber}.`,
      );
      return toast(none, 'info');
    }
    const day = formatCalendarDate(latest.day);
    // What is deleted is the refund's document, not the credit. One run removes one refund, so
    // with two of them the action has to be run twice.
    await deleteAction(latest.document, {
      question: lang(
        `Delete the money that came back on ${day}? The supplier owes it again.`,
        `Futa pesa zilizorudi tarehe ${day}? Msambazaji atadaiwa tena.`,
      ),
      success: lang('Money back deleted.', 'Pesa zilizorudi zimefutwa.'),
    }).run();
  }
  return { label: lang('Delete money back', 'Futa pesa zilizorudi'), icon: Trash2, danger: true, run };
}
