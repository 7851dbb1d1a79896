/*
 * Starts a module page whose sections depend on the chosen mode. Both modes open with the same
 * overview and add one section of their own, while settings stands outside the mode lists. Labels
 * are functions, so the language is read when a label is drawn.
 */
import { Coffee, Factory, House, Layers, Settings, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';

/**
 * Loads the code on the first call; later calls reuse the loaded module.
 */
const view = () => import('../frame/sample-section.tsx');
const overview = { id: 'overview', label: WORDS.overview, icon: House, view };

startModulePage({
  module: 'kit/modes',
  title: () => lang('Modes', 'Hali za kazi'),
  modes: {
    label: () => lang('Mode', 'Hali ya kazi'),
    // A function, so the tenant is read when the key is needed: tenant `7` gives `kit-mode:7`.
    storageKey: () => `kit-mode:${tenantId()}`,
    list: [
      {
        id: 'factory',
        label: () => lang('Factory', 'Kiwanda'),
        icon: Factory,
        sections: [overview, { id: 'batches', label: () => lang('Batches', 'Bechi'), icon: Layers, view }],
      },
      {
        id: 'coffee',
        label: () => lang('Coffee', 'Kahawa'),
        icon: Coffee,
        sections: [overview, { id: 'farmers', label: () => lang('Farmers', 'Wakulima'), icon: Users, view }],
      },
    ],
  },
  sections: [{ id: 'settings', label: WORDS.settings, icon: Settings, view }],
});
