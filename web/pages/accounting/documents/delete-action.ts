/*
 * Builds the delete action of one document. Its `run` asks first about money that the document
 * holds, then about schedules, and leaves a plain confirmation to the request for when neither has
 * settled it; only then is the document trashed.
 */
import { Trash2 } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { trashDocument } from './document-changes.ts';
import { askAboutMoney, holdsMoney, paidNote, withoutPayments } from './paid-question.tsx';

export interface DeleteWording {
  question: string;
  success: string;
  failure?: string;
}

/** Asks, then moves the document to the Trash. `leave` closes the detail view that offered it. */
export function deleteAction(document: AccountingDocument, wording: DeleteWording, leave?: () => void): Action {
  async function run() {
    const answer = holdsMoney(document) && (await askAboutMoney({ title: wording.question, documents: [document] }));
    // `false` means that no money is held, and the run goes on; `undefined` ends it with nothing
    // changed.
    if (answer === undefined) return;
    const { askAboutSchedules, creditInstead, withSchedulePlan } = await import('../recurring/source-removal.tsx');
    if (answer === 'received') return creditInstead(document, WORDS.delete(), leave);
    const message = wording.question + paidNote([document]);
    const plan = await askAboutSchedules([document], WORDS.delete(), answer ? '' : message);
    if (!plan) return;
    // An answer about money, or a plan other than `none`, already stands for consent, so `confirm`
    // is left out then.
    const isDeleted = await runRequest({
      confirm: answer || plan !== 'none' ? undefined : { message, danger: true },
      request: () => withoutPayments(document, (id) => withSchedulePlan(plan, id, trashDocument)),
      success: wording.success,
      failure: wording.failure ?? lang('Failed to delete.', 'Imeshindwa kufuta.'),
    });
    if (isDeleted) leave?.();
  }
  return { label: WORDS.delete(), icon: Trash2, danger: true, run };
}
