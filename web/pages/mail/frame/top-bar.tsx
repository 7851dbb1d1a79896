/*
 * Draws the bar above each mail page: a title, search, refresh and the account button. TopBar
 * picks the layout from the screen size, the tab and whether a letter is open. On a phone the
 * search field replaces the whole bar while searchOpen is set; on a wide screen it sits inside the
 * bar. Both forms write to the same mailSearch signal.
 */
import { Menu, RefreshCw, Search, X } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang, toggleLang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openAccountSwitcher } from '../accounts/account-switcher.tsx';
import { MailboxAvatar } from '../accounts/address-avatar.tsx';
import { currentMailbox } from '../accounts/mailboxes.ts';
import { mailboxName } from '../accounts/profiles.ts';
import { shownFolder } from '../inbox/folder-model.ts';
import { mailSearch, openLetter } from '../inbox/inbox-state.ts';
import { me } from '../session/mail-session.ts';
import { retryLoad } from './alert-strip.tsx';
import { PAGES } from './pages.ts';
import { navOpen, searchOpen, tab } from './view-state.ts';

const searchLabel = () => lang('Search in mail', 'Tafuta kwenye barua');

function MailSearch() {
  return (
    <SearchBox
      id="mailSearchTop"
      value={mailSearch.value}
      onInput={(text) => (mailSearch.value = text)}
      placeholder={searchLabel()}
    />
  );
}

/** A search ends with its bar, or it would go on hiding mail unseen. */
function PhoneSearchBar() {
  // The empty dependency list ties this to mounting and unmounting. The focus has to wait for the
  // mount, because the field isn't in the page before that.
  useEffect(() => {
    document.querySelector<HTMLElement>('#mailSearchTop')?.focus();
    return () => {
      // The close button sets searchOpen to false first, so the unmount that follows clears the
      // text. Opening a letter also unmounts the bar but leaves searchOpen true, so the search is
      // kept and the bar returns with the list.
      if (!searchOpen.peek()) mailSearch.value = '';
    };
  }, []);
  return (
    <header class="mail-top-bar">
      <MailSearch />
      <IconButton icon={X} label={WORDS.close()} onClick={() => (searchOpen.value = false)} />
    </header>
  );
}

function AccountChip() {
  // An empty mailbox name falls through to the account's own email, and to an empty string while
  // there is no session user.
  const address = currentMailbox() || (me.value?.user.email ?? '');
  return (
    <button
      type="button"
      id="whoChip"
      class="mail-who"
      title={lang('Switch account', 'Badilisha akaunti')}
      onClick={() => void openAccountSwitcher()}
    >
      <span class="mail-who-text">
        <strong class="truncate">{mailboxName(address)}</strong>
        <span class="muted truncate">{address}</span>
      </span>
      <MailboxAvatar address={address} />
    </button>
  );
}

export function TopBar() {
  const isPhone = isPhoneLayout.value;
  const isOnList = tab.value === 'email' && !openLetter.value;
  // All three conditions matter: searchOpen can stay true while a letter or another page is shown,
  // and the normal bar must appear there.
  if (isPhone && isOnList && searchOpen.value) return <PhoneSearchBar />;
  return (
    <header class="mail-top-bar">
      {isPhone && (
        <IconButton id="burger" icon={Menu} label={lang('Folders', 'Folda')} onClick={() => (navOpen.value = true)} />
      )}
      <h1 class="truncate">{tab.value === 'email' ? shownFolder.value.label : PAGES[tab.value].label()}</h1>
      {isOnList && !isPhone && <MailSearch />}
      {isOnList && isPhone && (
        <IconButton id="openSearch" icon={Search} label={searchLabel()} onClick={() => (searchOpen.value = true)} />
      )}
      {!isPhone && (
        <Button id="langBtn" variant="ghost" title={lang('Language', 'Lugha')} onClick={toggleLang}>
          EN · SW
        </Button>
      )}
      <IconButton id="refreshApp" icon={RefreshCw} label={lang('Refresh', 'Onyesha upya')} onClick={retryLoad} />
      <AccountChip />
    </header>
  );
}
