/*
 * Draws the main menu, docked or as a drawer: a logo, a module switch, a search box and one panel
 * below them. `Sidebar` owns two signals, the search text and whether apps replace sections, and
 * hands them to the children that change them; `panel` reads both to pick its content. Whether the
 * page has a section rail decides what the search covers: sections if it has one, apps if not.
 */
import { type Signal, useSignal } from '@preact/signals';
import { ChevronLeft, ChevronsUpDown, Search, X } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { rememberFocus } from '#ui/overlay/focus.ts';
import { AppList, matchingApps } from '../apps/app-list.tsx';
import { homeAddress, openApp } from '../apps/member-apps.ts';
import { moduleLook } from '../apps/module-icons.ts';
import { currentPage, hasSectionRail, isSoloProduct } from '../current-page.ts';
import { IconTile } from '../icon-tile.tsx';
import { SidebarPills } from '../pills/sidebar-pills.tsx';
import { RailHits, railHits } from '../sections/rail-search.tsx';
import { openBranchOfShownSection } from '../sections/section-navigation.ts';
import { SectionRail } from '../sections/section-rail.tsx';
import { pageTitle } from './page-identity.ts';
import { closeDrawer, setSidebarCollapsed } from './sidebar-state.ts';
import './sidebar.css';

/** The shapes of `icon.svg`. As an image it would take the browser a document of its own, before the first drawing. */
function AppIcon() {
  return (
    <svg viewBox="0 0 64 64" width={26} height={26} aria-hidden="true">
      <rect width="64" height="64" rx="14" fill="#2160d8" />
      <path d="M16 19h9l7 19 7-19h9L36.5 47h-9z" fill="#fff" />
    </svg>
  );
}

/**
 * Reading `value` while rendering subscribes the component, so typing redraws the results. Text of
 * spaces alone counts as no query.
 */
const queryOf = (text: Signal<string>) => text.value.trim().toLowerCase();

function openFirstHit(query: string) {
  // The app is used only on a page without a section rail. With a rail, a query that matches no
  // section opens nothing, even if an app matches it.
  const [app] = matchingApps(query);
  if (hasSectionRail.value) railHits(query)[0]?.open();
  else if (app) openApp(app);
}

function SidebarSearch({ text }: { text: Signal<string> }) {
  const label = hasSectionRail.value ? lang('Jump to…', 'Nenda kwa…') : lang('Find an app…', 'Tafuta programu…');

  function handleKey(event: KeyboardEvent) {
    // Taken before the field is emptied below, because Enter still needs it to open the first hit.
    const query = queryOf(text);
    // With an empty field, Escape passes on to the `nav` element, which closes the drawer. With
    // text in it, the first Escape only clears the field and a second one closes the drawer.
    if (!query || !['Enter', 'Escape'].includes(event.key)) return;
    event.preventDefault();
    // Without this, the Escape that clears the text would also reach the handler on `nav` and
    // close the drawer.
    event.stopPropagation();
    text.value = '';
    if (event.key === 'Enter') openFirstHit(query);
  }

  return (
    <label class="sidebar-search">
      <Search size={15} aria-hidden="true" />
      <input
        type="search"
        autocomplete="off"
        aria-label={label}
        placeholder={label}
        value={text.value}
        onInput={(event) => (text.value = event.currentTarget.value)}
        onKeyDown={handleKey}
      />
    </label>
  );
}

/** Names the module, and turns the sidebar between its sections and the member's other apps. */
function ModuleSwitch({ showsApps }: { showsApps: Signal<boolean> }) {
  const tile = <IconTile {...moduleLook(currentPage.value.module)} size="medium" />;
  const name = <strong class="truncate">{pageTitle.value}</strong>;
  // A solo product has no other apps to switch to here, so its name is plain text and `showsApps`
  // stays false.
  if (isSoloProduct.value) {
    return (
      <div class="sidebar-module">
        {tile}
        {name}
      </div>
    );
  }
  // The button only flips the signal; `Sidebar` reads it and swaps the panel.
  return (
    <button
      type="button"
      class="sidebar-module"
      aria-expanded={showsApps.value}
      onClick={() => (showsApps.value = !showsApps.value)}
    >
      {tile}
      <span class="nav-label">
        {name}
        <small>
          {showsApps.value ? lang('Back to sections', 'Rudi kwenye sehemu') : lang('All apps', 'Programu zote')}
        </small>
      </span>
      <ChevronsUpDown size={16} aria-hidden="true" />
    </button>
  );
}

export function Sidebar({ isDrawer }: { isDrawer: boolean }) {
  // Both signals live as long as this component. `AppFrame` removes it when the drawer closes, so
  // a reopened drawer starts with an empty search and the sections in view.
  const text = useSignal('');
  const showsApps = useSignal(false);
  const sidebar = useRef<HTMLElement>(null);
  const query = queryOf(text);

  useLayoutEffect(() => {
    // A docked sidebar stands beside the page and must not take focus from it.
    if (!isDrawer) return undefined;
    // The focus has to be remembered before it moves into the drawer, or the element to return to
    // would be lost. The `tabIndex` of -1 on `nav` is what lets it receive focus from code while
    // staying out of the Tab order.
    const restoreFocus = rememberFocus();
    openBranchOfShownSection();
    sidebar.current?.focus();
    // The page behind the drawer takes focus again only once it has stopped being inert.
    return () => queueMicrotask(restoreFocus);
  }, [isDrawer]);

  // The first match wins: without a rail the app list takes the query itself; with one, a query
  // outranks the module switch, so typing shows section hits even while the apps are open.
  // Choosing a hit clears the text, which brings back the panel that was there before.
  function panel() {
    if (!hasSectionRail.value) return <AppList query={query} />;
    if (query) return <RailHits query={query} onChosen={() => (text.value = '')} />;
    return showsApps.value ? <AppList /> : <SectionRail />;
  }

  // Escape sets `drawerOpen` to false and nothing more, so it does not collapse a docked sidebar;
  // the arrow button does that through `setSidebarCollapsed`.
  return (
    <nav
      id="sidebar"
      ref={sidebar}
      class={classNames('sidebar', isDrawer && 'open')}
      aria-label={lang('Main menu', 'Menyu kuu')}
      tabIndex={-1}
      onKeyDown={(event) => event.key === 'Escape' && closeDrawer()}
    >
      <div class="sidebar-head">
        <a class="sidebar-logo" href={pageAddress(homeAddress.value)}>
          <AppIcon />
          Vexla <span>Business</span>
        </a>
        {isDrawer ? (
          <IconButton icon={X} size="small" label={lang('Close menu', 'Funga menyu')} onClick={closeDrawer} />
        ) : (
          <IconButton
            icon={ChevronLeft}
            size="small"
            label={lang('Hide sidebar', 'Ficha utepe wa pembeni')}
            onClick={() => setSidebarCollapsed(true)}
          />
        )}
      </div>
      {hasSectionRail.value && <ModuleSwitch showsApps={showsApps} />}
      <SidebarSearch text={text} />
      <div class="sidebar-nav">{panel()}</div>
      <SidebarPills />
    </nav>
  );
}
