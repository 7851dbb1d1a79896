/*
 * Holds what a member can do with an inbox item or a whole conversation: edit, hide, like, repost,
 * react, delete, assign, and make a lead. Item actions send a request first and touch the local
 * inbox only after the server has confirmed it, so a refusal leaves the screen as it was. Menus
 * get their choices from networkActions, which picks them by network, type and ownership. Read
 * state and the lead mark are kept as notes in the inbox store instead of on the items.
 */
import { providerLabel } from '#contract/social-media/connection.ts';
import { chatPhone, type InboxMessage } from '#contract/social-media/inbox.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { actingUserId, memberName, tenantId } from '#core/session/session-store.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { confirmedBy, failedAs, scope, socialData } from '../social-data.ts';
import type { Conversation } from './conversations.ts';
import { changeItem, inbox, markRead, markUnread, note, openConversation } from './inbox-store.ts';
import { forgetPendingReply } from './send-reply.ts';

export const itemTypes = vocabulary({
  comment: ['Comment', 'Maoni'],
  dm: ['Direct message', 'Ujumbe binafsi'],
  mention: ['Mention', 'Kutajwa'],
});

/**
 * The fields by which the server finds an item: the current scope, the connection and the message.
 * It is a function so that the scope is the one in force when the request is built.
 */
const named = ({ connectionId, messageId }: InboxMessage) => ({ ...scope(), connectionId, messageId });
/**
 * The default opening is worked out on each call, so it follows the language chosen at that
 * moment.
 */
const failed = (opening = lang('Failed: ', 'Imeshindwa: ')) => failedAs(opening, lang('Unknown', 'Haijulikani'));

/**
 * The options of runRequest, with send in place of request. The reply to send must carry a success
 * flag, because act counts the action as done only when that flag confirms it.
 */
type Steps = Omit<Parameters<typeof runRequest>[0], 'request'> & { send: () => Promise<Result<{ success?: boolean }>> };

/** The item changes only once the network has agreed. */
async function act(item: InboxMessage, changes: Partial<InboxMessage>, { send, ...steps }: Steps): Promise<boolean> {
  // The order of the spread matters. The common failure text comes before the steps, so an action
  // can bring its own, while request comes after them and cannot be replaced.
  const isDone = await runRequest({ failure: failed(), ...steps, request: () => confirmedBy('success', send()) });
  if (isDone) changeItem(item.messageId, changes);
  return isDone;
}

async function editComment(item: InboxMessage): Promise<void> {
  // Compares with the trimmed body, so an item stored with spaces around it does not count as
  // edited when the answer is the same words without them.
  const isChanged = (text: string) => text !== item.body.trim();
  const edited = await askAndSend({
    question: lang('Edit your comment:', 'Hariri maoni yako:'),
    value: item.body,
    multiline: true,
    check: (text) => !text && lang('Comment cannot be empty', 'Maoni hayawezi kuwa matupu'),
    // An unchanged text succeeds without a request, which lets the question close normally and
    // spares the network a pointless edit.
    request: async (text) =>
      isChanged(text)
        ? confirmedBy('success', socialData.call('POST /social-media/inbox/edit', { body: { ...named(item), text } }))
        : succeed({ success: true }),
    failure: failed(lang('Failed to edit: ', 'Imeshindwa kuhariri: ')),
  });
  // Ends without a toast when the question gave no answer or the text is the same, since nothing
  // was sent in either case.
  if (!edited || !isChanged(edited.answer)) return;
  changeItem(item.messageId, { body: edited.answer });
  toast(lang('Comment updated', 'Maoni yamesasishwa'));
}

function setHidden(item: InboxMessage, hidden: boolean) {
  return act(
    item,
    { isHidden: hidden },
    {
      send: () => socialData.call('POST /social-media/inbox/hide', { body: { ...named(item), hidden } }),
      success: hidden
        ? lang('Comment hidden from the public', 'Maoni yamefichwa kwa umma')
        : lang('Comment unhidden', 'Maoni yanaonekana tena'),
    },
  );
}

/**
 * Has no success text, unlike the other actions: the changed item is the only sign that it worked.
 */
function setLiked(item: InboxMessage, liked: boolean) {
  return act(
    item,
    { liked },
    { send: () => socialData.call('POST /social-media/inbox/like', { body: { ...named(item), liked } }) },
  );
}

function repost(item: InboxMessage) {
  // Set while sending and read by the success text below. That text has to be a function, because
  // a plain string would be chosen before the reply is known.
  let wasReposted = false;
  return act(
    item,
    { reposted: true },
    {
      async send() {
        const result = await socialData.call('POST /social-media/inbox/repost', { body: named(item) });
        // A repost that exists already is the state the member wanted, so it counts as success. An
        // error such as "You have already retweeted this" matches, in any case and across line
        // breaks, and the item is then marked as reposted too.
        wasReposted = /already.*retweet|duplicate/is.test(result.data.error ?? '');
        return wasReposted ? succeed({ success: true }) : result;
      },
      success: () =>
        wasReposted ? lang('Already reposted', 'Tayari umesambaza') : lang('Reposted on X', 'Umesambaza kwenye X'),
      failure: failed(lang('Repost failed: ', 'Imeshindwa kusambaza: ')),
    },
  );
}

function undoRepost(item: InboxMessage) {
  return act(
    item,
    { reposted: false },
    {
      confirm: lang('Undo your repost?', 'Tendua usambazaji wako?'),
      send: () => socialData.call('POST /social-media/inbox/unrepost', { body: named(item) }),
      success: lang('Repost removed', 'Usambazaji umeondolewa'),
    },
  );
}

/** An empty emoji takes the reaction back. */
export function react(item: InboxMessage, emoji: string) {
  // The recipient is the phone number found in the parent id, or the sender's id when the parent
  // yields none. A missing parent is read as an empty string for that lookup.
  const { messageId, parentId = '', fromId, connectionId } = item;
  const body = {
    to: chatPhone(parentId) || fromId,
    connectionId,
    type: 'reaction',
    contextMessageId: messageId,
    emoji,
  } as const;
  // The request carries the empty emoji as it is, but the local item gets undefined, so that it
  // holds no reaction at all instead of an empty one.
  return act(
    item,
    { reaction: emoji || undefined },
    {
      send: () => socialData.call('POST /social-media/whatsapp/send', { body }),
      failure: failedAs('', lang('Could not react', 'Imeshindwa kuweka hisia')),
    },
  );
}

function deleteQuestion({ provider, messageId, isOwnReply, type, parentId }: InboxMessage): string {
  // Matches an X message id such as x-dm-123, but not x-dm-conv-123, which names a conversation.
  // Only for another person's message does the question explain that the removal is one-sided.
  if (provider === 'x' && /^x-dm-(?!conv-)/.test(messageId) && !isOwnReply) {
    return lang(
      "Remove this DM from your Vexla inbox? X only lets you delete your own messages, so this won't affect the other person's view.",
      'Ondoa ujumbe huu kwenye kikasha chako cha Vexla? X hukuruhusu kufuta jumbe zako tu, hivyo yeye ataendelea kuuona.',
    );
  }
  const question = lang(
    `Delete this ${type} from ${providerLabel(provider)}?`,
    `Futa hili kwenye ${providerLabel(provider)}?`,
  );
  // Only an item without a parent gets the warning that the deletion is final.
  return parentId ? question : question + lang(' This cannot be undone.', ' Haiwezi kutenduliwa.');
}

function showDeleted(
  { messageId, parentId, provider }: InboxMessage,
  { hidden, localOnly }: { hidden?: boolean; localOnly?: boolean },
): string {
  // The server may hide a comment instead of deleting it. The item then stays in the inbox, marked
  // as hidden, and the conversation stays open.
  if (hidden) {
    changeItem(messageId, { isHidden: true });
    return lang(
      `Instagram doesn’t allow deleting others’ comments — ${parentId ? 'hidden instead' : 'hidden from the public instead'}`,
      'Instagram hairuhusu kufuta maoni ya wengine — yamefichwa badala yake',
    );
  }
  // Drops the item locally without waiting for the next read, then forgets any reply still pending
  // for it and closes whichever conversation is open.
  inbox().update((items) => items.filter((item) => item.messageId !== messageId));
  forgetPendingReply(messageId);
  openConversation(undefined);
  return localOnly
    ? lang('Removed from your inbox (X keeps the original)', 'Umeondolewa kwenye kikasha chako (X inabaki na nakala)')
    : lang(`Deleted from ${providerLabel(provider)}`, `Imefutwa kwenye ${providerLabel(provider)}`);
}

/**
 * Calls runRequest directly and not through act, because the reply decides what happens to the
 * item: it may be hidden, removed only from the inbox, or deleted on the network.
 */
function deleteItem(item: InboxMessage) {
  const body = { ...named(item), provider: item.provider, type: item.type, tenantId: tenantId() };
  return runRequest({
    confirm: { message: deleteQuestion(item), danger: true },
    request: () => socialData.call('DELETE /social-media/inbox/delete', { bare: true, body }),
    // Passing the reply on both updates the inbox and yields the message to show, so this must run
    // once and only after success.
    success: (reply) => showDeleted(item, reply),
    failure: item.parentId
      ? failed()
      : failedAs(lang('Failed to delete: ', 'Imeshindwa kufuta: '), lang('Unknown error', 'Hitilafu isiyojulikana')),
  });
}

/** What the item's network lets be done with it. WhatsApp has only reactions. */
export function networkActions(item: InboxMessage): OptionalItems<Action> {
  // Conditions that fail leave a false value in the list, which the return type allows for. For
  // example, another person's comment on X that is not reposted offers like, repost, hide and
  // delete, but no edit.
  const { provider, type, isOwnReply, isHidden, liked, reposted } = item;
  if (provider === 'whatsapp') return [];
  // Comments and mentions count as public. Direct messages cannot be liked, reposted or edited
  // from here.
  const isPublic = type !== 'dm';
  return [
    isPublic &&
      !isOwnReply && {
        label: liked ? lang('Unlike', 'Ondoa kupenda') : lang('Like', 'Penda'),
        // Sends the opposite of the state the item had when the menu was built, so the menu has to
        // be built from the current item.
        run: () => setLiked(item, !liked),
      },
    isPublic && provider === 'x' && !reposted && { label: lang('Repost', 'Sambaza'), run: () => repost(item) },
    reposted && { label: lang('Undo repost', 'Tendua usambazaji'), run: () => undoRepost(item) },
    isPublic && isOwnReply && { label: WORDS.edit(), run: () => editComment(item) },
    type === 'comment' &&
      !isOwnReply && {
        label: isHidden ? lang('Unhide', 'Onyesha tena') : lang('Hide from the public', 'Ficha kwa umma'),
        run: () => setHidden(item, !isHidden),
      },
    { label: WORDS.delete(), danger: true, run: () => deleteItem(item) },
  ];
}

/**
 * Neither store function alters the conversation passed in, so after the call isRead still tells
 * the old state. That is why the toast says "unread" when it is true.
 */
export function toggleRead(conversation: Conversation): void {
  (conversation.isRead ? markUnread : markRead)(conversation);
  toast(
    conversation.isRead
      ? lang('Marked as unread', 'Imewekwa kuwa haijasomwa')
      : lang('Marked as read', 'Imewekwa kuwa imesomwa'),
  );
}

/** When the team cannot be read, one can still take the conversation oneself. */
async function assignees() {
  const team = await teamMembers.load();
  // A failed read and an empty team end the same way, with the member as the only choice.
  const people = team.ok ? team.data.map((member) => ({ userId: member.userId, name: memberDisplayName(member) })) : [];
  return people.length > 0 ? people : [{ userId: actingUserId(), name: memberName() || lang('You', 'Wewe') }];
}

export async function assign({ id }: Conversation): Promise<void> {
  const people = await forDialog(assignees());
  if (!people) return;
  const person = await openDialog<(typeof people)[number]>((choose) => (
    <Dialog flush size="small" title={lang('Assign conversation', 'Kabidhi mazungumzo')}>
      <ItemList>
        {people.map((one) => (
          <Item leading={<Avatar name={one.name} />} title={one.name} onClick={() => choose(one)} />
        ))}
      </ItemList>
    </Dialog>
  ));
  // Closing the dialog without a choice assigns nobody and sends nothing.
  if (!person) return;
  const body = { conversationKey: id, assignedToUserId: person.userId, assignedToName: person.name };
  await runRequest({
    // This endpoint confirms with ok, where the item actions above look for success. The
    // assignment is not written to the local inbox.
    request: () => confirmedBy('ok', socialData.call('POST /social-media/inbox/assign', { body })),
    success: lang(`Assigned to ${person.name}`, `Amekabidhiwa ${person.name}`),
    failure: failedAs(
      lang('Assignment failed: ', 'Imeshindwa kukabidhi: '),
      lang('unknown error', 'hitilafu isiyojulikana'),
      lang('Network error — assignment not saved', 'Hitilafu ya mtandao — haikukabidhiwa'),
    ),
  });
}

/** A lead whose reply was lost keeps its number, so that the repeat is known as the same lead. */
const leadNumbers = new Map<string, string>();

export async function markAsLead(conversation: Conversation): Promise<unknown> {
  if (conversation.notes.isLead) return toast(lang('Already marked as lead', 'Tayari ni mteja mtarajiwa'), 'info');
  const { fromName, provider } = conversation.first;
  // A first attempt makes a number from the current time, and a repeat for the same conversation
  // finds that number in the map.
  const leadNumber = leadNumbers.get(conversation.id) ?? `LEAD-${Date.now()}`;
  // Stored before the request goes out, so it is there even if the reply never arrives. The map
  // lives in memory, so a page reload forgets it.
  leadNumbers.set(conversation.id, leadNumber);
  const person = { fullName: fromName, companyName: '', phoneNumber: chatPhone(conversation.id) ?? '' };
  const isCreated = await runRequest({
    confirm: lang(
      `Add "${fromName}" as a CRM lead?\n\nThis will create a new lead contact in your CRM module.`,
      `Ongeza "${fromName}" kama mtarajiwa kwenye CRM?\n\nHii itaongeza mtarajiwa mpya kwenye CRM yako.`,
    ),
    request: () =>
      socialData.call('POST /crm/leads', {
        body: { ...person, leadNumber, createdByUserId: actingUserId(), source: provider, status: 'lead' },
      }),
    success: lang(`${fromName} marked as lead`, `${fromName} amewekwa kama mteja mtarajiwa`),
  });
  // The mark is set only after the lead was created. It is what turns a further click into the
  // "Already marked" notice above.
  return isCreated && note(conversation, { isLead: true });
}
