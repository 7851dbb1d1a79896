/*
 * Draws the buttons for writing, which follow what is on screen. With a letter open they answer or
 * forward it by its `uid`; otherwise they start a new letter or continue a parked one. The signals
 * are read during rendering, so opening a letter or parking a draft redraws the dock. Without an
 * open mailbox there is no dock.
 */
import { FilePen, Forward, Pen, Reply, ReplyAll } from 'lucide-preact';
import type { MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openLetter, openMailbox } from '../inbox/inbox-state.ts';
import { parkedDrafts } from './compose-draft.ts';
import { composeFromMessage, openCompose, replyLabel } from './open-compose.ts';
import { replyAllTargets } from './reply-targets.ts';
import './compose-dock.css';

function AnswerButtons({ letter }: { letter: MailMessage }) {
  // An empty `cc` means that replying to all would reach nobody beyond a plain reply, so that
  // button is left out and Reply becomes the primary one.
  const offersAll = replyAllTargets(letter, openMailbox.value).cc !== '';
  // Icons give way just when three buttons must share a phone's width.
  const hasRoomForIcons = !offersAll || !isPhoneLayout.value;
  return (
    <>
      {offersAll && (
        <Button
          id="fabReplyAll"
          variant="primary"
          icon={ReplyAll}
          onClick={() => composeFromMessage(letter.uid, 'replyAll')}
        >
          {lang('Reply all', 'Jibu wote')}
        </Button>
      )}
      <Button
        id="fabReply"
        variant={offersAll ? 'secondary' : 'primary'}
        icon={hasRoomForIcons ? Reply : undefined}
        onClick={() => composeFromMessage(letter.uid, 'reply')}
      >
        {replyLabel()}
      </Button>
      <Button
        id="fabForward"
        icon={hasRoomForIcons ? Forward : undefined}
        onClick={() => composeFromMessage(letter.uid, 'forward')}
      >
        {lang('Forward', 'Sambaza')}
      </Button>
    </>
  );
}

function WriteButtons() {
  // The latest letter stands last. With none parked, `at(-1)` is undefined and the button is left
  // out.
  const parked = parkedDrafts.value.at(-1);
  return (
    <>
      {parked && (
        <Button icon={FilePen} onClick={() => openCompose(parked)}>
          {lang('Continue draft', 'Endeleza rasimu')}
        </Button>
      )}
      <Button id="fabCompose" variant="primary" icon={Pen} onClick={() => openCompose()}>
        {lang('Compose', 'Andika')}
      </Button>
    </>
  );
}

export function ComposeDock() {
  const letter = openLetter.value;
  if (!openMailbox.value) return null;
  return (
    <aside class="fab-dock" aria-label={lang('Write', 'Kuandika')}>
      {letter ? <AnswerButtons letter={letter} /> : <WriteButtons />}
    </aside>
  );
}
