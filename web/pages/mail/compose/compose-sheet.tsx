/*
 * Shows the sheet in which a letter is written, and decides when it may close. `startWriting`
 * turns the draft into a `Writing`, whose signals the headers, editor, attachments and alert
 * share; sending, saving and closing work on a `snapshot()` of it. A send keeps the sheet open
 * until the server has answered, so a failure can be shown beside the letter. A save closes the
 * sheet at once and goes on in the background. `isHeld` keeps these paths from overlapping.
 */
import { Save, Send } from 'lucide-preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { sameMailbox } from '#contract/mail/account.ts';
import { recipientProblem } from '#contract/mail/outgoing-letter.ts';
import { lang } from '#core/language.ts';
import type { Failure } from '#core/requests/request.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { useCloseGuard } from '#ui/overlay/open-dialog.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { connectExternalAccount } from '../accounts/external-sheet.tsx';
import { clusterByDomain, externalAccountFor, isDefaultMailbox, mailboxList } from '../accounts/mailboxes.ts';
import { openPasswordSheet } from '../accounts/password-sheet.tsx';
import { loadProfiles, senderNameFor } from '../accounts/profiles.ts';
import { askForSenderName } from '../accounts/sender-name-sheet.tsx';
import { openSheet } from '../frame/sheets.ts';
import { errorActions } from '../session/banner.ts';
import { friendlyError } from '../session/error-texts.ts';
import { errorCode } from '../session/mail-call.ts';
import { SignatureMenu } from '../signatures/signature-menu.tsx';
import { AttachButton, AttachmentChips, LeftOutFiles } from './attach-files.tsx';
import { type ComposeDraft, followOpenLetter, parkedDrafts } from './compose-draft.ts';
import { createLetterSave, deliverCompose, draftHasContent, saveDraft } from './deliver-letter.ts';
import { DictateButton, DictationStrip, useDictation } from './dictation-controls.tsx';
import { LetterEditor } from './letter-editor.tsx';
import { RecipientLine } from './recipient-line.tsx';
import { startWriting, type Writing } from './writing.ts';
import './compose-sheet.css';

const saveDraftLabel = () => lang('Save draft', 'Hifadhi rasimu');

/**
 * Resolves to `discard`, `save`, or undefined for further editing. The dialog is not dismissible,
 * so one of its buttons has to be chosen.
 */
function askAboutUnsentLetter() {
  return openSheet<'discard' | 'save'>((close) => {
    const footer = (
      <>
        <Button id="abandonKeep" autofocus onClick={() => close()}>
          {lang('Keep editing', 'Endelea kuhariri')}
        </Button>
        <Button id="abandonDiscard" onClick={() => close('discard')}>
          {lang('Discard', 'Tupa')}
        </Button>
        <Button id="abandonSave" variant="primary" onClick={() => close('save')}>
          {saveDraftLabel()}
        </Button>
      </>
    );
    return (
      <Dialog
        size="small"
        title={lang('Keep this message?', 'Hifadhi ujumbe huu?')}
        dismissible={false}
        footer={footer}
      >
        <p>
          {lang(
            'It has not been sent. Save it as a draft to finish later.',
            'Haujatumwa. Uhifadhi kama rasimu ili umalizie baadaye.',
          )}
        </p>
      </Dialog>
    );
  });
}

/**
 * Turns a failed send into the alert below the letter. If the error is one that a password can
 * mend, the alert also gets a button for connecting the mailbox.
 */
function showSendFailure({ alert, fields, clearFail }: Writing, failure: Failure): void {
  const [email, code] = [fields.from.value, errorCode(failure)];
  const needsPassword = lang(
    `${email} needs its password before it can send.`,
    `${email} inahitaji nenosiri lake ili itume.`,
  );
  // The address is the one that failed, read when the alert was made, so a later change of sender
  // does not redirect the button. The alert stays if connecting is given up.
  async function connect() {
    const isConnected = externalAccountFor(email)
      ? await connectExternalAccount(email)
      : await openPasswordSheet({ email, mode: 'existing' });
    if (isConnected) clearFail();
  }
  alert.value = {
    text: code === 'mailbox_password_required' ? needsPassword : friendlyError(failure),
    action: errorActions(code).includes('password') && {
      id: 'cConnect',
      label: lang('Connect mailbox', 'Unganisha sanduku'),
      run: () => void connect(),
    },
  };
}

/** The sheets that a send may need open above this one, so the letter stays as it is. Answers whether it went. */
async function send(writing: Writing, save: ReturnType<typeof createLetterSave>): Promise<boolean> {
  // The whole send works on this one snapshot, so the checks and the delivery see the same letter.
  const draft = writing.snapshot();
  const problem = recipientProblem(draft);
  writing.alert.value = problem ? { text: friendlyError(problem) } : undefined;
  // The order matters: with a recipient problem nobody is asked for a name, and a stored name
  // skips the question. Giving no name ends the send without an alert.
  if (problem || !(senderNameFor(draft.from) || (await askForSenderName(draft.from)))) return false;
  const { result, warning } = await deliverCompose(draft, save);
  if (!result.ok) showSendFailure(writing, result);
  else if (warning) writing.fail(warning);
  // A warning counts as not gone, although the result is ok: an earlier version was sent, and the
  // sheet must stay open for the text that differs from it.
  return result.ok && !warning;
}

function Headers({
  writing: { fields, renewSignature },
  onFromChange,
}: {
  writing: Writing;
  onFromChange: () => void;
}) {
  // Cc and Bcc start out visible if the draft fills them. Otherwise each is a button on the To
  // line, and pressing it swaps the button for the field.
  const [shown, setShown] = useState({ cc: !!fields.cc.value, bcc: !!fields.bcc.value });
  const from = fields.from.value;
  // The current sender is put in front and filtered out of the rest, so it is listed exactly once
  // even if `mailboxList` lacks it. Without it the select would have no option for its value.
  const mailboxes = [from, ...mailboxList.value.filter((address) => !sameMailbox(address, from))].toSorted();
  const copies = [
    { name: 'cc', id: 'cCc', label: 'Cc' },
    { name: 'bcc', id: 'cBcc', label: 'Bcc' },
  ] as const;

  // Dictation is cancelled first. `renewSignature` is given no address, so the new sender must be
  // in the field before it is called.
  function changeFrom(address: string) {
    onFromChange();
    fields.from.value = address;
    renewSignature();
    // Without its name, the letter would ask for one that is stored already.
    if (!senderNameFor(address)) void loadProfiles([address]);
  }

  return (
    <>
      <div class="compose-line">
        <label for="cFrom">{lang('From', 'Kutoka')}</label>
        <select id="cFrom" value={from} onChange={({ currentTarget }) => changeFrom(currentTarget.value)}>
          {clusterByDomain(mailboxes).map(({ domain, emails }) => (
            <optgroup key={domain} label={domain}>
              {emails.map((address) => (
                <option key={address} value={address}>
                  {isDefaultMailbox(address) ? `${address} (${lang('default', 'chaguo-msingi')})` : address}
                </option>
              ))}
            </optgroup>
          ))}
        </select>
      </div>
      <RecipientLine id="cTo" label={lang('To', 'Kwa')} field={fields.to} autoFocus={!fields.to.value}>
        {copies
          .filter(({ name }) => !shown[name])
          .map(({ name, label }) => (
            <Button key={name} variant="ghost" size="small" onClick={() => setShown({ ...shown, [name]: true })}>
              {label}
            </Button>
          ))}
      </RecipientLine>
      {copies.map(({ name, ...line }) => shown[name] && <RecipientLine key={name} {...line} field={fields[name]} />)}
      <div class="compose-line">
        <label for="cSubject">{lang('Subject', 'Mada')}</label>
        <input
          id="cSubject"
          autocomplete="off"
          value={fields.subject.value}
          onInput={({ currentTarget }) => (fields.subject.value = currentTarget.value)}
        />
      </div>
    </>
  );
}

function AlertLine({ writing: { alert, clearFail } }: { writing: Writing }) {
  if (!alert.value) return null;
  const { text, action } = alert.value;
  const button = action && (
    <Button id={action.id} size="small" onClick={action.run}>
      {action.label}
    </Button>
  );
  return (
    <Notice tone="danger" actions={button} onDismiss={clearFail}>
      {text}
    </Notice>
  );
}

function ComposeSheet({ first, close }: { first: ComposeDraft; close: () => void }) {
  // The initialisers run once per sheet. A new `Writing` on a later render would drop what was
  // typed, and a new save would forget the earlier tries.
  const [writing] = useState(() => startWriting(first));
  const [save] = useState(createLetterSave);
  const dictation = useDictation(writing);
  /** While it is being sent, or the person is asked what to do with it. */
  const isHeld = useRef(false);
  // Registers this letter to be kept on the device while the sheet is open. The returned function
  // ends that on unmount. A letter without content answers undefined, so nothing is kept for it.
  useEffect(() => {
    return followOpenLetter(() => {
      const letter = writing.snapshot();
      return draftHasContent(letter) ? letter : undefined;
    });
  }, []);

  // The snapshot is taken before the sheet closes, and the saving outlives it. During a send this
  // does nothing, so a letter on its way is not stored as a draft as well.
  function saveAndClose() {
    if (isHeld.current) return;
    void saveDraft(writing.snapshot());
    close();
  }

  // The hold is released in `finally`, so a send that throws does not leave the sheet locked. The
  // sheet closes just when the letter went without a warning.
  async function sendAndClose() {
    isHeld.current = true;
    if (await send(writing, save).finally(() => (isHeld.current = false))) close();
  }

  // Answers whether the sheet may close. It refuses during a send, an open question or the reading
  // of a file, and agrees at once if the letter has no content. For `save` it answers false,
  // because `saveAndClose` closes the sheet itself; the hold must be released before that call, or
  // it would return without saving.
  useCloseGuard(async () => {
    if (isHeld.current || writing.isReading()) return false;
    dictation.cancel();
    if (!draftHasContent(writing.snapshot())) return true;
    isHeld.current = true;
    const choice = await askAboutUnsentLetter().finally(() => (isHeld.current = false));
    if (choice === 'save') saveAndClose();
    return choice === 'discard';
  });

  // Saving waits for files being read, which would otherwise be absent from the snapshot. Sending
  // also waits for dictation, whose text may still be to come.
  const saving = { id: 'saveDraft', disabled: writing.isReading(), onClick: saveAndClose };
  const footer = (
    <>
      <div class="compose-tools">
        <AttachButton writing={writing} />
        <SignatureMenu writing={writing} />
        <DictateButton dictation={dictation} />
      </div>
      {isPhoneLayout.value ? (
        <IconButton {...saving} icon={Save} label={saveDraftLabel()} />
      ) : (
        <Button {...saving}>{saveDraftLabel()}</Button>
      )}
      <Button
        id="sendCompose"
        variant="primary"
        icon={Send}
        disabled={!!dictation.state.value || writing.isReading()}
        onClick={sendAndClose}
      >
        {WORDS.send()}
      </Button>
    </>
  );

  // The title comes from the draft as it was opened, so it does not change while the subject is
  // typed.
  return (
    <Dialog
      class="compose-sheet"
      size="large"
      flush
      title={first.subject || lang('New message', 'Ujumbe mpya')}
      footer={footer}
    >
      <Headers writing={writing} onFromChange={dictation.cancel} />
      <LetterEditor writing={writing} autoFocus={!!first.to} />
      <div class="compose-notes">
        <AttachmentChips writing={writing} />
        <LeftOutFiles writing={writing} />
        <DictationStrip dictation={dictation} />
        <AlertLine writing={writing} />
      </div>
    </Dialog>
  );
}

/**
 * Takes the letter off the parked list, since the sheet now holds it. The match is by identity: a
 * copy of a parked draft would leave the original in the list, to be offered again.
 */
export function openComposeSheet(draft: ComposeDraft) {
  parkedDrafts.value = parkedDrafts.peek().filter((parked) => parked !== draft);
  return openSheet((close) => <ComposeSheet first={draft} close={close} />);
}
