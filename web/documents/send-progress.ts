import type { Channel, SendDocumentRequest } from '#contract/documents/sending.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { isPassing } from '#core/requests/request.ts';
import { fingerprint } from '#core/saves/fingerprint.ts';
import { isWithinSave, saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { ALL_CHANNELS, documentSendOutcome } from './send-progress/channel-outcome.ts';
import type { SendProgress, SendProgressOptions } from './send-progress/progress-sheet.tsx';

/** Runs a send on several channels with a row for each. `any` tells whether at least one went out. */
async function openSendProgress(options: SendProgressOptions): Promise<SendProgress> {
  const { showSendProgress } = await import('./send-progress/progress-sheet.tsx');
  return showSendProgress(options);
}

/** The keys of sends whose outcome never arrived: pressed again, such a send must not reach the customer twice. */
const unanswered = new Map<string, string>();

const newSendKey = () => Date.now().toString(36) + Math.random().toString(36).slice(2, 10);

/** Posts the document send request under a new `sendKey`. The Send Mail sheet's fields can be spread into it. */
export async function postDocumentSend({ recipientEmail, recipientPhone, ...request }: SendDocumentRequest) {
  const body = {
    ...request,
    recipientEmail: request.toEmails?.[0] || recipientEmail || undefined,
    recipientName: request.recipientName ?? '',
    recipientPhone: recipientPhone || undefined,
    notifyChannels: request.notifyChannels ?? { email: true, sms: true, whatsapp: true },
  };
  const wanted = fingerprint(body);
  const sendKey = unanswered.get(wanted) ?? newSendKey();
  const send = () => companyData.call('POST /email/send-document', { body: { ...body, sendKey } });
  const sent = await (isWithinSave() ? send() : saveOnce(send));
  if (!sent.ok && isPassing(sent)) unanswered.set(wanted, sendKey);
  else unanswered.delete(wanted);
  announceChanges('/sms-credits');
  return sent;
}

/** Sends a stored document to its customer, and shows how each channel fared. */
export function sendDocument(
  request: SendDocumentRequest,
  sheet: { title: string; subtitle?: string; channels?: Channel[] },
): Promise<SendProgress> {
  return openSendProgress({
    ...sheet,
    channels: sheet.channels ?? ALL_CHANNELS,
    send: async () => documentSendOutcome(await postDocumentSend(request), request.notifyChannels),
  });
}

export const VexlaSendProgress = { open: openSendProgress };

Object.assign(globalThis, { VexlaSendProgress });
