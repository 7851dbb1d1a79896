/*
 * Draws one row of the list and turns clicks, swipes and long presses into actions on it. The
 * gesture hook supplies an offset that slides the row sideways and uncovers the panel of the
 * action behind it. A click opens the letter, unless something is ticked, in which case it changes
 * the selection. Selection and folder come from shared signals, while being pointed at is known to
 * the row alone.
 */
import { computed } from '@preact/signals';
import { Paperclip, Reply } from 'lucide-preact';
import { useMemo, useState } from 'preact/hooks';
import { partyLabel, splitAddressField } from '#contract/mail/addresses.ts';
import { isSeen } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { PartyAvatar } from '../accounts/address-avatar.tsx';
import { fetchLetterBody } from '../cache/fetch-letter.ts';
import { composeFromMessage, openDraftForEdit, replyLabel } from '../compose/open-compose.ts';
import { openMessageUid } from '../reader/open-letter.ts';
import type { ConversationRow } from './conversations.ts';
import { shownFolder } from './folder-model.ts';
import { currentPlace, selectedUids } from './inbox-state.ts';
import { archiveMessages } from './letter-actions.ts';
import { archiveLook, LetterButtons, StarButton } from './letter-buttons.tsx';
import { subjectOf, whenLabel } from './letter-labels.ts';
import { toggleUidSelected } from './list-rows.ts';
import { swallowsTap, useRowGestures } from './row-gestures.ts';

/**
 * In pixels either way. At an offset of 12 no panel shows yet, at 13 the reply panel does, and at
 * -13 the archive panel.
 */
const PANEL_SHOWS_AT = 12;

/**
 * Uses the same look as the archive button, so in the archive the panel promises a move to the
 * inbox, which is what the swipe then does. It is hidden from screen readers.
 */
function ArchivePanel() {
  const { icon: Icon, label } = archiveLook();
  return (
    <div class="swipe-reveal" aria-hidden="true">
      <Icon size={18} />
      {label}
    </div>
  );
}

function ReplyPanel() {
  return (
    <div class="swipe-reveal is-reply" aria-hidden="true">
      <Reply size={18} />
      {replyLabel()}
    </div>
  );
}

export function LetterRow({ row }: { row: ConversationRow }) {
  const { uid } = row;
  // The row subscribes to its own yes or no, not to the whole selection. Ticking another letter
  // leaves this value as it was and so gives this row no reason to redraw.
  const isSelected = useMemo(() => computed(() => selectedUids.value.includes(uid)), [uid]).value;
  // A row's buttons are drawn only when they can be used: a long list has thousands.
  const [isPointedAt, setPointedAt] = useState(false);
  const isDraft = shownFolder.value.kind === 'drafts';
  const { offset, handlers } = useRowGestures({
    // A long press only ever adds: on a row that is already ticked it changes nothing.
    onLongPress: () => selectedUids.value.includes(uid) || toggleUidSelected(uid),
    // One uid is enough, because archiving widens it to the conversation. Drafts get no swipe to
    // the right, as there is nothing to reply to.
    onSwipeLeft: () => archiveMessages([uid]),
    onSwipeRight: isDraft ? undefined : () => composeFromMessage(uid, 'auto'),
  });
  const isUnread = !isSeen(row);
  const isOutgoing = ['sent', 'drafts'].includes(shownFolder.value.kind);
  // In the sent and drafts folders the sender is the person's own side, so the first address of
  // the To field is shown instead.
  const party = isOutgoing ? splitAddressField(row.to)[0] : row.from;

  function open(event: MouseEvent) {
    // This test comes first, so that a click claimed by the gesture code neither opens the letter
    // nor changes the selection.
    if (swallowsTap()) return;
    // While anything is ticked, the whole row works as a checkbox, and Shift extends the selection
    // from the row toggled last. With nothing ticked, a draft opens for editing and other letters
    // open for reading.
    if (selectedUids.value.length > 0) toggleUidSelected(uid, event.shiftKey);
    else void (isDraft ? openDraftForEdit(uid) : openMessageUid(uid));
  }

  // The body is requested when the pointer goes down, a little ahead of the click that opens the
  // letter. Only a mouse counts as pointing, so a touch does not draw the quick buttons under the
  // finger.
  return (
    <li class="mail-entry" data-swipe-uid={uid} {...handlers}>
      {offset.value < -PANEL_SHOWS_AT && <ArchivePanel />}
      {offset.value > PANEL_SHOWS_AT && <ReplyPanel />}
      <div
        class={classNames(
          'mail-row',
          isUnread && 'is-unread',
          isSelected && 'is-selected',
          offset.value !== 0 && 'is-swiping',
        )}
        style={{ translate: offset.value ? `${offset.value}px` : '' }}
        data-uid={uid}
        onPointerEnter={({ pointerType }) => setPointedAt(pointerType === 'mouse')}
        onPointerLeave={() => setPointedAt(false)}
      >
        <input
          type="checkbox"
          class="mail-tick"
          aria-label={lang(`Select ${subjectOf(row)}`, `Chagua ${subjectOf(row)}`)}
          checked={isSelected}
          onClick={(event) => toggleUidSelected(uid, event.shiftKey)}
        />
        <PartyAvatar party={party} />
        <button
          type="button"
          class="mail-opener"
          onClick={open}
          onPointerDown={() => void fetchLetterBody(currentPlace(), uid, { peek: true })}
        >
          <span class="mail-party">
            {isUnread && <span class="visually-hidden">{lang('Unread', 'Haijasomwa')}</span>}
            <span class="truncate">{partyLabel(party)}</span>
            {row.threadCount > 1 && <span class="mail-thread-count">{row.threadCount}</span>}
          </span>
          <span class="mail-subject truncate">{subjectOf(row)}</span>
          <span class="mail-preview truncate">{row.preview || row.bodyText}</span>
          <span class="mail-when">
            {row.hasAttachments && <Paperclip size={13} aria-label={lang('Has attachments', 'Ina viambatisho')} />}
            {whenLabel(row.date)}
          </span>
        </button>
        {isPointedAt && (
          <div class="mail-actions">
            <LetterButtons uids={[uid]} isUnread={isUnread} brief />
          </div>
        )}
        <StarButton letter={row} />
      </div>
    </li>
  );
}
