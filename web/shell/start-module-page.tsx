import { effect } from '@preact/signals';
import { render } from 'preact';
import { dotted } from '#core/dotted.ts';
import '#ui/theme/base.css';
import { navigatorSlot } from '#core/page-navigation.ts';
import { afterFirstReads, notePending } from '#core/requests/page-reads.ts';
import { bootSession } from '#core/session/boot-session.ts';
import { accessNotice } from '#core/session/landing/access.ts';
import { tenantId } from '#core/session/session-store.ts';
import { leftCompany } from '#core/session/tab-company.ts';
import { readForTab } from '#core/storage/storage.ts';
import { shellPlatform } from '#core/surface/surface.ts';
import { pause } from '#core/time/pause.ts';
import { currentPage, rememberActiveMode } from './current-page.ts';
import { AppFrame } from './frame/app-frame.tsx';
import { renewDatedSeal } from './frame/dated-seal.ts';
import { loadFontInTurn } from './frame/hold-font.ts';
import { loadMenus, showMenus } from './frame/menu-code.ts';
import { pageTitle } from './frame/page-identity.ts';
import { followArrivalLink } from './links/arrival.ts';
import { guardLinks } from './links/leaving.ts';
import { runAction } from './links/page-actions.ts';
import { addressQuery } from './links/page-address.ts';
import { tellOfLostCode } from './lost-code.ts';
import { publishNamespacesSoon } from './namespaces/publish-soon.ts';
import type { PageDeclaration } from './page-declaration.ts';
import { followShownHome, shownHomeLoaded } from './phone/home-code.ts';
import { prepareSearch } from './search/open-search.ts';
import { followShownSection, prefetchSectionsWhenIdle, waitBrieflyForSection } from './sections/section-code.ts';
import {
  followHistory,
  goToSection,
  openBranchOfShownSection,
  shownSection,
  shownSectionId,
} from './sections/section-navigation.ts';
import { assistantSlot } from './slots.ts';
import { startSurface } from './surface/start-surface.ts';
import { refreshLocations } from './switchers/scope-change.ts';
import { applyTweaks } from './top-bar/appearance.ts';

function followNavigation(): void {
  navigatorSlot.value = {
    activeSection: shownSectionId,
    sectionQuery: addressQuery,
    showSection: goToSection,
    runAction,
  };
  addEventListener('popstate', followHistory);
  guardLinks();
  shownSectionId.subscribe(openBranchOfShownSection);
  effect(() => {
    const names = [shownSection.value?.section.label(), pageTitle.value, 'Vexla Business'];
    document.title = dotted(...new Set(names));
  });
  followShownHome();
  followShownSection();
}

function showNoticeWhenClosed(root: Element): void {
  accessNotice.subscribe(async (notice) => {
    if (!notice) return;
    const { ClosedPage } = await import('./frame/closed-page.tsx');
    render(<ClosedPage notice={notice} />, root);
  });
}

async function start(page: PageDeclaration): Promise<void> {
  const root = document.body.appendChild(document.createElement('div'));
  // The check goes first, for it wraps `fetch`; the first section's code loads while its answer is awaited.
  const mayStart = bootSession(() => import('./links/company-link.ts'));
  notePending(mayStart);
  loadMenus();
  // Lets the session's answer in before the rest of the start, so that the page's reads go out at once.
  await pause(0);
  void loadFontInTurn();
  currentPage.value = page;
  applyTweaks();
  followNavigation();
  showNoticeWhenClosed(root);
  if (shellPlatform() === 'android') void import('./phone/back-button.ts').then((back) => back.startBackButton());
  if (!(await mayStart)) return;

  // Its failure is its own, and no action's.
  void (async () => page.onReady?.())();
  await waitBrieflyForSection(shownHomeLoaded());
  // Among a frame's own callbacks, the drawing would be seen only by the frame after it.
  await pause(0);
  if (accessNotice.peek()) return;
  rememberActiveMode();
  assistantSlot.value = async () => (await import('./assistant.ts')).VexlaAiMode;
  render(<AppFrame />, root);
  void showMenus().then((menus) => menus?.offerSetupWizard(page.module));
  publishNamespacesSoon(page.published);
  // Settings puts its section into the address while this code is still loading.
  const { search } = location;
  if (search.includes('drive_'))
    void import('./pills/backup-return.ts').then((pill) => pill.handleBackupOAuthReturn(search));
  if (/[?&]error=access_denied/.test(location.search))
    void import('./links/refused-access.ts').then((links) => links.tellRefusedAccess());
  followArrivalLink();
  const left = leftCompany(tenantId());
  if (left) void import('./switchers/other-company.ts').then((other) => other.askWhichCompany(left));
  if (readForTab('vexla-ai-move')) void import('./assistant.ts').then((shell) => shell.openAfterMove(page.module));
  await Promise.all([
    afterFirstReads().then(refreshLocations),
    afterFirstReads().then(renewDatedSeal),
    prepareSearch(),
    prefetchSectionsWhenIdle(),
  ]);
}

/** Draws a module page from its declaration, once the session is confirmed and the member may open it. */
export function startModulePage(page: PageDeclaration): void {
  tellOfLostCode();
  void start(page);
  startSurface();
}
