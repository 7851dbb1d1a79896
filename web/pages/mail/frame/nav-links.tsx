/*
 * Turns folders and mailbox addresses into links of one shape, which `NavButton` draws without
 * knowing what they lead to. The links are built afresh from signals at each call, so a component
 * that builds them while drawing follows every change of folder, mailbox or tab.
 */
import { type LucideIcon, Mail } from 'lucide-preact';
import { sameMailbox } from '#contract/mail/account.ts';
import { folderModel } from '../inbox/folder-model.ts';
import { activeFolder, openMailbox } from '../inbox/inbox-state.ts';
import { inboxUnreadCount, unreadBadgeText } from '../inbox/unread-count.ts';
import { goToMail } from './navigation.ts';
import { tab } from './view-state.ts';

export interface NavLink {
  label: string;
  icon: LucideIcon;
  run: () => unknown;
  /**
   * Missing or 0 draws no badge.
   */
  count?: number;
  /**
   * Anything but true leaves `aria-current` off the button altogether.
   */
  isCurrent?: boolean;
}

export const folderLinks = (): NavLink[] =>
  folderModel.value.map(({ name, kind, label, icon, unseen }) => ({
    label,
    icon,
    count: kind === 'inbox' ? inboxUnreadCount.value : unseen,
    isCurrent: tab.value === 'email' && name === activeFolder.value,
    // The mailbox is read at the click, not when the link was built. If it is undefined,
    // `goToMail` takes the current mailbox.
    run: () => goToMail(openMailbox.value, name),
  }));

export const mailboxLink = (address: string): NavLink => ({
  label: address,
  icon: Mail,
  isCurrent: sameMailbox(address, openMailbox.value),
  // No folder is named, so this leads to the mailbox's inbox.
  run: () => goToMail(address),
});

/** A row of the rail or of the folder fan. */
export function NavButton({ link: { label, icon: Icon, count, isCurrent, run } }: { link: NavLink }) {
  return (
    <button
      type="button"
      class="mail-link"
      title={label}
      aria-current={isCurrent || undefined}
      onClick={() => void run()}
    >
      <Icon size={16} aria-hidden="true" />
      <span class="truncate">{label}</span>
      {!!count && <span class="mail-link-count">{unreadBadgeText(count)}</span>}
    </button>
  );
}
