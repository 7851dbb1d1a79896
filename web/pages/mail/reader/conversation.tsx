/*
 * Draws an open letter among the other letters of its conversation. conversationOf gives the
 * letters, layoutThread turns them into items, and an item becomes the open card, a collapsed card
 * or the button that opens the hidden group. Going back clears openLetter, while a collapsed card
 * hands its uid to openMessageUid. canFold and showQuotedHistory together decide how much of the
 * letter is both shown and copied, so the copy matches what is on the screen.
 */
import { ArrowLeft, Copy } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { sameMailbox } from '#contract/mail/account.ts';
import { parseAddress, partyLabel } from '#contract/mail/addresses.ts';
import { isSeen, type MailMessage } from '#contract/mail/letter.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { PartyAvatar } from '../accounts/address-avatar.tsx';
import { fetchLetterBody } from '../cache/fetch-letter.ts';
import { shownFolder } from '../inbox/folder-model.ts';
import { currentPlace, openLetter } from '../inbox/inbox-state.ts';
import { LetterButtons, StarButton } from '../inbox/letter-buttons.tsx';
import { subjectOf, whenLabel } from '../inbox/letter-labels.ts';
import { conversationOf } from '../inbox/list-rows.ts';
import { sessionSignal } from '../session/mail-session.ts';
import { copyLetter } from './copy-letter.ts';
import { LetterContent } from './letter-content.tsx';
import { openMessageUid } from './open-letter.ts';
import { messageHasQuotedHistory } from './quoted-history.ts';
import { layoutThread } from './thread-layout.ts';
import './conversation.css';

/**
 * Kept outside the components because the card's button flips it and the copy button in
 * Conversation reads it.
 */
const showQuotedHistory = sessionSignal(false);

/**
 * The target comes from the letter itself, so its scheme is checked first. A mailto link goes to
 * the browser's own handling and a web link through openExternal; with another scheme, such as
 * javascript:, the click does nothing.
 */
function unsubscribe(target: string): void {
  if (/^mailto:/i.test(target)) location.assign(target);
  else if (/^https?:\/\//i.test(target)) openExternal(target);
}

/**
 * The address stands beside the name only when the two differ, so a sender whose name is just the
 * address is not shown twice.
 */
function SenderBlock({ letter }: { letter: MailMessage }) {
  const { name, email } = parseAddress(letter.from);
  // A missing or blank value is falsy here, which leaves the button out.
  const leaveAt = letter.listUnsubscribe?.trim();
  return (
    <header class="thread-party">
      <PartyAvatar party={letter.from} />
      <div>
        <Row align="baseline">
          <strong>{name || email}</strong>
          {name && email && !sameMailbox(name, email) && <span class="muted">{email}</span>}
          {leaveAt && (
            <Button variant="link" size="small" onClick={() => unsubscribe(leaveAt)}>
              {lang('Unsubscribe', 'Jiondoe')}
            </Button>
          )}
        </Row>
        <div class="muted truncate" title={letter.to}>
          {lang('To', 'Kwa')} {letter.to}
        </div>
        {letter.cc && (
          <div class="muted truncate" title={letter.cc}>
            {lang('Cc', 'Nakala')} {letter.cc}
          </div>
        )}
      </div>
      <time class="mail-when muted">{whenLabel(letter.date)}</time>
    </header>
  );
}

/**
 * When canFold is false the letter is shown with its whole history and without the toggle,
 * whatever the shared signal says.
 */
function OpenCard({ letter, canFold }: { letter: MailMessage; canFold: boolean }) {
  const isShown = showQuotedHistory.value;
  return (
    <article class="card thread-card">
      <SenderBlock letter={letter} />
      <LetterContent letter={letter} withHistory={!canFold || isShown}>
        {canFold && (
          <Button id="toggleQuotedHistory" size="small" onClick={() => (showQuotedHistory.value = !isShown)}>
            {isShown
              ? lang('Hide quoted text', 'Ficha maandishi yaliyonukuliwa')
              : lang('Show quoted text', 'Onyesha maandishi yaliyonukuliwa')}
          </Button>
        )}
      </LetterContent>
    </article>
  );
}

/**
 * Pressing down already asks for the body, so that the fetch has a head start on the click that
 * opens the letter. The summary line takes the first that has text of preview, bodyText and body.
 */
function CollapsedCard({ peer }: { peer: MailMessage }) {
  return (
    <button
      type="button"
      class={classNames('card thread-card thread-party', !isSeen(peer) && 'is-unread')}
      data-thread-uid={peer.uid}
      onPointerDown={() => void fetchLetterBody(currentPlace(), peer.uid, { peek: true })}
      onClick={() => void openMessageUid(peer.uid)}
    >
      <PartyAvatar party={peer.from} />
      <span class="thread-summary">
        <strong class="truncate">{partyLabel(peer.from)}</strong>
        <span class="muted truncate">{peer.preview || peer.bodyText || peer.body}</span>
      </span>
      <time class="mail-when muted">{whenLabel(peer.date)}</time>
    </button>
  );
}

export function Conversation({ letter }: { letter: MailMessage }) {
  // Goes from false to true only. Nothing here closes the group again while the component stays
  // mounted.
  const [isGroupOpen, setGroupOpen] = useState(false);
  // With a single letter in the conversation canFold is false: there is no other card to hold the
  // quoted text, so it stays in view and the copy button takes it along.
  const peers = conversationOf.value(letter);
  // Quoted history folds away only where the conversation shows the letters that it repeats.
  const canFold = peers.length > 1 && messageHasQuotedHistory(letter);
  return (
    <section class="thread-flow" aria-labelledby="readSubject">
      <Row gap="none" wrap={false} class="thread-tools">
        <IconButton icon={ArrowLeft} label={WORDS.back()} onClick={() => (openLetter.value = undefined)} />
        <LetterButtons uids={[letter.uid]} isUnread={false} />
        <StarButton letter={letter} />
        <IconButton
          id="readCopy"
          icon={Copy}
          label={lang('Copy', 'Nakili')}
          disabled={letter.bodyPending}
          onClick={() => copyLetter(letter, !canFold || showQuotedHistory.value)}
        />
      </Row>
      <Row>
        <h2 id="readSubject">{subjectOf(letter)}</h2>
        <Badge>{shownFolder.value.label}</Badge>
      </Row>
      {layoutThread(peers, letter.uid, isGroupOpen).map((item) => {
        // The key ties the card to its letter. Opening another one mounts a new card, so state
        // held below it, such as the permission to show remote images, does not carry over.
        if (item.kind === 'open') return <OpenCard key={letter.uid} letter={letter} canFold={canFold} />;
        if (item.kind === 'collapsed') return <CollapsedCard peer={item.peer} />;
        // The item left over stands for hidden letters and carries their count. The click only
        // sets the flag; layoutThread gets it at the next render and lays the thread out anew.
        return (
          <Button variant="ghost" onClick={() => setGroupOpen(true)}>
            {lang(`Show ${counted(item.count, 'more message')}`, `Onyesha jumbe ${item.count} zaidi`)}
          </Button>
        );
      })}
    </section>
  );
}
