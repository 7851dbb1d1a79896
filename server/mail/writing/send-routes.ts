/*
 * Sends a written letter, files one as a draft, and answers a request to turn speech into text.
 * Both letter routes open the caller's mailbox first and then go through buildLetter, which checks
 * the attachments and leaves the Bcc out. The routes put the Bcc back only on the copy kept in the
 * sender's own folder. A sent letter goes into the mailbox of each recipient that the sandbox
 * hosts, and to the message dispatch for the rest.
 */
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText } from '#contract/field-shapes.ts';
import { domainOf, mailboxKey } from '#contract/mail/account.ts';
import { formatMailboxAddress } from '#contract/mail/addresses.ts';
import { SEEN } from '#contract/mail/letter.ts';
import {
  addressesIn,
  MAX_ATTACHMENTS,
  MAX_FILE_BYTES,
  MAX_TOTAL_BYTES,
  type OutgoingLetter,
  recipientProblem,
} from '#contract/mail/outgoing-letter.ts';
import { dispatchUnlisted } from '#server/messaging/sent-messages.ts';
import { type ArrivingLetter, deliverLetter } from '#server/outside/hosting/letters.ts';
import { findHostedMailbox, FOLDERS, hostMailboxes } from '#server/outside/hosting/mailboxes.ts';
import { forTenant, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { mailRoute } from '../mail-people.ts';
import { openMailbox } from '../seats.ts';

const MOST_RECIPIENTS = 100;
/**
 * Compared with the length of the base64 text, not with decoded bytes: 8,000,000 characters hold
 * about 6,000,000 bytes of sound.
 */
const LONGEST_RECORDING = 8_000_000;

const header = v.pipe(
  v.string(),
  v.maxLength(10_000),
  v.transform((text) => text.replaceAll(/[\r\n]+/g, ' ').trim()),
);

/**
 * Looks at the characters alone, so an empty string passes and gives an empty file.
 */
const base64 = v.pipe(
  v.string(),
  v.check(
    (text) => !/[^A-Za-z\d+/=]/.test(text),
    inBoth(['A file must be in base64.', 'Faili lazima liwe la base64.']),
  ),
);

const letterInput = v.object({
  mailbox: v.string(),
  fromName: v.optional(header),
  to: header,
  cc: header,
  bcc: header,
  subject: header,
  body: v.string(),
  html: v.string(),
  inReplyTo: v.optional(header),
  references: v.optional(v.array(header)),
  attachments: v.array(v.object({ filename: header, contentType: header, data: base64 })),
});

function requireWithinLimits({ attachments }: OutgoingLetter): void {
  // Sizes are in decoded bytes: `YWJj` is four characters long and counts as three.
  const sizes = attachments.map(({ data }) => Buffer.byteLength(data, 'base64'));
  const total = sizes.reduce((sum, size) => sum + size, 0);
  if (sizes.length > MAX_ATTACHMENTS || total > MAX_TOTAL_BYTES || sizes.some((size) => size > MAX_FILE_BYTES)) {
    refuse(413, 'attachments_too_large', [
      'The attachments are too many or too large.',
      'Viambatisho ni vingi au vikubwa mno.',
    ]);
  }
}

/** The letter as its recipients get it, which is without its Bcc. */
function buildLetter(address: string, written: OutgoingLetter & { fromName?: string }): ArrivingLetter {
  requireWithinLimits(written);
  const { to, cc, subject, inReplyTo, references, attachments } = written;
  // Each call makes a new message id, so a draft and the letter later sent from it have different
  // ones.
  return {
    messageId: `<${randomUUID()}@${domainOf(address)}>`,
    from: formatMailboxAddress(written.fromName ?? '', address),
    to,
    cc,
    subject,
    inReplyTo,
    references,
    attachments,
    bodyText: written.body,
    bodyHtml: written.html,
  };
}

/** The company in which the sandbox keeps this address, if it keeps it. */
function homeOf(context: TenantContext, address: string): TenantContext | undefined {
  // The sender's own tenant is tried before the search across the others. Undefined means that the
  // address is not hosted here and the letter must go out by dispatch.
  if (hostMailboxes.find(context, address)) return context;
  const hosted = findHostedMailbox(context, address);
  return hosted && forTenant(context, hosted.tenantId);
}

const send = mailRoute('POST /mail/messenger/send', { body: letterInput }, (context) => {
  const { address } = openMailbox(context, context.body.mailbox);
  const { to, cc, bcc, subject, body: text, attachments } = context.body;
  const problem = recipientProblem(context.body);
  if (problem) refuse(400, problem, ['A recipient is missing or not valid.', 'Mpokeaji mmoja hayupo au si sahihi.']);
  // Key forms in a set give one delivery to someone named in both To and Cc, and the limit below
  // counts distinct addresses.
  const recipients = new Set([to, cc, bcc].flatMap(addressesIn).map(mailboxKey));
  if (recipients.size > MOST_RECIPIENTS)
    refuse(400, 'too_many_recipients', [
      'A letter goes to 100 people at most.',
      'Barua hutumwa kwa watu 100 au chini.',
    ]);

  // The attachment limits are enforced in here, so a letter that is too large is refused before
  // the Sent copy or any delivery exists.
  const letter = buildLetter(address, context.body);
  // The Bcc is added to this copy only. The loop below hands out `letter` itself, which has none.
  deliverLetter(context, address, { ...letter, bcc, folder: FOLDERS.sent, flags: [SEEN] });
  // The Cc is passed on for recipients to see. The Bcc must stay out of this object, because it is
  // spread into each message that leaves the sandbox.
  const outgoing = { from: letter.from, cc: addressesIn(cc), subject, text };
  const fileNames = attachments.map(({ filename }) => filename);
  for (const recipient of recipients) {
    const home = homeOf(context, recipient);
    if (home) deliverLetter(home, recipient, letter);
    else dispatchUnlisted(context, { ...outgoing, channel: 'email', to: recipient, attachments: fileNames });
  }
  return { messageId: letter.messageId, sandbox: true };
});

const storeDraft = mailRoute('POST /mail/messenger/drafts', { body: letterInput }, (context) => {
  const { address } = openMailbox(context, context.body.mailbox);
  // Recipients are not checked for a draft, so it can be stored with an empty To, but the
  // attachment limits still hold.
  const draft = { ...buildLetter(address, context.body), bcc: context.body.bcc, folder: FOLDERS.drafts, flags: [SEEN] };
  return { uid: deliverLetter(context, address, draft).uid };
});

const speechInput = v.object({ locale: v.string(), transcriptHint: optionalText, audioBase64: v.optional(base64) });

/** The sandbox has no ear: it answers what the device's own recogniser heard. */
const transcribe = mailRoute('POST /mail/ai/transcribe', { body: speechInput }, ({ body }) => {
  if ((body.audioBase64?.length ?? 0) > LONGEST_RECORDING)
    refuse(413, 'audio_too_large', ['The recording is too long.', 'Rekodi ni ndefu mno.']);
  // The hint wins when a recording comes with it. The size check stands above, so an overlong
  // recording is refused even with a hint.
  if (body.transcriptHint) return { transcript: body.transcriptHint, sandbox: true };
  if (body.audioBase64)
    refuse(503, 'transcription_unavailable', [
      'The sandbox cannot turn a recording into text.',
      'Mfumo wa majaribio hauwezi kugeuza rekodi kuwa maandishi.',
    ]);
  return refuse(400, 'transcript_or_audio_required', ['Nothing was recorded.', 'Hakuna kilichorekodiwa.']);
});

export const sendRoutes = [send, storeDraft, transcribe];
