import { batch } from '@preact/signals';
import { INBOX } from '#contract/mail/letter.ts';
import { currentMailbox, selectedServiceId } from '../accounts/mailboxes.ts';
import { activeFolder, clearSelection, isOnScreen, openLetter, openMailbox } from '../inbox/inbox-state.ts';
import { showMailboxFolder } from '../inbox/load-inbox.ts';
import { loadService } from '../services/hosting.ts';
import { clearAlert } from '../session/banner.ts';
import { sessionSignal } from '../session/mail-session.ts';
import { dismissSheets } from './sheets.ts';
import { accountDomain, fanOpen, navOpen, servicesTab, type Tab, tab } from './view-state.ts';

const currentFrame = () => ({
  tab: tab.value,
  servicesTab: servicesTab.value,
  selectedServiceId: selectedServiceId.value,
  email: openMailbox.value,
  activeFolder: activeFolder.value,
  accountDomain: accountDomain.value,
});

type NavFrame = ReturnType<typeof currentFrame>;

/** The places that Back returns to, oldest first. */
const navStack = sessionSignal<NavFrame[]>([]);

const isSamePlace = (one: NavFrame, other: NavFrame | undefined) =>
  (['tab', 'email', 'servicesTab', 'selectedServiceId'] as const).every((field) => one[field] === other?.[field]);

function showTab(next: Tab): void {
  batch(() => {
    tab.value = next;
    openLetter.value = undefined;
    fanOpen.value = navOpen.value = false;
    clearSelection();
  });
  dismissSheets();
}

/** Goes to a tab, and notes where the person was if that is another tab, or another list whose letter was open. */
export function goPush(next: Tab, leavesLetter = false): void {
  if (tab.value !== next || leavesLetter) {
    const frame = currentFrame();
    if (!isSamePlace(frame, navStack.value.at(-1))) navStack.value = [...navStack.value, frame];
    clearAlert();
  }
  showTab(next);
}

/** Shows a folder on the Mail tab: the inbox of the current mailbox, unless others are named. */
export function goToMail(mailbox = currentMailbox(), folder = INBOX): Promise<void> {
  goPush('email', !!openLetter.value && !isOnScreen({ mailbox, folder }));
  return showMailboxFolder(mailbox, folder);
}

export function goToTab(next: Tab): void {
  if (next === 'email') void goToMail();
  else goPush(next);
}

export const canGoBack = () => !!openLetter.value || navStack.value.length > 0;

/** Closes the open letter, or else returns to where the person came from. */
export function goBackNav(): void {
  const frame = navStack.value.at(-1);
  if (openLetter.value || !frame) return showTab('email');
  navStack.value = navStack.value.slice(0, -1);
  servicesTab.value = frame.servicesTab;
  accountDomain.value = frame.accountDomain;
  showTab(frame.tab);
  if (frame.selectedServiceId && frame.selectedServiceId !== selectedServiceId.value)
    void loadService(frame.selectedServiceId);
  if (frame.tab === 'email') void showMailboxFolder(frame.email || currentMailbox(), frame.activeFolder);
}
