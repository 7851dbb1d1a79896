import { moduleSlug } from '#core/page-navigation.ts';
import { pageBridge } from '#features/assistant/host-page.ts';
import { appCatalogue, appLabel } from './apps/app-catalogue.ts';
import { sidebarCollapsed } from './frame/sidebar-state.ts';
import { executeFrontendAction, getFrontendContextSnapshot, navigateFrontend } from './links/page-bridge.ts';

export { VexlaAiMode } from '#features/assistant/vexla-ai-mode.tsx';

pageBridge.value = {
  getFrontendContextSnapshot,
  executeFrontendAction,
  navigateFrontend,
  isSidebarHidden: () => sidebarCollapsed.peek(),
  moduleLabel(slug) {
    const app = appCatalogue.find(({ appKey }) => moduleSlug(appKey) === slug);
    return app && appLabel(app);
  },
};
