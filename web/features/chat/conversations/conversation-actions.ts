/*
 * Builds the menu of a conversation and holds what its entries do. `conversationActions` chooses
 * the entries by the kind of conversation and by whether the member takes part in it. An entry
 * then opens a dialog, switches the star, or sends a rename or a deletion after asking. The
 * dialogs are imported only when they are opened, so the menu does not load their code beforehand.
 */
import { Pencil, Star, StarOff, Trash2, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import type { OptionalItems } from '#ui/present.ts';
import { type ChatConversation, starred } from '../chat-state.ts';
import { changeDetails, deleteConversation } from './conversation-changes.ts';
import { conversationName, takesPart, toggleStar } from './conversations.ts';

/**
 * Without a channel the editor makes a new one. Nothing opens if `forDialog` gives no module.
 */
export const openChannelEditor = async (channel?: ChatConversation) =>
  (await forDialog(import('./channel-editor.tsx')))?.openChannelEditor(channel);

export const openDetails = async (id: string) => (await forDialog(import('./details-dialog.tsx')))?.openDetails(id);

export const openDmPicker = async () => (await forDialog(import('./people-picker.tsx')))?.openDmPicker();

/**
 * The question names the conversation in the way of its kind: `#sales` for a channel, `group
 * "Shift A"` for a group, `chat with Asha` for two people. The closing text is chosen along with
 * it, so the two agree.
 */
function deletionTexts(conversation: ChatConversation): { question: string; done: string } {
  const name = conversationName(conversation);
  if (conversation.kind === 'channel') {
    const question = lang(
      `Delete #${name}? All messages in this channel will be removed. This cannot be undone.`,
      `Futa #${name}? Jumbe zote za chaneli hii zitaondolewa. Hili haliwezi kutenduliwa.`,
    );
    return { question, done: lang('Channel deleted', 'Chaneli imefutwa') };
  }
  const isGroup = conversation.kind === 'group';
  const label = isGroup ? lang(`group "${name}"`, `kikundi "${name}"`) : lang(`chat with ${name}`, `gumzo na ${name}`);
  const question = lang(
    `Delete ${label}? All messages in this conversation will be removed. This cannot be undone.`,
    `Futa ${label}? Jumbe zote za mazungumzo haya zitaondolewa. Hili haliwezi kutenduliwa.`,
  );
  return {
    question,
    done: isGroup ? lang('Group chat deleted', 'Gumzo la kikundi limefutwa') : lang('Chat deleted', 'Gumzo limefutwa'),
  };
}

function confirmDeletion(conversation: ChatConversation) {
  const { question, done } = deletionTexts(conversation);
  return runRequest({
    confirm: { title: lang('Delete for you only', 'Futa kwako tu'), message: question, danger: true },
    // Wrapped in a function, so that putting the options together sends nothing yet.
    request: () => deleteConversation(conversation.id),
    success: done,
  });
}

async function renameGroup(group: ChatConversation) {
  // The question starts with the present name, so that it can be corrected and need not be typed
  // again.
  await askAndSend({
    question: lang('Rename group chat:', 'Badilisha jina la kikundi:'),
    value: conversationName(group),
    // Gives the problem as text for an empty name, and false for any other.
    check: (name) => !name && lang('Name cannot be empty', 'Jina haliwezi kuwa tupu'),
    // Only the name is passed, without topic or privacy. Unlike a channel's name it is not turned
    // into a slug, so capitals and blanks stay.
    request: (name) => changeDetails(group, { name }),
    success: lang('Group renamed', 'Jina la kikundi limebadilishwa'),
  });
}

/**
 * An entry that does not apply is left as false in the list, which its type allows. A member of a
 * group gets manage, rename and delete; for a channel that the member is not in, the star and
 * deletion remain; a chat between two offers deletion alone.
 */
export function conversationActions(conversation: ChatConversation): OptionalItems<Action> {
  const { id, kind } = conversation;
  const isChannel = kind === 'channel';
  const isIn = takesPart(conversation);
  // Label and icon show what a click will do, read from the stars at the time of the call. Both
  // cases run the same toggle.
  const star = starred.value.includes(id)
    ? { label: lang('Unstar', 'Ondoa nyota'), icon: StarOff }
    : { label: lang('Star channel', 'Weka nyota'), icon: Star };
  // The order here is the order of the menu. Deletion comes last and starts a group of its own,
  // except in a chat between two, where no other entry stands before it.
  return [
    kind !== 'dm' &&
      isIn && { label: lang('Manage members', 'Simamia washiriki'), icon: Users, run: () => openDetails(id) },
    isChannel &&
      isIn && {
        label: lang('Edit channel', 'Hariri chaneli'),
        icon: Pencil,
        // The conversation must be passed along, or the editor would open for a new channel.
        run: () => openChannelEditor(conversation),
      },
    kind === 'group' &&
      isIn && { label: lang('Rename group', 'Badilisha jina'), icon: Pencil, run: () => renameGroup(conversation) },
    isChannel && { ...star, run: () => toggleStar(id) },
    {
      label: isChannel ? lang('Delete channel', 'Futa chaneli') : lang('Delete chat', 'Futa gumzo'),
      icon: Trash2,
      danger: true,
      startsGroup: kind !== 'dm',
      // Goes through the confirmation; `deleteConversation` is not called straight from the menu.
      run: () => confirmDeletion(conversation),
    },
  ];
}
