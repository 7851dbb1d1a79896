import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { Channel, SendDocumentRequest, SentDocument } from '#contract/documents/sending.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { isNetworkFailure, isPassing, type Result, succeed } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { claimUnanswered, forgetUnanswered } from '#core/saves/unanswered.ts';
import { KEY_HEADER } from '#core/saves/write.ts';
import { companyData } from '#core/session/company-data.ts';
import { wentThrough } from '#ui/form/form-save.ts';
import { ALL_CHANNELS, documentSendOutcome } from './send-progress/channel-outcome.ts';
import type { SendProgress, SendProgressOptions } from './send-progress/progress-sheet.tsx';

/** Runs a send on several channels with a row for each. `any` tells whether at least one went out. */
async function openSendProgress(options: SendProgressOptions): Promise<SendProgress> {
  const { showSendProgress } = await import('./send-progress/progress-sheet.tsx');
  return showSendProgress(options);
}

const newSendKey = () => Date.now().toString(36) + Math.random().toString(36).slice(2, 10);

/** What the customer reads. The sending itself changes none of it. */
const readIn = (document: AccountingDocument) => [
  document.lines.map(({ description, quantity, unitPrice }) => [description, quantity, unitPrice]),
  document.totalAmount,
  document.outstandingAmount,
  document.customerName,
  document.issueDate,
  document.dueDate,
  document.notes || '',
  document.termsAndConditions || '',
];

/** One sheet's letter. It may be corrected after a try that got no reply. */
export interface LetterInHand {
  lost?:
    | { wanted: string; sendKey: string; post: (headers: Record<string, string>) => Promise<Result<SentDocument>> }
    | undefined;
}

/** Gives up the letter's lost try before the corrected one goes out. Answers what to show in its place if it can't. */
async function settleLost(letter: LetterInHand, wanted: string): Promise<Result<SentDocument> | undefined> {
  const { lost } = letter;
  if (!lost || lost.wanted === wanted) return undefined;
  const first = await lost.post({ 'X-Give-Up': '1' });
  if (!first.ok && (isNetworkFailure(first) || first.status === 401)) return first;
  letter.lost = undefined;
  forgetUnanswered(lost.sendKey);
  const { channels } = documentSendOutcome(first);
  if (!Object.values(channels).some(({ status }) => status === 'sent')) return undefined;
  const stands = { status: 'skipped', error: wentThrough() } as const;
  const results = Object.entries(channels).map(([name, result]) => [name, result.status === 'sent' ? stands : result]);
  return succeed({ channelResults: Object.fromEntries(results) });
}

/**
 * Posts the document send request under a new `sendKey`. The Send Mail sheet's fields can be spread into it. The request
 * only names the `document`: once that has been corrected or paid, it is another letter.
 */
export async function postDocumentSend(
  { recipientEmail, recipientPhone, ...request }: SendDocumentRequest,
  document?: AccountingDocument,
  letter: LetterInHand = {},
): Promise<Result<SentDocument>> {
  const body = {
    ...request,
    recipientEmail: request.toEmails?.[0] || recipientEmail || undefined,
    recipientName: request.recipientName ?? '',
    recipientPhone: recipientPhone || undefined,
    notifyChannels: request.notifyChannels ?? { email: true, sms: true, whatsapp: true },
  };
  const wanted = fingerprint([body, document && readIn(document)]);
  const stopped = await settleLost(letter, wanted);
  if (stopped) return stopped;
  const sendKey = await claimUnanswered(wanted, newSendKey());
  const post = (headers: Record<string, string>) =>
    companyData.call('POST /email/send-document', {
      body: { ...body, sendKey },
      headers: { ...headers, [KEY_HEADER]: sendKey },
    });
  const sent = await post({});
  letter.lost =
    !sent.ok && (isNetworkFailure(sent) || (letter.lost && sent.status === 401))
      ? { wanted, sendKey, post }
      : undefined;
  // Who has to sign in again doesn't know either what became of the first try.
  if (sent.ok || !(isPassing(sent) || sent.status === 401)) forgetUnanswered(sendKey);
  announceChanges('/sms-credits');
  return sent;
}

/** Sends a stored document to its customer, and shows how each channel fared. */
export function sendDocument(
  request: SendDocumentRequest,
  { letter, ...sheet }: { title: string; subtitle?: string; channels?: Channel[]; letter?: LetterInHand | undefined },
  document?: AccountingDocument,
): Promise<SendProgress> {
  return openSendProgress({
    ...sheet,
    channels: sheet.channels ?? ALL_CHANNELS,
    send: async () => documentSendOutcome(await postDocumentSend(request, document, letter), request.notifyChannels),
  });
}

export const VexlaSendProgress = { open: openSendProgress };

Object.assign(globalThis, { VexlaSendProgress });
