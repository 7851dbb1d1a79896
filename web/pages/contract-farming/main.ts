import { Settings } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { FarmingBar, RoleNotice } from './frame/farming-bar.tsx';
import { FARMING_MODES } from './frame/farming-mode.ts';

startModulePage({
  module: 'contract-farming',
  modes: {
    label: () => lang('Farming mode', 'Hali ya kilimo'),
    storageKey: () => `vexla-cf-mode:${tenantId()}`,
    ownSwitch: true,
    list: FARMING_MODES,
  },
  sections: [
    {
      id: 'settings',
      group: () => lang('Administration', 'Utawala'),
      label: WORDS.settings,
      icon: Settings,
      view: () => import('./settings/settings-screen.tsx'),
      firstReads: [
        '/contract-farming/fm-blob',
        '/auth/team/members?tenantId=:tenant',
        '/hr/employees?tenantId=:tenant',
        '/contract-farming/workers?type=permanent&limit=500',
      ],
    },
  ],
  recordOpeners: Object.fromEntries(FARMING_MODES.flatMap((mode) => Object.entries(mode.recordOpeners ?? {}))),
  searchRecords: async (query) =>
    (await Promise.all(FARMING_MODES.map(async (mode) => (await mode.searchRecords?.(query)) ?? []))).flat(),
  Banner: FarmingBar,
  Notices: RoleNotice,
  published: () => import('./published.ts'),
  onReady: () => Promise.all(FARMING_MODES.map(async (mode) => mode.onReady?.())),
});
