import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { PAGE_ACTIONS, pageModeOf, startPlant } from './frame/page-modes.ts';
import { PlantBar } from './frame/plant-bar.tsx';
import { MODE_ORDER, type PlantMode, plantModes } from './frame/plant-mode.ts';
import { startingMode } from './frame/starting-mode.ts';

const folders = Object.values(import.meta.glob<{ modes: PlantMode[] }>('./*/modes.ts', { eager: true }));

plantModes.value = MODE_ORDER.flatMap((id) => folders.flatMap(({ modes }) => modes.filter((mode) => mode.id === id)));

startModulePage({
  module: 'manufacturing',
  modes: {
    label: () => lang('Mode', 'Hali'),
    storageKey: () => `vexla-mfg-mode:${tenantId()}`,
    startIn: startingMode,
    ownSwitch: true,
    list: plantModes.value.map(pageModeOf),
  },
  actions: PAGE_ACTIONS,
  recordOpeners: {
    order: async (number) => (await import('./factory/orders/order-detail.tsx')).openOrderDetail(number),
  },
  searchRecords: async (query) => (await import('./frame/search-records.ts')).searchRecords(query),
  Banner: PlantBar,
  onReady: startPlant,
  published: () => import('./published.ts'),
});
