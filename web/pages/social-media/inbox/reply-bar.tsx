/*
 * The box in which a member answers a conversation, with text, files, a quoted message, emoji,
 * quick replies or a voice note. What is being written belongs to the conversation and outlives
 * this component, while a running recording and the drag highlight belong to the component. Every
 * reply passes through send, which checks the sending account, hands the parts to sendReply and
 * puts back whatever did not go.
 */
import { signal, useSignal } from '@preact/signals';
import { X } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { connectionName, type SocialConnection } from '#contract/social-media/connection.ts';
import type { InboxMessage } from '#contract/social-media/inbox.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { joinTexts, textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import { keptOnPage } from '#core/unsaved-work.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { insertAtCaret } from '#ui/form/insert-at-caret.ts';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import type { Take } from '#widgets/voice-recorder/take.ts';
import { clients, connections } from '../social-data.ts';
import type { Conversation } from './conversations.ts';
import { EmojiPicker } from './emoji-picker.tsx';
import { QuickReplies } from './quick-replies.tsx';
import { addressOf, sendReply } from './send-reply.ts';
import { RecordButton, VoiceBar } from './voice-note.tsx';

/**
 * The quote and the starting account are handed to keepSignals under the conversation's id. Files
 * are only held in memory, which is why the guard below has to watch them.
 */
function newDraft(id: string) {
  const quote = signal<InboxMessage>();
  /** The account from which the reply was begun. */
  const from = signal('');
  keepSignals(`social-inbox-quote:${id}`, { quote, from }, { isShared: true });
  return { files: signal<File[]>([]), quote, from };
}

const drafts = new Map<string, ReturnType<typeof newDraft>>();
// Any draft with files counts as unsaved work, not only the one on screen. Using peek reads the
// files without subscribing to them.
keptOnPage.add(() => [...drafts.values()].some(({ files }) => files.peek().length > 0));

/** What is being written stays with its conversation while another one is read. */
export function draftOf({ id }: Conversation) {
  // Must give the same signals on every render. New ones would lose the attached files and the
  // quote.
  const draft = drafts.get(id) ?? newDraft(id);
  drafts.set(id, draft);
  return draft;
}

export const authorOf = ({ isOwnReply, fromName }: InboxMessage) =>
  isOwnReply ? lang('You', 'Wewe') : fromName || lang('Customer', 'Mteja');

export function Quote({ item }: { item: InboxMessage }) {
  // Shows at most 160 characters. A blank body gives the attachment label if there is media, and
  // otherwise only the author's name is shown.
  const text = item.body.trim() ? item.body.slice(0, 160) : item.mediaUrl && lang('📎 Attachment', '📎 Kiambatisho');
  return (
    <blockquote class="inbox-quote">
      <strong>{authorOf(item)}</strong> {text}
    </blockquote>
  );
}

/** Asked when the person has written to another client's account since the reply was begun: it would go out from there. */
async function maySendFrom(begunFrom: string, { first: { connectionId, fromName } }: Conversation): Promise<boolean> {
  // Nothing to ask when no starting account is known or when it is still the current one.
  if (!begunFrom || begunFrom === connectionId) return true;
  const accountOf = (id: string) => connections().data?.find((account) => account.connectionId === id);
  const [before, after] = [accountOf(begunFrom), accountOf(connectionId)];
  // A change of account within the same client needs no question. A missing client is read as an
  // empty id, so two accounts without a client also count as the same. If either account is
  // unknown, the question is asked.
  if (before && after && (before.clientId || '') === (after.clientId || '')) return true;
  // Names the client if it can be found, as that is what the member must tell apart, and otherwise
  // the account.
  const nameOf = (account: SocialConnection) =>
    clients.data?.find(({ clientId }) => clientId === account.clientId)?.name || connectionName(account);
  const [old, current] = [
    before ? nameOf(before) : lang('the former account', 'akaunti ya awali'),
    after ? nameOf(after) : lang('another account', 'akaunti nyingine'),
  ];
  const person = fromName || lang('The customer', 'Mteja');
  return vxConfirm(
    lang(
      `${person} wrote to ${current} while you were typing. Send this reply from ${current}, and not from ${old}?`,
      `${person} aliandika kwa ${current} ulipokuwa unaandika. Utume jibu hili kutoka ${current}, na si ${old}?`,
    ),
    { okText: lang('Send', 'Tuma') },
  );
}

export function ReplyBar({ conversation }: { conversation: Conversation }) {
  const { files, quote, from } = draftOf(conversation);
  const name = `social-inbox:${conversation.id}`;
  const { text } = textDraft(name);
  const input = useRef<HTMLTextAreaElement>(null);
  const take = useSignal<Take>();
  const isDraggedOver = useSignal(false);
  // Choosing a message to quote moves the cursor into the box, so that the answer can be typed at
  // once.
  useEffect(() => {
    if (quote.value) input.current?.focus();
  }, [quote.value]);

  // Any part of a reply counts as begun: text other than spaces, a file, a quote or a running
  // recording.
  const isBegun = Boolean(text.value.trim() || files.value.length > 0 || quote.value || take.value);
  // Remembers the account current when the reply was begun and keeps it while newer messages
  // change the conversation's own. Emptying the box forgets it, so the next reply starts from the
  // account current then.
  useEffect(() => {
    if (!isBegun) from.value = '';
    else if (!from.value) from.value = conversation.first.connectionId;
  }, [isBegun, from]);

  const insert = (words: string) => insertAtCaret(input.current, words);

  // Returns the file at once and asks for its address in the background. If none comes, the file
  // is taken out of the draft again. Comparing by identity removes just this one, even if another
  // has the same name.
  function admit(file: File): File {
    void addressOf(file).then((url) => url ?? (files.value = files.value.filter((kept) => kept !== file)));
    return file;
  }

  /** Only what did not go comes back into the box, so that nothing is sent twice. */
  async function send(written: string, attached: File[]): Promise<boolean> {
    // Both are copied before the first wait, because the member can change the quote, and the
    // effect above can reset the account, while the question or the sending is under way.
    const [quoted, begunFrom] = [quote.value, from.value];
    if (!(await maySendFrom(begunFrom, conversation))) {
      // Puts the starting account back after a refusal, so that another attempt asks again instead
      // of taking the new account as agreed.
      from.value = begunFrom;
      return false;
    }
    const left = await sendReply(conversation, {
      text: written,
      files: attached,
      quotedMessageId: quoted?.messageId,
    });
    // With text, the quote counts as answered once the text has gone, even if a file is left.
    // Without text, all the files must have gone.
    const isAnswered = written ? !left.text : left.files.length === 0;
    // Clears the quote only if it is still the one that was sent, so one chosen in the meantime
    // survives.
    if (isAnswered && quote.value === quoted) quote.value = undefined;
    // What was left comes before anything typed since, which keeps the order in which it was
    // written.
    text.value = joinTexts([left.text, text.value]);
    files.value = [...left.files, ...files.value];
    // True even when parts were left over, since they are back in the draft by now. False means
    // only that the member declined, and the caller then has to keep the content.
    return true;
  }

  // Called without a file when the recording yields nothing to send. Clearing the take first
  // brings the ordinary row of buttons back.
  function endRecording(note?: File) {
    take.value = undefined;
    if (!note) return;
    toast(lang('Sending voice note…', 'Inatuma ujumbe wa sauti…'), 'info');
    // If the member declines the account, the note joins the attached files and is not lost. A
    // note that failed to go has already been put back by send.
    void send('', [note]).then((isSent) => isSent || (files.value = [...files.value, note]));
  }

  function handleDrag(event: DragEvent) {
    // Ignores dragged text and links, which the browser then handles in its usual way.
    if (!event.dataTransfer?.types.includes('Files')) return;
    // Without this on dragover the browser would refuse the drop, and on drop it might open the
    // file in place of the page.
    event.preventDefault();
    // Only dragover turns the highlight on, so both leaving and dropping turn it off.
    isDraggedOver.value = event.type === 'dragover';
    // Each dropped file goes through admit, whose check finishes later, after the file has been
    // added, and can therefore still remove it.
    if (event.type === 'drop') files.value = [...files.value, ...Array.from(event.dataTransfer.files, admit)];
  }

  return (
    <div
      id="sm-inbox-reply"
      class={classNames('inbox-reply', isDraggedOver.value && 'is-dragged-over')}
      onDragOver={handleDrag}
      onDragLeave={handleDrag}
      onDrop={handleDrag}
    >
      {quote.value && (
        <Row justify="between" wrap={false}>
          <Quote item={quote.value} />
          <IconButton
            size="small"
            icon={X}
            label={lang('Remove the quote', 'Ondoa nukuu')}
            onClick={() => (quote.value = undefined)}
          />
        </Row>
      )}
      {take.value ? (
        <VoiceBar take={take.value} onEnd={endRecording} />
      ) : (
        <Row gap="tight">
          <EmojiPicker label={lang('Insert an emoji', 'Weka emoji')} onChoose={insert} />
          <RecordButton onStarted={(started) => (take.value = started)} />
          <QuickReplies onChoose={insert} />
        </Row>
      )}
      <MessageComposer
        id="sm-inbox-reply-input"
        placeholder={lang('Type a reply', 'Andika jibu')}
        name={name}
        inputRef={input}
        files={{ multiple: true, maxBytes: Infinity, admit, attached: files }}
        onSend={send}
      />
    </div>
  );
}
