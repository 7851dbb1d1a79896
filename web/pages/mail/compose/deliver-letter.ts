/*
 * Turns a draft into a request, and sends it or stores it in Drafts. Both paths build the body
 * with `outgoing`, and once the server has accepted it they move the old stored copy to the trash
 * and reload the inbox. They differ on failure: `deliverCompose` returns it for the open sheet to
 * show, while `saveDraft` runs without a sheet and must find a place for the letter itself.
 */
import { Send } from 'lucide-preact';
import type { OutgoingLetter } from '#contract/mail/outgoing-letter.ts';
import type { BodyOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { markupOf } from '#core/outside-text/sanitise-mail.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { createTypedSave } from '#ui/form/form-save.ts';
import { senderNameFor } from '../accounts/profiles.ts';
import { notifySent } from '../alerts/announce.ts';
import { withProgressCard } from '../frame/progress-card.tsx';
import { loadInbox } from '../inbox/load-inbox.ts';
import { textOfBody } from '../reader/letter-text.ts';
import { parseBody } from '../reader/quoted-history.ts';
import { setError, setNotice } from '../session/banner.ts';
import { isSessionError, mailCall } from '../session/mail-call.ts';
import { isSignature, removeSignatures } from '../signatures/signature-block.ts';
import { signatures } from '../signatures/signature-list.ts';
import { type ComposeDraft, interruptLetter, parkedDrafts, whileStoring } from './compose-draft.ts';
import { rememberLeftOut } from './left-out-files.ts';

/** The automatic signature alone makes no letter worth keeping. */
export function draftHasContent({ to, cc, bcc, subject, attachments, html }: ComposeDraft): boolean {
  if (to || cc || bcc || subject || attachments.length > 0) return true;
  // The signature is taken out of a parsed body, so the draft's own `html` keeps it. Text left
  // over counts as content, and so does a picture without any text.
  const body = parseBody(html);
  const signature = body.querySelector('.vx-sig');
  if (signature && isSignature(signature, signatures.peek())) signature.remove();
  return body.textContent.trim() !== '' || !!body.querySelector('img');
}

/**
 * Renames `from` to `mailbox` and leaves out what concerns just this device, such as a file's
 * `size`. An empty `references` list becomes undefined, which JSON omits.
 */
function outgoing(draft: ComposeDraft): OutgoingLetter {
  const { from: mailbox, to, cc, bcc, subject, inReplyTo, references } = draft;
  const body = parseBody(draft.html);
  if (!draft.includeSignature) removeSignatures(body);
  return {
    mailbox,
    to,
    cc,
    bcc,
    subject,
    body: textOfBody(body),
    html: markupOf(body),
    inReplyTo: inReplyTo || undefined,
    references: references?.length ? references : undefined,
    attachments: draft.attachments.map(({ filename, contentType, data }) => ({ filename, contentType, data })),
  };
}

/** The server has the letter by now, so nothing that fails here is a failure of the send or the save. */
async function tidyUp({ stored }: ComposeDraft): Promise<void> {
  // The old copy goes after the new one is accepted, never before, so a failed request cannot cost
  // the person both. If trashing fails, the error says that the old draft is still there.
  if (stored) {
    const body = { mailbox: stored.mailbox, folder: stored.folder, uids: [stored.uid] };
    const result = await mailCall('POST /mail/messenger/messages/trash', { body });
    if (!result.ok && !isSessionError(result)) setError('old_draft_kept');
  }
  await loadInbox({ keepError: true });
}

/** One for each letter on screen, since it knows what became of the earlier tries. */
export const createLetterSave = () =>
  createTypedSave((body: BodyOf<'POST /mail/messenger/send'>) => mailCall('POST /mail/messenger/send', { body }));

/** With a `warning`, an earlier version has gone out, and what stands in the sheet is another letter. */
export async function deliverCompose(
  draft: ComposeDraft,
  save: ReturnType<typeof createLetterSave>,
): Promise<{ result: Result; warning?: string | undefined }> {
  const body = { ...outgoing(draft), fromName: senderNameFor(draft.from) || undefined };
  const phases = {
    icon: Send,
    working: {
      title: lang('Sending…', 'Inatuma…'),
      hint: lang('Your message is on its way.', 'Ujumbe wako uko njiani.'),
    },
    finished: { title: lang('Sent', 'Umetumwa'), hint: lang('A copy is in Sent.', 'Nakala ipo kwenye Zilizotumwa.') },
  };
  // Held outside the callback, because the progress card is handed just the result.
  let warning: string | undefined;
  const result = await withProgressCard(phases, async () => {
    const saved = await save(body);
    warning = saved.warning;
    return saved.result;
  });
  if (!result.ok) return { result };
  void notifySent();
  // The stored draft is not trashed here, since the text on screen has not been sent. The inbox is
  // still reloaded, as a letter did go out.
  if (warning) {
    void loadInbox({ keepError: true });
    return { result, warning };
  }
  setNotice(lang('Message sent.', 'Ujumbe umetumwa.'));
  void tidyUp(draft);
  return { result };
}

/** Runs after the sheet has closed. A letter that cannot be stored is parked. */
export async function saveDraft(draft: ComposeDraft): Promise<void> {
  const saved = lang('Draft saved.', 'Rasimu imehifadhiwa.');
  // An empty letter with no stored copy needs no request. One reopened from Drafts and then
  // emptied goes on, so that the empty version replaces the old copy.
  if (!draftHasContent(draft) && !draft.stored) return setNotice(saved);
  setNotice(lang('Saving the draft…', 'Inahifadhi rasimu…'));
  const body = outgoing(draft);
  // The sheet is gone by now, so `whileStoring` keeps the letter on the device until the answer
  // comes.
  const result = await whileStoring(
    draft,
    saveOnce(() => mailCall('POST /mail/messenger/drafts', { body })),
  );
  if (result.ok) {
    setNotice(saved);
    rememberLeftOut(body, draft.leftOut);
    return tidyUp(draft);
  }
  // The end of the session empties the parked list, so this letter joins the interrupted ones,
  // which `resumeLetters` can bring back. Other failures park it for the dock to offer.
  if (isSessionError(result)) return interruptLetter(draft);
  parkedDrafts.value = [...parkedDrafts.value, draft];
  setError('draft_kept_here');
}
