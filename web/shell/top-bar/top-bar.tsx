/*
 * Lays out the bar across the top of a page, with an optional menu button and whatever control the
 * current page brings. Its parts read shared signals such as `currentPage` and `theme` while they
 * render, so a change redraws them without props being passed down. Clicks go the other way: they
 * choose a theme, open the drawer or start a search. The appearance and account panels load
 * through `Dropdown` when first asked for.
 */
import { Menu, Moon, Search, Settings, SlidersHorizontal, Sun } from 'lucide-preact';
import { lang, toggleLang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { memberName } from '#core/session/session-store.ts';
import { classNames } from '#ui/class-names.ts';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { NotificationBell } from '#widgets/notification-bell/notification-bell.tsx';
import { hasPage } from '../apps/member-apps.ts';
import { currentPage, hasSectionRail } from '../current-page.ts';
import { drawerOpen } from '../frame/sidebar-state.ts';
import { openSearch } from '../search/open-search.ts';
import { BusinessSwitcher, WarehouseSwitcher } from '../switchers/switchers.tsx';
import { theme } from './appearance.ts';
import { AssistantPill } from './assistant-pill.tsx';
import { Dropdown } from './dropdown.tsx';
import './top-bar.css';

/**
 * Both dropdowns take their panel from this one module. The dynamic import keeps it out of the
 * bar's own load, and a second call gets the module that is already there.
 */
const loadMenus = () => import('./account-menu.tsx');

/**
 * Spread into a button or link, so that its accessible name and its tooltip stay the same.
 */
const named = (name: string) => ({ 'aria-label': name, title: name });

function SearchPill() {
  const label = lang('Search this module, pages, actions and records', 'Tafuta moduli hii, kurasa, vitendo na rekodi');
  return (
    <button
      type="button"
      class="topbar-button topbar-search"
      aria-label={label}
      aria-keyshortcuts="Control+K"
      onClick={() => void openSearch()}
    >
      <Search size={16} aria-hidden="true" />
      <span class="topbar-wide-only">{WORDS.search()}</span>
      <kbd class="topbar-search-hint topbar-wide-only" data-keys="Ctrl K" aria-hidden="true" />
    </button>
  );
}

/** On a phone these give way: the account menu offers them all. */
function QuickSettings() {
  // The icon and the name tell where a click leads, not what is set: in the dark theme the button
  // shows a sun, is named "Light theme" and chooses `light`.
  const isDark = theme.value === 'dark';
  const ThemeIcon = isDark ? Sun : Moon;
  // The language button speaks the language that it switches to, so an English page shows "SW"
  // with a Swahili name. The two texts are therefore crossed on purpose, unlike in other `lang`
  // calls.
  return (
    <div class="topbar-actions topbar-wide-only">
      <button
        type="button"
        class="topbar-button topbar-language"
        {...named(lang('Badili lugha: SW', 'Switch language: EN'))}
        onClick={toggleLang}
      >
        {lang('SW', 'EN')}
      </button>
      <button
        type="button"
        class="topbar-button theme-toggle"
        {...named(isDark ? lang('Light theme', 'Mandhari meupe') : lang('Dark theme', 'Mandhari meusi'))}
        onClick={() => theme.choose(isDark ? 'light' : 'dark')}
      >
        <ThemeIcon size={18} aria-hidden="true" />
      </button>
      <Dropdown label={lang('Appearance', 'Mwonekano')} load={async () => (await loadMenus()).TweaksPanel}>
        <SlidersHorizontal size={18} aria-hidden="true" />
      </Dropdown>
      {hasPage('/settings/') && (
        <a class="topbar-button" href={moduleLink('settings')} {...named(WORDS.settings())}>
          <Settings size={18} aria-hidden="true" />
        </a>
      )}
    </div>
  );
}

/** A wide page without sections starts with its app list closed, and a new owner must see the way to it. */
function MenuButton() {
  // Where this holds, the visible word "Apps" names the button. Otherwise only the icon shows, and
  // `named` has to supply the name.
  const opensApps = !hasSectionRail.value && !isPhoneLayout.value;
  return (
    <button
      type="button"
      id="menu-btn"
      class={classNames('topbar-button', opensApps && 'topbar-apps')}
      {...(!opensApps && named(lang('Open menu', 'Fungua menyu')))}
      onClick={() => (drawerOpen.value = true)}
    >
      <Menu size={20} aria-hidden="true" />
      {opensApps && lang('Apps', 'Programu')}
    </button>
  );
}

export function TopBar({ hasMenuButton }: { hasMenuButton: boolean }) {
  const { TopBarControl } = currentPage.value;
  return (
    <header class="topbar">
      {hasMenuButton && <MenuButton />}
      {TopBarControl && <TopBarControl />}
      <div class="topbar-scope">
        <BusinessSwitcher />
        <WarehouseSwitcher />
      </div>
      <SearchPill />
      <AssistantPill />
      <QuickSettings />
      <NotificationBell />
      <Dropdown
        id="userMenuBtn"
        panelId="vexla-user-menu"
        label={lang('Account, settings and sign out', 'Akaunti, mipangilio na kutoka')}
        load={async () => (await loadMenus()).AccountMenu}
      >
        <Avatar name={memberName()} />
      </Dropdown>
    </header>
  );
}
