/*
 * Builds an email from a letter and passes it to dispatchMessage. sendEmail resolves the sender,
 * joins the recipients and lists attachments by file name. It takes its plain text as an argument,
 * which letterText can make from a letter's HTML, but it does not call letterText itself.
 */
import type { Letter } from '#contract/documents/sending.ts';
import type { Origin } from '#server/messaging/private-messages.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { ownSenders } from '#server/notifications/own-senders.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { ownMailbox } from './mailboxes.ts';

const REFERENCES: Record<string, string> = { '&lt;': '<', '&gt;': '>', '&quot;': '"', '&nbsp;': ' ', '&amp;': '&' };

/** The outbox holds a letter's words only. */
export function letterText(html = ''): string {
  // Closing blocks become line breaks before the other tags go, and a break just before a closing
  // block counts once with it. References are decoded last, so an escaped angle bracket is not
  // stripped as a tag. Unknown names stay as written.
  return html
    .replaceAll(/(?:<br>)?<\/(?:div|p|li)>|<br>/gi, '\n')
    .replaceAll(/<[^>]*>/g, '')
    .replaceAll(/&\w+;/g, (reference) => REFERENCES[reference] ?? reference)
    .trim();
}

function senderAddress(context: MemberContext, { fromMode }: Letter): string {
  // A letter in any other mode falls back from the sender to the company's address, then to an
  // empty string. A personal letter gets no such fallback and is refused with 409.
  if (fromMode !== 'me') return ownSenders.read(context).email?.sender.user ?? companyOf(context).email ?? '';
  return (
    ownMailbox(context)?.email ??
    refuse(409, 'personal_sender_not_connected', ['Connect your email first.', 'Unganisha barua pepe yako kwanza.'])
  );
}

export function sendEmail(
  context: MemberContext,
  letter: Letter,
  text: string,
  ownAttachments: string[] = [],
  origin: Origin = {},
): void {
  const { toEmails = [], ccEmails, bccEmails, subject = '', attachments = [] } = letter;
  const message = {
    channel: 'email' as const,
    from: senderAddress(context, letter),
    to: toEmails.join(', '),
    cc: ccEmails,
    bcc: bccEmails,
    subject,
    text,
    attachments: [...ownAttachments, ...attachments.map(({ filename }) => filename)],
  };
  dispatchMessage(context, message, origin);
}
