/*
 * Shows what a conversation is and who is in it, in a dialog that can also add and remove members.
 * The dialog is opened with an id and looks the conversation up while drawing, then hands it down
 * to the facts and to one item per member. Removal asks for confirmation and goes through
 * removeMember, which updates the stored conversation; adding opens the people picker. Leaving is
 * the same action carried out on oneself, with other wording.
 */
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import type { ChatConversation } from '../chat-state.ts';
import { MemberAvatar } from '../people/member-avatar.tsx';
import { isSelfId, memberById } from '../people/people.ts';
import { removeMember } from './conversation-changes.ts';
import { conversationById, takesPart } from './conversations.ts';
import { channelAddMemberPicker } from './people-picker.tsx';

/**
 * The keys mix channel privacy with conversation kinds, because Details looks up one or the other.
 */
const privacyTerms = vocabulary({
  public: ['open', 'ya wote'],
  private: ['private', 'ya faragha'],
  dm: ['direct', 'ya wawili'],
  group: ['group', 'ya kikundi'],
});

/**
 * Whole sentences are kept for each kind instead of inserting the noun, since the Swahili wording
 * changes with it. Kinds other than group get the channel texts, which is enough because direct
 * chats offer no removal.
 */
function removalTexts({ kind }: ChatConversation, name: string) {
  return kind === 'group'
    ? {
        hint: lang('Remove from group', 'Ondoa kwenye kikundi'),
        tooFew: lang('A group needs at least 2 members.', 'Kikundi kinahitaji angalau washiriki 2.'),
        leave: lang('Leave this group?', 'Ondoka kwenye kikundi hiki?'),
        left: lang('You left the group', 'Umeondoka kwenye kikundi'),
        remove: lang(`Remove ${name} from this group?`, `Mwondoe ${name} kwenye kikundi hiki?`),
      }
    : {
        hint: lang('Remove from channel', 'Ondoa kwenye chaneli'),
        tooFew: lang('A channel needs at least 2 members.', 'Chaneli inahitaji angalau washiriki 2.'),
        leave: lang('Leave this channel?', 'Ondoka kwenye chaneli hii?'),
        left: lang('You left the channel', 'Umeondoka kwenye chaneli'),
        remove: lang(`Remove ${name} from this channel?`, `Mwondoe ${name} kwenye chaneli hii?`),
      };
}

/**
 * A direct chat keeps its two people. Elsewhere the buttons appear for those who take part, which
 * takesPart also grants to everyone in a public channel.
 */
const isEditable = (conversation: ChatConversation) => conversation.kind !== 'dm' && takesPart(conversation);

function MemberItem({ conversation, id }: { conversation: ChatConversation; id: string }) {
  const { name, role, email } = memberById(id);
  const isSelf = isSelfId(id);
  const texts = removalTexts(conversation, name);

  async function remove() {
    // Checked before anything is asked or sent, and it holds for leaving too. With 3 members one
    // can go; with 2 the attempt ends in a warning.
    if (conversation.members.length <= 2) return toast(texts.tooFew, 'warning');
    await runRequest({
      confirm: isSelf ? texts.leave : texts.remove,
      // The id comes straight from the members list, which is the form removeMember compares
      // against.
      request: () => removeMember(conversation, id),
      success: isSelf ? texts.left : lang('Member removed', 'Mshiriki ameondolewa'),
    });
  }

  // A person without a role is described by email instead.
  return (
    <Item
      leading={<MemberAvatar id={id} size="small" />}
      title={isSelf ? name + lang(' (you)', ' (wewe)') : name}
      detail={role || email}
      trailing={
        isEditable(conversation) && (
          <Button size="small" title={texts.hint} onClick={remove}>
            {WORDS.remove()}
          </Button>
        )
      }
    />
  );
}

/**
 * A direct or group chat may have an empty name, as those made by ensureDirectMessage do, so a
 * general label stands in for it.
 */
function shownName({ kind, name }: ChatConversation): string {
  if (kind === 'channel') return `#${name}`;
  return name || (kind === 'dm' ? lang('Direct message', 'Ujumbe binafsi') : lang('Group chat', 'Gumzo la kikundi'));
}

function Details({ conversation }: { conversation: ChatConversation }) {
  const { kind, topic, privacy, members } = conversation;
  // Outside channels the kind is shown in place of the stored privacy: a group stored as 'private'
  // reads as group. An empty topic gets no line.
  return (
    <>
      <Facts
        facts={[
          { label: WORDS.name(), value: shownName(conversation) },
          topic !== '' && { label: lang('Topic', 'Mada'), value: topic },
          { label: lang('Privacy', 'Faragha'), value: privacyTerms.label(kind === 'channel' ? privacy : kind) },
        ]}
      />
      <Row justify="between">
        <h3>{lang(`Members (${members.length})`, `Washiriki (${members.length})`)}</h3>
        {isEditable(conversation) && (
          <Button size="small" onClick={() => void channelAddMemberPicker(conversation)}>
            {lang('+ Add member', '+ Ongeza mshiriki')}
          </Button>
        )}
      </Row>
      <ItemList>
        {members.map((id) => (
          <MemberItem key={id} conversation={conversation} id={id} />
        ))}
      </ItemList>
    </>
  );
}

export function openDetails(id: string) {
  return openDialog(() => {
    // Looked up inside the drawing function and not before it, so a redraw shows the stored
    // conversation after a change instead of the one from opening time. Once the conversation is
    // forgotten, the dialog has no content.
    const conversation = conversationById(id);
    return (
      <Dialog title={lang('Channel details', 'Maelezo ya chaneli')}>
        {conversation && <Details conversation={conversation} />}
      </Dialog>
    );
  });
}
