import type { AccountingDocument } from '#contract/accounting/document.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import type { Result } from '#core/requests/request.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { trashDocument, voidDocument } from './document-requests.ts';
import { runPaced } from './run-paced.ts';

type Documents = readonly AccountingDocument[];
type Untick = (done: Documents) => void;

export interface BulkRules {
  /** What one and several are called, in the page's language: `['invoice', 'invoices']`. */
  nouns: [one: string, many: string];
  /** For a list whose rows are not accounting documents on the server, as purchase orders are not. */
  voidRequest?: (id: string) => Promise<Result<{ pendingApproval?: boolean }>>;
  trashRequest?: (id: string) => Promise<Result>;
  isVoided?: (document: AccountingDocument) => boolean;
}

export function countedNoun(count: number, [one, many]: BulkRules['nouns']): string {
  const noun = count === 1 ? one : many;
  return lang(`${count} ${noun}`, `${noun} ${count}`);
}

/** Each request may post a reversal, so they are paced. What failed stays ticked. */
async function runOnAll<Data>(documents: Documents, request: (id: string) => Promise<Result<Data>>, untick: Untick) {
  const results = await writeInBulk(() => runPaced(documents, ({ invoiceId }) => request(invoiceId)));
  untick(documents.filter((_, index) => results[index]?.ok));
  const replies = results.flatMap((result) => (result.ok ? [result.data] : []));
  return { replies, failed: results.length - replies.length };
}

function report(done: string, failed: number): void {
  if (failed === 0) toast(`${done}.`);
  else toast(done + lang(`, ${failed} failed.`, `, ${failed} zimeshindwa.`), 'error');
}

async function voidAll(ticked: Documents, untick: Untick, rules: BulkRules) {
  const { isVoided = ({ status }) => status === 'voided', voidRequest = voidDocument } = rules;
  const targets = ticked.filter((document) => !isVoided(document));
  if (targets.length === 0) return toast(lang('Already voided.', 'Tayari zimebatilishwa.'), 'info');
  const these = countedNoun(targets.length, rules.nouns);
  const question = lang(
    `Void ${these}? They stay listed under Voided.`,
    `Batilisha ${these}? Zitabaki chini ya Imebatilishwa.`,
  );
  if (!(await vxConfirm(question, { danger: true }))) return;

  const { replies, failed } = await runOnAll(targets, voidRequest, untick);
  const waiting = replies.filter((reply) => reply.pendingApproval).length;
  const voided = replies.length - waiting;
  const sentOn = lang(
    `, ${counted(waiting, 'POS sale')} sent to an admin for approval`,
    `, mauzo ${waiting} ya POS yametumwa kwa msimamizi aidhinishe`,
  );
  report(lang(`Voided ${voided}`, `Zimebatilishwa ${voided}`) + (waiting > 0 ? sentOn : ''), failed);
}

async function trashAll(ticked: Documents, untick: Untick, { nouns, trashRequest = trashDocument }: BulkRules) {
  const these = countedNoun(ticked.length, nouns);
  const question = lang(
    `Move ${these} to the Trash? You can restore them from there.`,
    `Hamishia ${these} Tupioni? Unaweza kuzirejesha kutoka hapo.`,
  );
  if (!(await vxConfirm(question, { danger: true }))) return;
  const { replies, failed } = await runOnAll(ticked, trashRequest, untick);
  report(lang(`Moved ${replies.length} to Trash`, `Zimehamishiwa Tupioni ${replies.length}`), failed);
}

export function bulkActions(ticked: Documents, untick: Untick, rules: BulkRules): Action[] {
  return [
    { label: lang('Void', 'Batilisha'), run: () => voidAll(ticked, untick, rules) },
    { label: lang('Move to Trash', 'Hamishia Tupioni'), danger: true, run: () => trashAll(ticked, untick, rules) },
  ];
}
