/*
 * Importing this module fills `pageBridge` with the shell's functions, through which the assistant
 * reads and steers the page. `openAfterMove` separately reopens the conversation after a move.
 */
import { moduleSlug } from '#core/page-navigation.ts';
import { pageBridge, wasMovedTo } from '#features/assistant/host-page.ts';
import { VexlaAiMode } from '#features/assistant/vexla-ai-mode.tsx';
import { appCatalogue, appLabel } from './apps/app-catalogue.ts';
import { sidebarCollapsed } from './frame/sidebar-state.ts';
import { executeFrontendAction, getFrontendContextSnapshot, navigateFrontend } from './links/page-bridge.ts';

export { VexlaAiMode };

pageBridge.value = {
  getFrontendContextSnapshot,
  executeFrontendAction,
  navigateFrontend,
  // `peek` answers without subscribing the caller to the sidebar's state.
  isSidebarHidden: () => sidebarCollapsed.peek(),
  moduleLabel(slug) {
    // Either half of an app may match: slug `crm` is compared as `/crm/`. An unknown slug yields
    // undefined.
    const app = appCatalogue.find(({ href, otherHalf }) => [href, otherHalf?.href].includes(`/${slug}/`));
    return app && appLabel(app);
  },
};

/** The conversation stays in sight on the page to which the assistant has moved the member. */
export function openAfterMove(module: string): void {
  if (wasMovedTo(moduleSlug(module))) VexlaAiMode.open();
}
