/*
 * Voids or trashes the ticked documents of a list. Both ways first agree with the user on the
 * money and the repeating schedules, then credit the documents whose money was received, then send
 * the request for the others, and end with one toast and the offer to cancel in hosting. That
 * order matters: a credited document must be taken out before the requests run, since those delete
 * payments. Documents are unticked only once their own step has succeeded.
 */
import { hostingInvoiceIdOf } from '#contract/hosting/mirror-tag.ts';
import { capitalise, counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import { offerHostingCancellation } from '#features/hosting-billing/mirrored-invoice.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { filedWarning } from '../printing/filed-receipt.ts';
import { askAboutSchedules, type SchedulePlan, withSchedulePlan } from '../recurring/source-removal.tsx';
import { type BulkRules, countedNoun, type Documents, type Untick } from './bulk-actions.ts';
import { trashDocument, voidDocument } from './document-changes.ts';
import {
  askAboutMoney,
  creditInFull,
  holdsMoney,
  type PaidAnswer,
  paidNote,
  withoutPayments,
} from './paid-question.tsx';
import { runPaced } from './run-paced.ts';

interface Agreed {
  /**
   * `none` says that no document holds somebody's money, so there was nothing to ask. It differs
   * from undefined, which stands for a closed question and stops everything.
   */
  answer: PaidAnswer | 'none';
  plan: SchedulePlan | 'none';
}

/**
 * The question, or the choice of what becomes of somebody's money on the documents, and of the schedules that repeat them.
 * Nothing: stop.
 */
async function agreeOn(documents: Documents, title: string, question: string): Promise<Agreed | undefined> {
  const warning = await forDialog(filedWarning(...documents));
  // Only undefined stops here. An empty warning goes on, and is dropped from the message below.
  if (warning === undefined) return undefined;
  const message = [warning, question + paidNote(documents)].filter(Boolean).join('\n\n');
  const answer = documents.some(holdsMoney) ? await askAboutMoney({ title, warning, documents }) : 'none';
  if (!answer) return undefined;
  const plan = await askAboutSchedules(documents, title, answer === 'none' ? message : '', answer === 'received');
  if (!plan) return undefined;
  // The plain confirmation comes only when neither the money nor the schedules needed an answer.
  // Otherwise the user has already agreed in one of those dialogs and isn't asked twice.
  const isAsked = answer !== 'none' || plan !== 'none';
  return isAsked || (await vxConfirm(message, { danger: true })) ? { answer, plan } : undefined;
}

/** Each request may post a reversal, so they are paced. What failed stays ticked. */
async function runOnAll<Data>(
  documents: Documents,
  plan: Agreed['plan'],
  request: (id: string) => Promise<Result<Data>>,
  untick: Untick,
) {
  // The payments are deleted outside the schedule plan, so a failure of either the plan or the
  // request comes back to withoutPayments, which then tries to restore them.
  const remove = (document: Documents[number]) =>
    withoutPayments(document, (id) => withSchedulePlan(plan, id, request));
  const results = await writeInBulk(() => runPaced(documents, remove));
  // runPaced answers in the order of its items, so the same index pairs a document with its
  // result.
  const removed = documents.filter((_, index) => results[index]?.ok);
  untick(removed);
  const replies = results.flatMap((result) => (result.ok ? [result.data] : []));
  return {
    replies,
    failed: results.length - replies.length,
    inHosting: removed.map(hostingInvoiceIdOf).filter(Boolean),
  };
}

/** What was received stays in the books: its documents are credited in full, in place of being voided or deleted. */
async function creditPaid(documents: Documents, { answer, plan }: Agreed, untick: Untick) {
  // With the answer `never` nothing is credited: all documents go on to runOnAll, where
  // withoutPayments deletes the payments first.
  const paid = answer === 'received' ? documents.filter(holdsMoney) : [];
  if (paid.length === 0) return { others: documents, credited: 0, refused: 0 };
  const credit = (document: Documents[number]) =>
    withSchedulePlan(plan, document.invoiceId, () => creditInFull(document), true);
  const results = await writeInBulk(() => runPaced(paid, credit));
  untick(paid.filter((_, index) => results[index]?.ok));
  const credited = results.filter(({ ok }) => ok).length;
  // A document whose credit was refused is not voided or trashed instead; it only counts as
  // failed. Of 5 documents with 2 paid and one credit refused, 3 are left as others, 1 is credited
  // and 1 refused.
  return { others: documents.filter((one) => !paid.includes(one)), credited, refused: paid.length - credited };
}

/** Where all were credited in its place, what was asked for is left out. */
function withCredited(done: string, count: number, credited: number): string {
  if (credited === 0) return done;
  const note = lang(
    `credited ${credited} and kept their money on hold`,
    `hati za krediti ${credited} zimetolewa na pesa zimeshikiliwa`,
  );
  // With 3 voided and 2 credited this reads “Voided 3, credited 2 and kept their money on hold”;
  // with none voided, only the capitalised note is left.
  return count > 0 ? `${done}, ${note}` : capitalise(note);
}

function report(done: string, failed: number): void {
  if (failed === 0) toast(`${done}.`);
  else toast(done + lang(`, ${failed} failed.`, `, ${failed} zimeshindwa.`), 'error');
}

export async function voidAll(ticked: Documents, untick: Untick, rules: BulkRules) {
  const { isVoided = ({ status }) => status === 'voided', voidRequest = voidDocument } = rules;
  // Documents that are voided already are never sent again, and they stay ticked. A list may bring
  // its own test and request through `rules`.
  const targets = ticked.filter((document) => !isVoided(document));
  if (targets.length === 0) return toast(lang('Already voided.', 'Tayari zimebatilishwa.'), 'info');
  const these = countedNoun(targets.length, rules.nouns);
  const question = lang(
    `Void ${these}? They stay listed under Voided.`,
    `Batilisha ${these}? Zitabaki chini ya Imebatilishwa.`,
  );
  const agreed = await agreeOn(targets, lang(`Void ${these}`, `Batilisha ${these}`), question);
  if (!agreed) return;

  const { others, credited, refused } = await creditPaid(targets, agreed, untick);
  const { replies, failed, inHosting } = await runOnAll(others, agreed.plan, voidRequest, untick);
  // A successful reply may only mean that the sale waits for approval, so it must not be counted
  // as voided: of 5 replies with 2 pending, 3 are reported as voided and 2 as sent on.
  const waiting = replies.filter((reply) => reply.pendingApproval).length;
  const voided = replies.length - waiting;
  const sentOn = lang(
    `, ${counted(waiting, 'POS sale')} sent to an admin for approval`,
    `, mauzo ${waiting} ya POS yametumwa kwa msimamizi aidhinishe`,
  );
  report(
    withCredited(lang(`Voided ${voided}`, `${voided} zimebatilishwa`), voided, credited) + (waiting > 0 ? sentOn : ''),
    failed + refused,
  );
  await offerHostingCancellation(...inHosting);
}

export async function trashAll(ticked: Documents, untick: Untick, rules: BulkRules) {
  const { nouns, trashRequest = trashDocument, trash } = rules;
  const these = countedNoun(ticked.length, nouns);
  const question = lang(
    `Move ${these} to ${trash ?? 'the Trash'}? You can restore them from there.`,
    `Hamishia ${these} ${trash ?? 'Tupioni'}? Unaweza kuzirejesha kutoka hapo.`,
  );
  const agreed = await agreeOn(ticked, lang(`Delete ${these}`, `Futa ${these}`), question);
  if (!agreed) return;
  const { others, credited, refused } = await creditPaid(ticked, agreed, untick);
  const { replies, failed, inHosting } = await runOnAll(others, agreed.plan, trashRequest, untick);
  const moved = replies.length;
  const done = lang(`Moved ${moved} to ${trash ?? 'Trash'}`, `${moved} zimehamishiwa ${trash ?? 'Tupioni'}`);
  // Refused credits and failed requests add up to one number; a single failure turns the toast
  // into an error.
  report(withCredited(done, moved, credited), failed + refused);
  await offerHostingCancellation(...inHosting);
}
