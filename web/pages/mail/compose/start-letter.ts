/*
 * Prepares a draft and opens the compose sheet with it, whether the letter is new, an answer or a
 * stored draft. Answers and drafts are first read from the server and turned into a ComposeDraft,
 * and then take the same last step through startLetter. The waits before the sheet go through
 * forDialog, and an undefined outcome ends the flow without a message. Failures of reading go to
 * the error banner, and no sheet opens for them.
 */
import type { MailMessage } from '#contract/mail/letter.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { mapResult } from '#core/requests/request.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { loadProfiles, senderNameFor } from '../accounts/profiles.ts';
import { fetchAttachment, type LetterAddress } from '../attachments/fetch-attachment.ts';
import { attachmentsOf } from '../attachments/file-kinds.ts';
import { openLetter } from '../inbox/inbox-state.ts';
import { plainBodyOf, plainLine } from '../reader/plain-quotes.ts';
import { parseBody } from '../reader/quoted-history.ts';
import { setError } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { isInApp } from '../session/mail-session.ts';
import { EMPTY_LINE } from '../signatures/signature-block.ts';
import { loadSignatures } from '../signatures/signature-list.ts';
import { blankDraft, type ComposeDraft, type DraftFile } from './compose-draft.ts';
import { openComposeSheet } from './compose-sheet.tsx';
import { rememberedLeftOut } from './left-out-files.ts';
import type { Answer } from './open-compose.ts';
import { warmRecipientIndex } from './recipient-index.ts';
import { quoteOf } from './reply-quote.ts';
import { prefixed, replyAllTargets, replyIdentification } from './reply-targets.ts';

/** Resolves once the sheet is shown. */
export async function startLetter(draft: ComposeDraft): Promise<void> {
  // Profiles are read only when the sender's name is not yet known.
  const known = Promise.all([loadSignatures(), senderNameFor(draft.from) || loadProfiles([draft.from])]);
  // The user may have left the app during the wait, and the sheet must not open then.
  if (!(await forDialog(known)) || !isInApp.peek()) return;
  // Not waited for, as suggestions may arrive while the letter is already being written.
  void warmRecipientIndex();
  void openComposeSheet(draft);
}

async function readLetter({ uid, mailbox, folder }: LetterAddress) {
  const result = await mailCall('GET /mail/messenger/messages/:uid', { params: { uid }, query: { mailbox, folder } });
  return mapResult(result, ({ message }) => message);
}

function answerTo(letter: MailMessage, answer: Answer, address: LetterAddress): ComposeDraft {
  const { mailbox } = address;
  const isForward = answer === 'forward';
  // The empty line gives the writer a place above the quote. Only a forwarded letter takes the
  // older history along.
  const draft = { ...blankDraft(mailbox), html: EMPTY_LINE + quoteOf(letter, { withHistory: isForward }) };
  if (isForward) {
    // Only names, types and positions are noted, together with the address of the letter they
    // belong to. The files themselves are not fetched here.
    const files = attachmentsOf(letter).map(({ filename, contentType, index }) => ({ filename, contentType, index }));
    const leftOut = files.length > 0 ? { letter: address, files } : undefined;
    return { ...draft, subject: prefixed('Fwd:', letter.subject), leftOut };
  }
  // Only a plain reply empties cc below, so auto is addressed like a reply to all.
  const { to, cc } = replyAllTargets(letter, mailbox);
  return {
    ...draft,
    ...replyIdentification(letter),
    to,
    cc: answer === 'reply' ? '' : cc,
    subject: prefixed('Re:', letter.subject),
  };
}

export async function startAnswer(address: LetterAddress, answer: Answer): Promise<void> {
  const open = openLetter.peek();
  // A copy whose body is still on its way is not used, since the quote would be built without it.
  const shown = open?.uid === address.uid && !open.bodyPending ? open : undefined;
  // A reply needs the stored Reply-To and Cc, which a kept copy may lack.
  const stored = !(shown && answer === 'forward') && (await forDialog(readLetter(address)));
  // Undefined means that the wait was given up. False means that the shown copy is enough for
  // forwarding, and goes on.
  if (stored === undefined) return;
  // Fields of the stored letter win over the shown ones. If the reading failed, the shown copy is
  // answered, and the error appears only when there is none.
  const letter = stored && stored.ok && stored.data ? { ...shown, ...stored.data } : shown;
  if (letter) await startLetter(answerTo(letter, answer, address));
  else setError(stored && !stored.ok ? stored : 'message_not_found');
}

/**
 * One file that cannot be fetched rejects the whole list, which reopenDraft needs in order to
 * refuse the draft.
 */
function readFiles(address: LetterAddress, letter: MailMessage): Promise<DraftFile[]> {
  return Promise.all(
    attachmentsOf(letter).map(async ({ filename, contentType, index }) => {
      const blob = await fetchAttachment(address, index);
      return { filename, contentType, size: blob.size, data: await blobToBase64(blob) };
    }),
  );
}

/** Opens whole or not at all: saving a draft that lacks a part would lose that part with the old copy. */
export async function reopenDraft(stored: LetterAddress): Promise<void> {
  const result = await forDialog(readLetter(stored));
  if (!result) return;
  if (!result.ok || !result.data) return setError(result.ok ? 'message_not_found' : result);
  const letter = result.data;
  // The failure is turned into a value of its own, so that undefined can go on meaning that the
  // wait was given up.
  const attachments = await forDialog(readFiles(stored, letter).catch(() => 'failed' as const));
  if (!attachments) return;
  if (attachments === 'failed') return setError('attachment_failed');
  const { to = '', cc = '', bcc = '', subject = '', inReplyTo, references } = letter;
  // A draft stored without HTML is made into markup from its plain text, as the editor works on
  // HTML.
  const html = letter.bodyHtml || plainLine(plainBodyOf(letter));
  // Closed only now, so a failure above leaves the letter on the screen.
  openLetter.value = undefined;
  // The address of the old copy goes along as stored. The left-out files are looked up by subject
  // and body, so both must be passed just as they were read here.
  await startLetter({
    ...blankDraft(stored.mailbox),
    to,
    cc,
    bcc,
    subject,
    html,
    includeSignature: !!parseBody(html).querySelector('.vx-sig'),
    attachments,
    inReplyTo,
    references,
    stored,
    leftOut: rememberedLeftOut({ mailbox: stored.mailbox, subject, html }),
  });
}
