/*
 * Lets somebody choose teammates from a searchable list, either to start a chat or to add members
 * to a conversation. Both uses share one dialog and differ in the Picking they pass: its texts,
 * its candidates and what confirming does. The dialog loads the team directory when it opens and
 * keeps the picked ids in a signal of its own, so picks survive a change of search. Confirming
 * hands over those ids and closes the dialog only when the answer is true.
 */
import { type Signal, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { holdsTyped } from '#contract/search-text.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { type ChatConversation, type ChatMember, selfUserId } from '../chat-state.ts';
import { loadTeamDirectoryIntoState } from '../people/directory.ts';
import { MemberAvatar } from '../people/member-avatar.tsx';
import { firstNames, lacksSignIn, memberById, personOf, teammates } from '../people/people.ts';
import { addMembers, createConversation } from './conversation-changes.ts';
import { conversationById, openDirectMessage, selectChannel } from './conversations.ts';

interface Picking {
  title: string;
  /**
   * A function and not a list, so that each drawing sees teammates who arrived after the picker
   * was opened.
   */
  candidates: () => ChatMember[];
  /**
   * Shown only once the directory has been read and there is still no candidate.
   */
  nobody: ComponentChildren;
  confirmLabel: (count: number) => string;
  /** Answers whether the picker is done. */
  confirm: (picked: string[]) => Promise<boolean>;
}

function toggle(picked: Signal<string[]>, id: string): void {
  // A new array is assigned because a signal does not notice a change inside the old one. New
  // picks go to the end, so the order of picking is kept.
  picked.value = picked.value.includes(id) ? picked.value.filter((other) => other !== id) : [...picked.value, id];
}

function PersonRow({ person, picked }: { person: ChatMember; picked: Signal<string[]> }) {
  // People without a sign-in stay visible but cannot be ticked. The row tells the two causes
  // apart: a missing email is named in the small text, while somebody with an email gets the
  // badge.
  const isUnreachable = lacksSignIn(person);
  const missingEmail = isUnreachable && lang('No email in HR', 'Hana barua pepe kwenye Wafanyakazi na Mishahara');
  return (
    <label class="chat-person">
      <MemberAvatar id={person.id} size="small" />
      <span class="chat-person-text">
        {person.name}
        <small>{[person.role, person.email || missingEmail].filter(Boolean).join(' • ')}</small>
      </span>
      {isUnreachable && person.email && <Badge>{lang('No sign-in', 'Hana akaunti')}</Badge>}
      <input
        type="checkbox"
        disabled={isUnreachable}
        checked={picked.value.includes(person.id)}
        onChange={() => toggle(picked, person.id)}
      />
    </label>
  );
}

function PeoplePicker({ picking, close }: { picking: Picking; close: () => void }) {
  const search = useSignal('');
  const picked = useSignal<string[]>([]);
  // The answer is wrapped in succeed, so whether loading worked is carried by the data itself:
  // undefined while waiting, then truthy or falsy.
  const directory = useResource(async () => succeed(await loadTeamDirectoryIntoState()), []);
  const wasRead = directory.data;
  // People who can be picked come first, since false sorts as 0 and true as 1. The sort is stable,
  // so each half keeps its order, and toSorted leaves the shared teammates array untouched.
  const candidates = picking
    .candidates()
    .toSorted((one, other) => Number(lacksSignIn(one)) - Number(lacksSignIn(other)));
  const wanted = search.value.trim().toLowerCase();
  const matching = candidates.filter(({ name, email, role }) =>
    [name, email, role].some((text) => holdsTyped(text, wanted)),
  );

  function emptyText() {
    // With candidates present, an empty list can only come from the search. The later cases
    // concern the directory: still loading, read but empty, or failed.
    if (candidates.length > 0) return lang(`No match for "${wanted}".`, `Hakuna anayelingana na "${wanted}".`);
    if (wasRead === undefined) return WORDS.loading();
    return wasRead ? picking.nobody : lang('Could not load your teammates.', 'Imeshindwa kupakia wenzako.');
  }

  // A confirm that answers false leaves the dialog open with its picks, so it can be tried again.
  // The button needs at least one pick.
  const footer = (
    <>
      <CancelButton />
      <Button
        variant="primary"
        disabled={picked.value.length === 0}
        onClick={async () => (await picking.confirm(picked.value)) && close()}
      >
        {picking.confirmLabel(picked.value.length)}
      </Button>
    </>
  );

  return (
    <Dialog title={picking.title} footer={footer}>
      <SearchBox
        placeholder={lang('Search by name, role or email', 'Tafuta kwa jina, cheo au barua pepe')}
        value={search.value}
        onInput={(text) => (search.value = text)}
      />
      {picked.value.length > 0 && (
        <Row gap="tight">
          {picked.value.map((id) => (
            <Badge key={id} tone="accent" onRemove={() => toggle(picked, id)}>
              {memberById(id).name}
            </Badge>
          ))}
        </Row>
      )}
      <div class="chat-people">
        {matching.map((person) => (
          <PersonRow key={person.id} person={person} picked={picked} />
        ))}
        {matching.length === 0 && <p class="muted">{emptyText()}</p>}
      </div>
    </Dialog>
  );
}

const pickPeople = (picking: Picking) => openDialog((close) => <PeoplePicker picking={picking} close={close} />);

async function startChat(picked: string[]): Promise<boolean> {
  const started = lang('Chat started — private to participants.', 'Gumzo limeanza — ni la washiriki pekee.');
  // One person means a direct chat, which is opened on this device without a request and reuses an
  // existing chat with that person. Two or more make a new group, even if the same people already
  // share one.
  if (picked.length === 1) {
    openDirectMessage(picked[0] ?? '');
    toast(started);
    return true;
  }
  // The id is made here from the clock in base 36. Oneself is added by hand, because picked holds
  // only the others.
  const group: ChatConversation = {
    id: `d-group-${Date.now().toString(36)}`,
    kind: 'group',
    name: firstNames(picked),
    topic: '',
    privacy: 'private',
    members: [selfUserId(), ...picked],
  };
  const isMade = await runRequest({ request: () => createConversation(group), success: started });
  // Selected only after success, when change has already stored the group. Selecting by this id
  // relies on the server keeping the id it was sent.
  if (isMade) selectChannel(group.id);
  return isMade;
}

export function openDmPicker() {
  return pickPeople({
    title: lang('New chat', 'Gumzo jipya'),
    candidates: () => teammates.value,
    nobody: (
      <>
        {lang('No teammates yet.', 'Bado huna wenzako.')}{' '}
        {hasAppAccess('hr_payroll') && (
          <>
            <a href="/hr-payroll/">
              {lang('Add employees in HR', 'Ongeza wafanyakazi kwenye Wafanyakazi na Mishahara')}
            </a>
            {lang(" and they'll appear here.", ' nao wataonekana hapa.')}
          </>
        )}
      </>
    ),
    // With one pick or none the label carries no number; three picks give a group label with (3).
    confirmLabel: (count) =>
      count > 1
        ? lang(`Start group chat (${count})`, `Anza gumzo la kikundi (${count})`)
        : lang('Start chat', 'Anza gumzo'),
    confirm: startChat,
  });
}

export function channelAddMemberPicker({ id, kind, members }: ChatConversation) {
  // Both ids go through personOf, so somebody listed under one id and known as a teammate under
  // another still counts as a member.
  const isIn = (person: ChatMember) => members.some((memberId) => personOf(memberId) === personOf(person.id));
  return pickPeople({
    title: lang('Add members', 'Ongeza washiriki'),
    candidates: () => teammates.value.filter((person) => !isIn(person)),
    nobody:
      kind === 'channel'
        ? lang("Everyone's already in this channel.", 'Kila mtu tayari yumo kwenye chaneli hii.')
        : lang("Everyone's already in this chat.", 'Kila mtu tayari yumo kwenye gumzo hili.'),
    confirmLabel: (count) => (count > 1 ? `${WORDS.add()} (${count})` : WORDS.add()),
    async confirm(picked) {
      // Read again at confirmation, because members may have changed while the picker was open and
      // addMembers builds on the list it is given. If the conversation is gone, true closes the
      // picker without a request.
      const conversation = conversationById(id);
      if (!conversation) return true;
      return runRequest({
        request: () => addMembers(conversation, picked),
        success: lang(`Added ${counted(picked.length, 'member')}`, `Washiriki walioongezwa: ${picked.length}`),
      });
    },
  });
}
