/*
 * Works out which apps the member may see, keeps the choice of the page that opens after login,
 * and turns an app into a link or a navigation. The computed values follow the signals they read,
 * while the click counts are a snapshot: new clicks go to storage and affect the list only after
 * the page loads again.
 */
import { computed, signal } from '@preact/signals';
import { builtPages, deployment } from '#core/deployment.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import {
  appLandingPage,
  canOpenPosReports,
  DEFAULT_MODULE_KEY,
  hasAppAccess,
  hasDashboard,
} from '#core/session/landing/access.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { tenantId } from '#core/session/session-store.ts';
import { readStored, readStoredJson, writeStored, writeStoredJson } from '#core/storage/storage.ts';
import { usesProjectsHint } from '#features/projects/sidebar-hint.ts';
import { currentPage, isSoloProduct } from '../current-page.ts';
import { askAndGoTo } from '../links/leaving.ts';
import { appCatalogue } from './app-catalogue.ts';
import { accessibleApps, type ClickCounts, type MemberApp } from './app-rules.ts';

const CLICKS_KEY = 'vexla-app-clicks';

const storedClicks = () => readStoredJson<ClickCounts>(CLICKS_KEY) ?? {};

/** As they stood when the page started: a list must not reorder itself under the pointer. */
export const clickCounts = storedClicks();

/**
 * An empty string means that nothing is pinned, whether the stored entry is missing or
 * `chooseDefault` was given an empty path.
 */
export const defaultModule = signal(readStored(DEFAULT_MODULE_KEY) ?? '');

/**
 * The POS page needs a permission as well as being built; for other paths, being in the build is
 * enough.
 */
export function hasPage(path: string): boolean {
  return builtPages.includes(path) && (path !== '/pos/' || canOpenPosReports());
}

export const memberApps = computed(() => {
  // Without the first test, a missing tenant id would match an operator id that is also empty.
  const isOperator = tenantId() !== '' && tenantId() === deployment.operatorTenantId;
  const audience = {
    isOperator,
    usesProjects: usesProjectsHint.read() === true,
    hasAppAccess: (key: string) => (key === 'dashboard' ? hasDashboard() : hasAppAccess(key)),
    hasPage,
  };
  return accessibleApps(appCatalogue, audience, clickCounts);
});

/** Where the logo leads, and the page on which the back button puts the app away. */
export const homeAddress = computed(() => {
  const { module, soloHome } = currentPage.value;
  // Only null or undefined from `soloHome` falls back to the module's own path.
  if (isSoloProduct.value) return soloHome?.() ?? `/${module}/`;
  return hasDashboard() ? '/dashboard/' : appLandingPage();
});

/** The page that opens after signing in; an empty path leaves it to the member's role. */
export function chooseDefault(path: string): void {
  defaultModule.value = path;
  writeStored(DEFAULT_MODULE_KEY, path || null);
}

export function countAppClick({ href }: MemberApp): void {
  // Storage is read again because `clickCounts` may be behind: with 3 in the snapshot and 5
  // stored, this writes 6, not 4. The key is `href`, not `effectiveHref`.
  const counts = storedClicks();
  writeStoredJson(CLICKS_KEY, { ...counts, [href]: (counts[href] ?? 0) + 1 });
}

export function appLink({ external, effectiveHref }: MemberApp) {
  return external ? { href: external, target: '_blank', rel: 'noopener' } : { href: pageAddress(effectiveHref) };
}

/**
 * The navigation is started but not awaited, so the caller continues before it has settled.
 */
export function openApp({ external, effectiveHref }: MemberApp): void {
  if (external) openExternal(external);
  else void askAndGoTo(pageAddress(effectiveHref));
}
