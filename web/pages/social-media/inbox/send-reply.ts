/*
 * Sends replies from an inbox conversation and shows each one in the thread before the server
 * lists it. sendReply takes the text and then the files; for each, sendOne puts a bubble in
 * pendingReplies, posts the content, then swaps the bubble for a sent one or takes it out on
 * failure. withPendingReplies adds the bubbles to the server's items until the same reply is found
 * among them. Uploads are shared by file, so attaching a file early and sending it later use one
 * upload.
 */
import { signal } from '@preact/signals';
import type { BodyOf } from '#contract/requests.ts';
import { providerLabel } from '#contract/social-media/connection.ts';
import { chatPhone, type InboxMessage } from '#contract/social-media/inbox.ts';
import type { ClientScope, ReplyContent } from '#contract/social-media/social-requests.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { tellWarning } from '#ui/form/use-form.ts';
import { uploadMedia } from '../media/upload-media.ts';
import { failedAs, scope, socialData } from '../social-data.ts';
import type { Conversation } from './conversations.ts';
import { inbox } from './inbox-store.ts';

/**
 * Falls well inside the 45 seconds below, so the reloaded inbox can take over from a bubble before
 * its time is up.
 */
const RELOAD_AFTER_MS = 6000;
const PENDING_FOR_MS = 45_000;

interface PendingReply extends InboxMessage {
  /** What the thread held before it. An earlier reply in the same words is not this one. */
  earlier: ReadonlySet<string>;
}

/** Replies made here, shown until the server's inbox holds them too. */
const pendingReplies = signal<PendingReply[]>([]);
const LOCAL_PREFIX = 'local-';
/**
 * Keyed by the File object itself, and weakly, so an entry does not keep a dropped file in memory.
 */
const uploads = new WeakMap<File, Promise<string | undefined>>();
let localCount = 0;

/** The network knows no such message yet. */
export const isUnconfirmed = ({ messageId }: InboxMessage) => messageId.startsWith(LOCAL_PREFIX);

export function withPendingReplies({ id, items }: Conversation): InboxMessage[] {
  // Equal words are enough when there are any. Two replies without text match only if their file
  // address is the same.
  const saysTheSame = (item: InboxMessage, { body, mediaUrl }: PendingReply) =>
    item.body.trim() === body && (body !== '' || item.mediaUrl === mediaUrl);
  // A bubble still 'sending' stays whatever the server holds. Once sent, it gives way to an item
  // with its id or to a new own reply with the same content. If the thread already held "Thanks",
  // that item's id is in earlier, so it cannot hide a second "Thanks".
  const hasArrived = (reply: PendingReply) =>
    reply.waStatus === 'sent' &&
    items.some(
      (item) =>
        item.messageId === reply.messageId ||
        (item.isOwnReply && !reply.earlier.has(item.messageId) && saysTheSame(item, reply)),
    );
  return [...items, ...pendingReplies.value.filter((reply) => reply.parentId === id && !hasArrived(reply))];
}

async function upload(file: File): Promise<string | undefined> {
  const result = await uploadMedia(file, { query: { tenantId: tenantId() } });
  if (result.ok) return result.data.url;
  // Forgets the failed attempt so that the next addressOf call starts a new upload. It runs after
  // the await, when addressOf has already stored the promise.
  uploads.delete(file);
  toast(
    failureText(
      result,
      failedAs(
        lang('Upload failed: ', 'Imeshindwa kupakia: '),
        lang('unknown', 'haijulikani'),
        lang('Upload error', 'Hitilafu ya kupakia'),
      ),
    ),
    'error',
  );
  return undefined;
}

/** Each file is uploaded once, as soon as it is attached. Nothing when that failed. */
export function addressOf(file: File): Promise<string | undefined> {
  const started = uploads.get(file) ?? upload(file);
  uploads.set(file, started);
  return started;
}

/**
 * Finds the old bubble by object identity, not by id. Without before it only adds, without after
 * it only removes, and a bubble that has already gone does no harm. The array is replaced, not
 * changed in place, because a signal notifies its readers only when its value is assigned anew.
 */
function swapPending(before: PendingReply | undefined, after?: PendingReply): void {
  pendingReplies.value = [...pendingReplies.value.filter((reply) => reply !== before), ...(after ? [after] : [])];
}

type Addressed = Omit<BodyOf<'POST /social-media/inbox/reply'>, 'tenantId'>;

async function post(body: Addressed) {
  const result = await socialData.call('POST /social-media/inbox/reply', { body });
  // An answer with success false and no replyId is turned into a failure. With a replyId it still
  // counts as sent.
  return result.ok && !result.data.success && !result.data.replyId ? ({ ...result, ok: false } as const) : result;
}

/** For each conversation's text, which may be corrected after a lost reply. A file is only sent again. */
const textSaves = new Map<string, ReturnType<typeof createPostSave>>();
const createPostSave = () => createTypedSave(post);

function send(conversationId: string, content: Addressed) {
  const save = (!content.mediaUrl && textSaves.get(conversationId)) || createPostSave();
  if (!content.mediaUrl) textSaves.set(conversationId, save);
  return save(content);
}

/**
 * Answers true only when the reply went without a warning. After a warning the bubble stays as
 * sent, yet sendReply hands the text or file back to its caller.
 */
async function sendOne({ id, first, items }: Conversation, content: ReplyContent & ClientScope): Promise<boolean> {
  const { text: body = '', mediaUrl, quotedMessageId } = content;
  const { connectionId, provider, type } = first;
  const own = { connectionId, provider, type, parentId: id, fromName: '', fromId: connectionId, isOwnReply: true };
  const bubble = {
    ...own,
    mediaUrl,
    quotedMessageId,
    body,
    earlier: new Set(items.map(({ messageId }) => messageId)),
    messageId: LOCAL_PREFIX + (localCount += 1),
    timestamp: new Date().toISOString(),
    waStatus: 'sending',
  };
  swapPending(undefined, bubble);

  const { result, sent: said, warning } = await send(id, { connectionId, messageId: first.messageId, ...content });
  if (!result.ok) {
    swapPending(bubble);
    const wording = {
      fallback: lang('Failed to send', 'Imeshindwa kutuma'),
      unreachable: lang('Network error sending', 'Hitilafu ya mtandao wakati wa kutuma'),
    };
    toast(failureText(result, { ...wording, order: ['hint', 'message', 'error'] }), 'error');
    return false;
  }
  // Takes the words the save reports as sent, since these are compared with the server's items.
  // Without a replyId the local id stays, and isUnconfirmed remains true.
  const sent = {
    ...bubble,
    body: said.text ?? '',
    messageId: result.data.replyId ?? bubble.messageId,
    waStatus: 'sent',
  };
  swapPending(bubble, sent);
  // The sent bubble leaves after this time even if no matching item has come.
  setTimeout(() => swapPending(sent), PENDING_FOR_MS);
  if (warning) tellWarning(warning);
  return !warning;
}

/** A reply that was deleted must not come back as a pending one. */
export function forgetPendingReply(messageId: string): void {
  swapPending(pendingReplies.value.find((reply) => reply.messageId === messageId));
}

export interface Reply {
  text: string;
  files: File[];
  quotedMessageId?: string | undefined;
}

/** Sends the text and then each file, one after another; a failure does not stop the rest. Answers what did not go. */
export async function sendReply(conversation: Conversation, { text, files, quotedMessageId }: Reply): Promise<Reply> {
  // Another client may be chosen before the last of them has gone.
  const client = scope();
  const quote = chatPhone(conversation.id) ? { quotedMessageId } : {};
  const left: Reply = { text: '', files: [] };
  if (text && !(await sendOne(conversation, { ...client, text, ...quote }))) left.text = text;
  for (const file of files) {
    const mediaUrl = await addressOf(file);
    // The quote goes with the text if there is one. With text and two files only the text carries
    // it; with two files alone both do.
    if (!mediaUrl || !(await sendOne(conversation, { ...client, mediaUrl, ...(!text && quote) })))
      left.files.push(file);
  }
  // Timed from the end of the last send, and set even when some of them failed.
  setTimeout(() => void inbox().reload({ quietly: true }), RELOAD_AFTER_MS);

  const network = providerLabel(conversation.first.provider);
  const filesSent = lang(
    `${counted(files.length, 'file')} sent on ${network}`,
    `Faili ${files.length} zimetumwa kwa ${network}`,
  );
  if (!left.text && left.files.length === 0)
    toast(files.length > 0 ? filesSent : lang(`Reply sent on ${network}`, `Jibu limetumwa kwa ${network}`));
  return left;
}
