/*
 * Draws the buttons that act on letters, for a row of the list, for a selection, or for anything
 * else that passes uids. Looks and labels depend on the folder on screen, and they mirror the
 * branches in the actions: in the archive or the junk folder the same button brings letters back.
 * The actions do the requests and the notices, and only the read button has follow-up work here.
 */
import {
  Archive,
  ArchiveRestore,
  FolderInput,
  Mail,
  MailOpen,
  ShieldAlert,
  ShieldCheck,
  Star,
  Trash2,
} from 'lucide-preact';
import { isStarred, type MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { shownFolder } from './folder-model.ts';
import { openMoveSheet } from './folder-sheets.tsx';
import { clearSelection, openLetter } from './inbox-state.ts';
import { archiveMessages, markMessagesRead, spamMessages, toggleStar, trashMessages } from './letter-actions.ts';

export const archiveLook = () =>
  shownFolder.value.kind === 'archive'
    ? { icon: ArchiveRestore, label: lang('Move to inbox', 'Rudisha kikashani') }
    : { icon: Archive, label: lang('Archive', 'Weka kwenye kumbukumbu') };

const spamLook = () =>
  shownFolder.value.kind === 'junk'
    ? { icon: ShieldCheck, label: lang('Not spam', 'Si barua taka') }
    : { icon: ShieldAlert, label: lang('Report spam', 'Ripoti barua taka') };

/**
 * Icon and label name what a press will do, not the present state.
 */
const readLook = (isUnread: boolean) =>
  isUnread
    ? { icon: MailOpen, label: lang('Mark as read', 'Weka kuwa imesomwa') }
    : { icon: Mail, label: lang('Mark as unread', 'Weka kuwa haijasomwa') };

interface LetterButtonsProps {
  /**
   * Uids of rows are enough, since the actions widen them to whole conversations.
   */
  uids: number[];
  isUnread: boolean;
  /** Only the three that a row of the list has room for. */
  brief?: boolean;
}

export function LetterButtons({ uids, isUnread, brief }: LetterButtonsProps) {
  const deleteLabel = shownFolder.value.kind === 'trash' ? lang('Delete for good', 'Futa kabisa') : WORDS.delete();

  // `isUnread` doubles as the wanted state: unread letters become read, and read ones unread.
  // After a failure the selection stays, ready for another try.
  async function toggleRead() {
    if (!(await markMessagesRead(uids, isUnread))) return;
    clearSelection();
    // Marking the open letter as unread returns to the list. The 0 stands for no open letter and
    // relies on no letter having that uid.
    if (!isUnread && uids.includes(openLetter.value?.uid ?? 0)) openLetter.value = undefined;
  }

  return (
    <>
      <IconButton {...archiveLook()} onClick={() => archiveMessages(uids)} />
      <IconButton icon={Trash2} label={deleteLabel} onClick={() => trashMessages(uids)} />
      <IconButton {...readLook(isUnread)} onClick={toggleRead} />
      {!brief && <IconButton {...spamLook()} onClick={() => spamMessages(uids)} />}
      {!brief && (
        <IconButton icon={FolderInput} label={lang('Move to', 'Hamishia')} onClick={() => void openMoveSheet(uids)} />
      )}
    </>
  );
}

/**
 * Acts on the one letter it is given, not on its conversation, and `aria-pressed` carries the
 * present state.
 */
export function StarButton({ letter }: { letter: MailMessage }) {
  return (
    <IconButton
      class="mail-star"
      icon={Star}
      label={lang('Star', 'Nyota')}
      aria-pressed={isStarred(letter)}
      onClick={() => toggleStar(letter)}
    />
  );
}
