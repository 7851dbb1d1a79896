/*
 * Voids an invoice or moves it to the Trash through one common sequence of questions. Both ways
 * supply a Removal with their wording and request, and removeInvoice settles the filed-receipt
 * warning, the money received and the recurring schedules in that order before anything is sent.
 * Dismissing any of these questions ends the removal with false. The result is true only if the
 * request went through.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { hostingInvoiceIdOf } from '#contract/hosting/mirror-tag.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { offerHostingCancellation } from '#features/hosting-billing/mirrored-invoice.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { trashDocument, voidDocument } from '../documents/document-changes.ts';
import { askAboutMoney, holdsMoney, paidNote, withoutPayments } from '../documents/paid-question.tsx';
import { filedWarning } from '../printing/filed-receipt.ts';
import { askAboutSchedules, creditInstead, withSchedulePlan } from '../recurring/source-removal.tsx';

/** Money that came in must not vanish with its invoice: it leads to a credit note, or its payment is deleted first. */
async function removeInvoice(
  invoice: AccountingDocument,
  { title, question, ...steps }: Removal,
  leave: () => void,
): Promise<boolean> {
  // Only undefined stops here. An empty warning goes on and is filtered out of the message below.
  const warning = await forDialog(filedWarning(invoice));
  if (warning === undefined) return false;
  // False means the invoice holds no money, so nothing was asked. Undefined means the question was
  // left unanswered, 'received' leads to a credit note, and any other answer lets the payments be
  // deleted.
  const answer = holdsMoney(invoice) && (await askAboutMoney({ title, warning, documents: [invoice] }));
  if (answer === undefined) return false;
  if (answer === 'received') {
    await creditInstead(invoice, title, leave);
    return false;
  }
  const message = [warning, question + paidNote([invoice])].filter(Boolean).join('\n\n');
  // The message goes along only if the money question has not already shown the warning.
  const plan = await askAboutSchedules([invoice], title, answer ? '' : message);
  if (!plan) return false;
  const isRemoved = await runRequest({
    ...steps,
    confirm: answer || plan !== 'none' ? undefined : { message, danger: true },
    // The void or trash request runs innermost, within the schedule plan, which itself runs within
    // the removal of payments. A plain confirmation is asked only if neither the money nor the
    // schedules raised a question.
    request: () => withoutPayments(invoice, (id) => withSchedulePlan(plan, id, steps.request)),
  });
  // Hosting cancellation is offered only after the invoice is really removed.
  const hostingInvoiceId = hostingInvoiceIdOf(invoice);
  if (isRemoved && hostingInvoiceId) await offerHostingCancellation(hostingInvoiceId);
  return isRemoved;
}

interface Removal {
  title: string;
  question: string;
  request: (invoiceId: string) => Promise<Result<{ pendingApproval?: boolean }>>;
  success: (reply: { pendingApproval?: boolean }) => string;
  failure: string;
}

/**
 * A function, like deleting below, so that the texts are in the language in use when the removal
 * starts.
 */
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
  // The reply is swapped for an empty object to fit the shape that Removal expects, so
  // pendingApproval is never set for a deletion.
  request: async (invoiceId) => mapResult(await trashDocument(invoiceId), () => ({})),
  success: () => lang('Moved to Trash.', 'Imehamishiwa Tupioni.'),
  failure: lang('Failed to delete invoice.', 'Imeshindwa kufuta ankara.'),
});

export const voidInvoice = (invoice: AccountingDocument, leave: () => void) => removeInvoice(invoice, voiding(), leave);
export const deleteInvoice = (invoice: AccountingDocument, leave: () => void) =>
  removeInvoice(invoice, deleting(), leave);
