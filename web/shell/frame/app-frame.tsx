/*
 * Arranges the sidebar, top bar, content and tab bar according to the screen, the collapsed state
 * and the drawer. The bars come from the `menus` signal, which is empty until their code has
 * loaded; until then, bare elements with the same classes stand in for them and the content is
 * drawn regardless. When the signal is set, the frame renders again with the real ones.
 */
import { ChevronRight } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { classNames } from '#ui/class-names.ts';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { currentPage, hasSectionRail, isSoloProduct } from '../current-page.ts';
import { onPlainClick } from '../links/plain-click.ts';
import { SectionContent } from '../sections/section-content.tsx';
import { menus } from './menu-code.ts';
import { closeDrawer, drawerOpen, setSidebarCollapsed, sidebarCollapsed } from './sidebar-state.ts';
import './app-frame.css';
import './nav-rows.css';

/** Where the sidebar starts hidden, the button says what it does in words. */
function ShowSidebarButton() {
  const action = lang('Show sidebar', 'Onyesha utepe wa pembeni');
  // Pages with a section rail get the bare arrow; the others also show the word.
  const text = hasSectionRail.value ? '' : lang('Menu', 'Menyu');
  return (
    <button
      type="button"
      class="sidebar-show-btn"
      aria-label={text ? `${text}: ${action}` : action}
      title={action}
      onClick={() => setSidebarCollapsed(false)}
    >
      <ChevronRight size={14} aria-hidden="true" />
      {text && <span class="sidebar-edge-label">{text}</span>}
    </button>
  );
}

export function AppFrame() {
  const isPhone = isPhoneLayout.value;
  // Docked and drawer exclude each other: `drawerOpen` counts only while the sidebar is not
  // docked, so a phone can show it only as a drawer.
  const isDocked = !isPhone && !sidebarCollapsed.value;
  const isDrawer = !isDocked && drawerOpen.value;
  const { soloTabs } = currentPage.value;
  const { Sidebar, SoloTabBar, TabBar, TopBar } = menus.value ?? {};
  // A solo product gets a tab bar on a phone only if its page declares `soloTabs`; those then take
  // the place of the usual tabs.
  const hasTabBar = isPhone && (!isSoloProduct.value || soloTabs !== undefined);

  // While the drawer is open, the bars and the content are inert, so focus and clicks cannot reach
  // them. The backdrop must stay outside that element, or its click could no longer close the
  // drawer.
  return (
    <div class={classNames('app-frame', isDocked && 'has-sidebar', hasTabBar && 'has-tab-bar')}>
      <a class="skip-link" href="#content" onClick={onPlainClick(() => document.getElementById('content')?.focus())}>
        {lang('Skip to content', 'Ruka hadi maudhui')}
      </a>
      {Sidebar && (isDocked || isDrawer) && <Sidebar isDrawer={isDrawer} />}
      {!Sidebar && isDocked && <div class="sidebar" />}
      {isDrawer && <div id="sidebarOverlay" class="sidebar-backdrop" aria-hidden="true" onClick={closeDrawer} />}
      <div inert={isDrawer}>
        {TopBar ? <TopBar hasMenuButton={!isDocked} /> : <header class="topbar" />}
        <SectionContent />
        {hasTabBar && !TabBar && <div class="vexla-mtabs" />}
        {hasTabBar && (soloTabs ? SoloTabBar && <SoloTabBar ids={soloTabs} /> : TabBar && <TabBar />)}
        {!isPhone && !isDocked && <ShowSidebarButton />}
      </div>
    </div>
  );
}
