/*
 * Holds the certification verdicts for crushing records and the queue tab they lead to.
 * decisionsOn turns a record into menu actions, each of which runs decide; that sends the verdict
 * and, on success, moves queueFilter to the tab where the record now belongs. The signal lives at
 * module level, so the tab outlasts a visit to the page and also moves when a verdict is given
 * from another record list.
 */
import { signal } from '@preact/signals';
import type { ManufacturingAction } from '#contract/manufacturing/action.ts';
import { certificationOf, type Verdict } from '#contract/manufacturing/shared-mode/certification.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { roles } from '../frame/quarry.ts';

export type QueueFilter = 'waiting' | 'approved' | 'rejected';

export const queueFilter = signal<QueueFilter>('waiting');

/**
 * Folds the statuses into three tabs. A 'returned' record counts as waiting, because it still
 * needs a verdict after correction, and so does an unknown status.
 */
export function filterOf(status: string): QueueFilter {
  if (status === 'certified') return 'approved';
  return status === 'rejected' ? 'rejected' : 'waiting';
}

/**
 * The presence of a question is what makes decide ask for a reason, so adding one to 'certified'
 * would make approval ask too.
 */
const wordsOf = (decision: Verdict): { question?: string; done: string } =>
  ({
    certified: { done: lang('Approved.', 'Imekubaliwa.') },
    returned: {
      question: lang('Why is this record being sent back?', 'Kwa nini rekodi hii inarudishwa?'),
      done: lang('Sent back for correction.', 'Imerudishwa kusahihishwa.'),
    },
    rejected: {
      question: lang('Why is this record being rejected?', 'Kwa nini rekodi hii inakataliwa?'),
      done: lang('Rejected.', 'Imekataliwa.'),
    },
  })[decision];

async function decide({ actionId }: ManufacturingAction, decision: Verdict): Promise<void> {
  const { question, done } = wordsOf(decision);
  const send = (remarks: string) =>
    companyData.call('POST /manufacturing/crushing/actions/certify', { body: { actionId, decision, remarks } });
  const outcome = {
    success: done,
    failure: { opening: lang('Could not save approval — ', 'Imeshindikana — ') },
  };
  // Both ways end in the same request; approval sends empty remarks, while the other verdicts
  // refuse an empty reason before sending.
  const isDecided = question
    ? await askAndSend({
        question,
        check: (remarks) => !remarks && lang('A written reason is required.', 'Sababu ya maandishi inahitajika.'),
        request: send,
        ...outcome,
      })
    : await runRequest({ request: () => send(''), ...outcome });
  // Runs after the request and just on success, so a cancelled or failed verdict leaves the tab as
  // it was.
  if (isDecided) queueFilter.value = filterOf(decision);
}

/** None for a role that does not certify, and none once the record is approved. */
export function decisionsOn(record: ManufacturingAction): Action[] {
  const status = certificationOf(record);
  if (!roles.access.value.certifies || !status || status === 'certified') return [];
  const offered: [Verdict, string][] = [
    ['certified', WORDS.approve()],
    ['returned', lang('Send back', 'Rudisha')],
    ['rejected', WORDS.reject()],
  ];
  // The current status is not offered again: a returned record can be approved or rejected, a
  // rejected one approved or sent back.
  return offered
    .filter(([decision]) => decision !== status)
    .map(([decision, label]) => ({ label, danger: decision === 'rejected', run: () => decide(record, decision) }));
}
