/*
 * Draws the box for writing to a conversation or a thread, with format buttons and completions.
 * What is typed lives in a draft named after the place. Buttons and completions both go through
 * `replace`, which edits the textarea and then copies its value to the draft. On sending, the
 * message is added on this device and its delivery is started, its tags are counted, and the bot
 * is asked if the text mentions it.
 */
import { useSignal } from '@preact/signals';
import { Bold, Code, Italic, Link, List, Smile, Strikethrough, TextQuote } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import { type ChatConversation, draftName, uid } from '../chat-state.ts';
import { conversationName } from '../conversations/conversations.ts';
import { bumpTagCounts } from '../finding/tags.ts';
import { TW } from '../host-page.ts';
import { extractXrefs } from '../messages/message-rules.ts';
import { addMessage, deliver } from '../messages/messages.ts';
import { announceTyping } from '../people/presence.ts';
import { askBot, mentionsBot } from './ai-bot.ts';
import { EmojiPicker } from './emoji-picker.tsx';
import { useAutocomplete } from './use-autocomplete.tsx';

/**
 * Each pair goes around the selected text: `sale` becomes `**sale**`. Quote and bullet only put a
 * mark before the selection, wherever in the line it starts. The labels are functions, so the
 * language is read at each drawing and not once at loading.
 */
const FORMATS = [
  { icon: Bold, label: () => lang('Bold', 'Nzito'), before: '**', after: '**' },
  { icon: Italic, label: () => lang('Italic', 'Mlazo'), before: '*', after: '*' },
  { icon: Strikethrough, label: () => lang('Strikethrough', 'Kata'), before: '~~', after: '~~' },
  { icon: Code, label: () => lang('Code', 'Msimbo'), before: '`', after: '`' },
  { icon: TextQuote, label: () => lang('Quote', 'Nukuu'), before: '> ', after: '' },
  { icon: List, label: () => lang('Bullet', 'Orodha'), before: '• ', after: '' },
];

/**
 * Hands the file back unchanged; the notice is all it adds.
 */
function noteAttachment(file: File): File {
  toast(
    lang(
      `Attached ${file.name}. Only its name and size are sent, not the file.`,
      `${file.name} limeambatishwa. Jina na ukubwa tu hutumwa, si faili lenyewe.`,
    ),
    'info',
  );
  return file;
}

function sendMessage(place: { channel: string; threadOf: string | undefined }, text: string, files: File[]): boolean {
  // Sizes are always given in KB with one decimal: 1536 bytes read as `1.5 KB`, and 10 bytes as
  // `0.0 KB`.
  const attachments = files.map(({ name, size }) => ({ id: uid('a'), name, size: `${(size / 1024).toFixed(1)} KB` }));
  // `addMessage` comes first because `deliver` works on the message it returns. The delivery is
  // not awaited, so a slow server does not hold up the steps below.
  void deliver(addMessage({ ...place, text, attachments, xrefs: extractXrefs(text, TW.value) }));
  bumpTagCounts(text);
  // The bot gets the same place, so a question asked in a thread is answered in that thread.
  if (mentionsBot(text)) void askBot(text, place);
  // Given before the delivery is settled, so it does not tell whether the server took the message.
  return true;
}

/** `rewrite` is given the selected text, and answers what takes its place. */
function FormatBar({ rewrite }: { rewrite: (change: (selected: string) => string) => void }) {
  const emojiButton = useRef<HTMLSpanElement>(null);
  const isPicking = useSignal(false);

  async function insertLink() {
    // No answer, or one of blanks alone, leaves the text as it was. Otherwise the address takes
    // the place of the selection.
    const address = (await vxPrompt('URL:'))?.trim();
    if (address) rewrite(() => address);
  }

  return (
    <div class="chat-format-bar">
      {FORMATS.map(({ icon, label, before, after }) => (
        <IconButton
          size="small"
          icon={icon}
          label={label()}
          onClick={() => rewrite((selected) => before + selected + after)}
        />
      ))}
      <IconButton size="small" icon={Link} label={lang('Link', 'Kiungo')} onClick={() => void insertLink()} />
      <span ref={emojiButton}>
        <IconButton size="small" icon={Smile} label="Emoji" onClick={() => (isPicking.value = !isPicking.value)} />
      </span>
      {isPicking.value && (
        <EmojiPicker
          anchor={emojiButton}
          onPick={(emoji) => rewrite(() => emoji)}
          onClose={() => (isPicking.value = false)}
        />
      )}
    </div>
  );
}

export function Composer({
  conversation,
  threadOf,
}: {
  conversation: ChatConversation;
  /**
   * The message whose thread is answered. With it, the box has no format buttons and takes no
   * files.
   */
  threadOf?: string | undefined;
}) {
  // A thread has its own draft, apart from that of its conversation. `MessageComposer` is given
  // the same name below, and the two must stay equal.
  const place = draftName(threadOf ?? conversation.id);
  const { text: draft } = textDraft(place);
  const input = useRef<HTMLTextAreaElement>(null);
  // `replace` is declared further down but is hoisted, and it looks up the textarea only when it
  // runs.
  const autocomplete = useAutocomplete(input, replace);
  const name = (conversation.kind === 'channel' ? '#' : '') + conversationName(conversation);

  function replace(from: number, to: number, text: string) {
    if (!input.current) return;
    input.current.focus();
    // `end` leaves the caret behind the new text. This call fires no input event, so the draft has
    // to be set by hand on the next line, and `handleInput` does not run for it.
    input.current.setRangeText(text, from, to, 'end');
    draft.value = input.current.value;
  }

  function rewriteSelection(change: (selected: string) => string) {
    // With nothing selected both ends are equal and `change` gets an empty text: Bold then puts
    // `****` at the caret. The offsets come from the textarea but cut the draft, which works only
    // while the two hold the same text.
    const { selectionStart: from = 0, selectionEnd: to = 0 } = input.current ?? {};
    replace(from, to, change(draft.value.slice(from, to)));
  }

  function handleInput() {
    // Typing in a thread is announced for the whole conversation, not for the thread. The event
    // reaches this handler by bubbling from the textarea to the element around it.
    announceTyping(conversation.id);
    autocomplete.follow();
  }

  return (
    <>
      {!threadOf && <FormatBar rewrite={rewriteSelection} />}
      <div onInput={handleInput}>
        <MessageComposer
          id={threadOf ? 'vxThreadInput' : 'vxChatComposerInput'}
          placeholder={
            threadOf ? lang('Reply in thread...', 'Jibu hapa...') : lang(`Message ${name}`, `Andika kwa ${name}`)
          }
          name={place}
          inputRef={input}
          maxLength={20_000}
          files={threadOf ? undefined : { multiple: true, textWins: true, maxBytes: Infinity, admit: noteAttachment }}
          onKeyDown={autocomplete.handleKey}
          onSend={(text, files) => sendMessage({ channel: conversation.id, threadOf }, text, files)}
        />
      </div>
      {autocomplete.list}
    </>
  );
}
