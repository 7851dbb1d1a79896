/*
 * Shows the WhatsApp conversations and lets the user read and answer them. All panes draw from the
 * shared inbox list, which is reloaded quietly every ten seconds; between reloads, change edits
 * one conversation in place of a new request, after it is marked read or answered. Inbox remembers
 * only the phone number of the open conversation and looks the conversation up at each render.
 * Replies are possible while the customer's last message is less than 24 hours old.
 */
import { useSignal } from '@preact/signals';
import { ArrowLeft, MessageCircle } from 'lucide-preact';
import { useEffect, useMemo } from 'preact/hooks';
import { HOUR_MS } from '#contract/durations.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { WhatsAppConversation } from '#contract/social-media/whatsapp-requests.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { usePolling } from '#core/time/polling.ts';
import { failedWith, messagingChecks, messagingData } from '#features/messaging-data.ts';
import { sendWhatsAppMessage } from '#features/whatsapp/sending.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { tellWarning } from '#ui/form/use-form.ts';
import { Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { MediaView } from '#widgets/media-view.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import './inbox.css';

const POLL_MS = 10_000;
/**
 * Translates WhatsApp's status words into those of the message thread; only read changes, to seen.
 * A status that is not listed gives undefined, so the message carries no delivery mark.
 */
const DELIVERIES = new Map(
  Object.entries({ sent: 'sent', delivered: 'delivered', read: 'seen', failed: 'failed' } as const),
);

const inbox = messagingData.list('GET /social-media/whatsapp/messages', 'conversations?');

/** Infinite when the customer never wrote, or at no readable time. */
function waHoursSinceLastInbound({ messages }: WhatsAppConversation): number {
  // Takes the last message that is not the user's own, which relies on the messages being in order
  // from oldest to newest. With no such message the empty string is parsed, giving NaN, and the
  // function answers Infinity.
  const wroteAt = Date.parse(messages.findLast(({ isOwnReply }) => !isOwnReply)?.timestamp ?? '');
  return Number.isNaN(wroteAt) ? Infinity : (Date.now() - wroteAt) / HOUR_MS;
}

function change(phone: string, changes: (conversation: WhatsAppConversation) => Partial<WhatsAppConversation>): void {
  // Only the conversation with this phone is copied and changed; the others keep their identity,
  // and an unknown phone changes nothing. The changes are computed from the conversation as it is
  // in the list now, so a message that a reload has just brought in is not overwritten.
  inbox.update((all) => all.map((other) => (other.phone === phone ? { ...other, ...changes(other) } : other)));
}

async function markRead(phone: string): Promise<void> {
  // With keepalive the browser lets the request finish even if the page is left right after
  // opening the conversation.
  const { ok } = await messagingChecks.call('POST /social-media/whatsapp/messages/read', {
    body: { phone },
    keepalive: true,
  });
  // The mark is cleared only once the server has accepted it. After a failure the conversation
  // stays unread here too, in agreement with the server.
  if (ok) change(phone, () => ({ unread: false }));
}

/**
 * The recipient and connection are fixed when the function is made, so each conversation needs a
 * save of its own.
 */
const createReply = ({ phone, connectionId }: WhatsAppConversation) =>
  createTypedSave((text: string) => sendWhatsAppMessage({ to: phone, type: 'text', text, connectionId }));

/** What was corrected too late stays in the box, for another message. */
async function reply(save: ReturnType<typeof createReply>, phone: string, text: string): Promise<boolean> {
  // The result may hold a text in sent other than the one passed in, so the thread below shows
  // sent and not text.
  const { result, sent, warning } = await save(text);
  // Nothing is added to the thread on failure, and false tells the composer that the text was not
  // dealt with.
  if (!result.ok) {
    const opening = lang('Could not send: ', 'Imeshindwa kutuma: ');
    toast(failureText(result, failedWith({ opening })), 'error');
    return false;
  }
  // One moment serves as the id, the message's time and the conversation's time, so the thread and
  // the list agree.
  const timestamp = new Date().toISOString();
  const message = { messageId: `local-${timestamp}`, body: sent, isOwnReply: true, timestamp, waStatus: 'sent' };
  change(phone, ({ messages }) => ({ last: sent, ts: timestamp, messages: [...messages, message] }));
  if (warning) tellWarning(warning);
  // False even though the message went out, so that the later correction is not cleared away with
  // it.
  return !warning;
}

function Conversation({ conversation, onBack }: { conversation: WhatsAppConversation; onBack: () => void }) {
  const { phone, name, unread, messages } = conversation;
  // Worked out at each render. Exactly 24 hours already counts as closed, and so does a customer
  // who never wrote, since Infinity passes the same test.
  const isClosed = waHoursSinceLastInbound(conversation) >= 24;
  // Each reload may bring a new object for the same conversation. Depending on the phone alone
  // keeps one save function through those reloads, so a reply under way is not cut off from what
  // was typed.
  const save = useMemo(() => createReply(conversation), [phone]);
  // Runs on opening and again whenever a reload turns unread back on while the conversation is in
  // view. When markRead clears it the effect runs once more and does nothing.
  useEffect(() => {
    if (unread) void markRead(phone);
  }, [unread]);

  // Messages are keyed by position, so a local reply that is replaced by the server's copy in the
  // same place keeps its element although its id differs. Media takes the place of the text when a
  // message has both. The composer is disabled once the window is closed, because such a reply
  // would be refused.
  return (
    <Card
      title={name}
      description={formatPhone(phone)}
      actions={isPhoneLayout.value && <IconButton icon={ArrowLeft} label={WORDS.back()} onClick={onBack} />}
    >
      <Stack gap="small">
        <MessageThread
          messages={messages}
          messageKey={(_message, index) => String(index)}
          describe={({ body, mediaUrl, isOwnReply, timestamp, waStatus = '' }) => ({
            author: isOwnReply ? lang('You', 'Wewe') : name,
            own: isOwnReply,
            sentAt: timestamp,
            body: mediaUrl ? <MediaView url={mediaUrl} /> : body,
            delivery: DELIVERIES.get(waStatus),
          })}
        />
        {isClosed && (
          <Notice tone="warning">
            {lang(
              'The 24-hour window is closed. WhatsApp refuses free text until this person writes again; only an approved template can be sent.',
              'Muda wa saa 24 umeisha. WhatsApp hukataa maandishi huru hadi mtu huyu aandike tena; kiolezo kilichoidhinishwa pekee kinaweza kutumwa.',
            )}
          </Notice>
        )}
        <MessageComposer
          id="waReplyInput"
          name={`whatsapp:${phone}`}
          disabled={isClosed}
          placeholder={lang('Type a reply', 'Andika jibu')}
          onSend={(text) => reply(save, phone, text)}
        />
      </Stack>
    </Card>
  );
}

interface ConversationListProps {
  conversations: WhatsAppConversation[];
  /**
   * Empty when no conversation is open, in which case no row is selected.
   */
  openPhone: string;
  onOpen: (phone: string) => void;
}

function ConversationList({ conversations, openPhone, onOpen }: ConversationListProps) {
  const search = useSignal('');
  const text = search.value.trim().toLowerCase();
  // An empty search matches everything, because every string includes the empty one. Missing names
  // and phones are compared as empty text, so they cannot break the search.
  const found = conversations.filter(({ name, phone }) =>
    // 0712… finds 255712….
    [name?.toLowerCase(), phone, phone?.replace(/^255/, '0')].some((known) => (known ?? '').includes(text)),
  );
  return (
    <Card>
      <Stack gap="small">
        <SearchBox value={search.value} onInput={(typed) => (search.value = typed)} />
        {found.length === 0 && (
          <p class="muted">
            {lang('No conversation matches that search.', 'Hakuna mazungumzo yanayolingana na utafutaji huo.')}
          </p>
        )}
        <div class="wa-conversations">
          <ItemList label={lang('Conversations', 'Mazungumzo')}>
            {found.map(({ phone, name, saved, unread, last, ts }) => (
              <Item
                key={phone}
                selected={phone === openPhone}
                onClick={() => onOpen(phone)}
                leading={<Avatar name={name} />}
                title={
                  unread ? (
                    <strong>
                      {name}
                      <span class="wa-unread" role="img" aria-label={lang('Unread', 'Haijasomwa')} />
                    </strong>
                  ) : (
                    name
                  )
                }
                detail={
                  <>
                    {!saved && <div>{formatPhone(phone)}</div>}
                    <div class="wa-last">{last}</div>
                    <Text size="small">{formatCalendarDate(ts)}</Text>
                  </>
                }
              />
            ))}
          </ItemList>
        </div>
      </Stack>
    </Card>
  );
}

/** The list beside the open conversation; a phone shows one of the two. */
export function Inbox() {
  // The phone is kept and not the conversation, because reloads and local changes replace the
  // objects and a kept one would go stale.
  const openPhone = useSignal('');
  useFresh(inbox);
  // A quiet reload, as opposed to the first load, is meant to pass without disturbing the reader.
  usePolling(() => inbox.reload({ quietly: true }), POLL_MS);

  function panes(conversations: WhatsAppConversation[]) {
    if (conversations.length === 0) {
      return (
        <Card>
          <EmptyState icon={MessageCircle}>{lang('No conversations yet.', 'Bado hakuna mazungumzo.')}</EmptyState>
        </Card>
      );
    }
    // Undefined when nothing is chosen or when the chosen phone is no longer in the list; the
    // panes then fall back to the unopened view.
    const open = conversations.find(({ phone }) => phone === openPhone.value);
    // On a phone the list gives way to the open conversation, and going back clears openPhone to
    // bring the list back. On a wider screen the list stays and the second pane holds the
    // conversation or a prompt to pick one. The key by phone mounts a new Conversation for each
    // customer, so nothing held for one carries over to the next.
    return (
      <div class="wa-inbox">
        {!(open && isPhoneLayout.value) && (
          <ConversationList
            conversations={conversations}
            openPhone={openPhone.value}
            onOpen={(phone) => (openPhone.value = phone)}
          />
        )}
        {open && <Conversation key={open.phone} conversation={open} onBack={() => (openPhone.value = '')} />}
        {!open && !isPhoneLayout.value && (
          <Card class="wa-unchosen">
            <EmptyState icon={MessageCircle}>
              {lang('Pick a conversation first', 'Chagua mazungumzo kwanza')}
            </EmptyState>
          </Card>
        )}
      </div>
    );
  }
  return <Loaded resource={inbox}>{panes}</Loaded>;
}
