/*
 * Draws the phone's bottom row of tabs and, above it, a fan of folders and other mailboxes. TabBar
 * reads the shared tab, fanOpen and openLetter signals, so a change to one of them redraws it. A
 * press goes through pressTab, which either flips the fan or hands the page to goToTab. Pages
 * outside PHONE_TABS are reached by the last button, which opens the More sheet and counts as
 * current while such a page is shown.
 */
import { Ellipsis, type LucideIcon, Users } from 'lucide-preact';
import { sameMailbox } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { mailboxList } from '../accounts/mailboxes.ts';
import { openLetter, openMailbox } from '../inbox/inbox-state.ts';
import { inboxUnreadCount, unreadBadgeText } from '../inbox/unread-count.ts';
import { showHosting } from '../services/hosting.ts';
import { openMoreSheet } from './more-sheet.tsx';
import { folderLinks, mailboxLink, NavButton } from './nav-links.tsx';
import { goToTab } from './navigation.ts';
import { isPageAllowed, PAGES } from './pages.ts';
import { fanOpen, type Tab, tab } from './view-state.ts';

const PHONE_TABS: Tab[] = ['dashboard', 'accounts', 'email', 'services'];
const MOST_MAILBOXES_IN_FAN = 4;

interface TabButtonProps {
  icon: LucideIcon;
  label: string;
  isCurrent: boolean;
  badge?: string | false;
  onClick: () => unknown;
}

function TabButton({ icon: Icon, label, isCurrent, badge, onClick }: TabButtonProps) {
  return (
    <button type="button" class="mail-tab" aria-current={isCurrent ? 'page' : undefined} onClick={() => void onClick()}>
      <Icon size={20} aria-hidden="true" />
      {label}
      {badge && <span class="mail-tab-badge">{badge}</span>}
    </button>
  );
}

/**
 * Gives false for no badge, which TabButton renders as nothing. With 0 unread letters the email
 * tab has none; with 3 it shows unreadBadgeText(3).
 */
function badgeOf(page: Tab): string | false {
  if (page === 'accounts') return showHosting() && '+';
  return page === 'email' && inboxUnreadCount.value > 0 && unreadBadgeText(inboxUnreadCount.value);
}

/**
 * A second press on Mail toggles the fan, but only while the list is showing. With a letter open,
 * the same press goes through goToTab instead.
 */
function pressTab(page: Tab): void {
  if (page === 'email' && tab.value === 'email' && !openLetter.value) fanOpen.value = !fanOpen.value;
  else goToTab(page);
}

function FolderFan() {
  // The open mailbox is left out, since switching to it would change nothing.
  const others = mailboxList.value.filter((address) => !sameMailbox(address, openMailbox.value));
  // Stands in for the mailboxes that don't fit. With 6 others, 4 are listed and this link follows
  // with a count of 7, the open one included; with exactly 4 others it doesn't appear.
  const all = {
    label: lang('All addresses', 'Anwani zote'),
    icon: Users,
    count: others.length + 1,
    run: () => goToTab('accounts'),
  };
  return (
    <>
      <div class="mail-scrim mail-fan-scrim" aria-hidden="true" onClick={() => (fanOpen.value = false)} />
      <nav class="mail-fan" aria-label={lang('Folders', 'Folda')}>
        {folderLinks().map((link) => (
          <NavButton link={link} />
        ))}
        {others.length > 0 && <div class="mail-rail-heading">{lang('Switch address', 'Badilisha anwani')}</div>}
        {others.slice(0, MOST_MAILBOXES_IN_FAN).map((address) => (
          <NavButton link={mailboxLink(address)} />
        ))}
        {others.length > MOST_MAILBOXES_IN_FAN && <NavButton link={all} />}
      </nav>
    </>
  );
}

export function TabBar() {
  return (
    <>
      {fanOpen.value && <FolderFan />}
      <nav class="mail-tabs" aria-label="Vexla Mail">
        {PHONE_TABS.filter(isPageAllowed).map((page) => (
          <TabButton
            key={page}
            icon={PAGES[page].icon}
            label={PAGES[page].label()}
            badge={badgeOf(page)}
            isCurrent={tab.value === page}
            onClick={() => pressTab(page)}
          />
        ))}
        <TabButton
          icon={Ellipsis}
          label={lang('More', 'Zaidi')}
          isCurrent={!PHONE_TABS.includes(tab.value)}
          onClick={openMoreSheet}
        />
      </nav>
    </>
  );
}
