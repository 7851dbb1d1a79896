/*
 * Starts the manufacturing page by filling `plantModes` and then handing the shell its modes,
 * actions and openers. Dialogs, search and the published functions are imported when they are
 * called for, which keeps them out of the first load.
 */
import { computed } from '@preact/signals';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { modes } from './factory/modes.ts';
import { loadEveryMode } from './frame/every-mode.ts';
import { fetchOtherOverview, opensInFactory } from './frame/opens-in-factory.ts';
import { PAGE_ACTIONS, pageModeOf, startPlant } from './frame/page-modes.ts';
import { PlantBar } from './frame/plant-bar.tsx';
import { plantModes } from './frame/plant-mode.ts';
import { MODE_KEY, startingMode } from './frame/starting-mode.ts';

const pageModes = computed(() => plantModes.value.map(pageModeOf));

async function start(): Promise<void> {
  plantModes.value = modes;
  // The overview request is not awaited, so it runs while the modes load; the page itself starts
  // after them.
  if (!opensInFactory(modes)) {
    fetchOtherOverview();
    await loadEveryMode();
  }
  startModulePage({
    module: 'manufacturing',
    modes: {
      label: () => lang('Mode', 'Hali'),
      storageKey: () => MODE_KEY + tenantId(),
      startIn: startingMode,
      ownSwitch: true,
      // A getter reads `pageModes` at each use. A plain value would stay as it was at the start
      // and miss later changes to `plantModes`.
      get list() {
        return pageModes.value;
      },
    },
    actions: PAGE_ACTIONS,
    recordOpeners: {
      order: async (number) => (await forDialog(import('./factory/orders/order-detail.tsx')))?.openOrderDetail(number),
    },
    searchRecords: async (query) => (await import('./frame/search-records.ts')).searchRecords(query),
    Banner: PlantBar,
    onReady: startPlant,
    published: () => import('./published.ts'),
  });
}

void start();
