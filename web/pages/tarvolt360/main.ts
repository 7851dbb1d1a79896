/*
 * Builds the page's modes from `MODES` and hands them to `startModulePage`, together with the
 * record openers, the search and the mode bar. `pageModeOf` converts each fleet mode and gives its
 * sections and actions visibility tests as functions, so that rights are judged when the shell
 * asks and not while the module loads. The starting mode is settled separately, from the starred
 * mode, the remembered one and the visitor's rights.
 */
import { untracked } from '@preact/signals';
import { Settings } from 'lucide-preact';
import { FORM_KINDS } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import type { PageAction, PageMode } from '#shell/page-declaration.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { FleetMode } from './frame/fleet-mode.ts';
import { ModeBar } from './frame/mode-bar.tsx';
import { currentMode, MODE_LOOKS, modeName, MODES, primaryMode, settingsCategories } from './frame/modes.ts';
import { openForm, openRecord } from './register/openers.ts';
import { followMode, may, mayEnter, mayKeep, readsMode } from './register/records.ts';

/**
 * Flattens the groups in `creates` into one record keyed `new-<kind>`. A kind that stood in two
 * groups would keep the later entry only. The right is tested on the record type that `FORM_KINDS`
 * gives for the kind, not on the form.
 */
function formActions({ creates }: FleetMode): Record<string, PageAction> {
  const entries = creates
    .flatMap(({ forms }) => forms)
    .map(({ kind, label, icon }): [string, PageAction] => [
      `new-${kind}`,
      { label, icon, linkable: true, visible: () => mayKeep(FORM_KINDS[kind]), run: () => openForm(kind) },
    ]);
  return Object.fromEntries(entries);
}

function pageModeOf(mode: FleetMode): PageMode {
  // Once `mayEnter()` holds, this and the test of the `closed` section are opposites, so a mode
  // shows either its sections or the closed notice. Without it, neither shows.
  const isOpen = () => mayEnter() && readsMode(mode.id);
  const children = settingsCategories(mode).map((category) => ({
    id: `settings:${category.id}`,
    label: category.label,
    icon: category.icon,
  }));
  return {
    id: mode.id,
    label: () => modeName(mode.id),
    icon: MODE_LOOKS[mode.id].icon,
    sections: [
      ...mode.sections.map((section) => ({ ...section, visible: () => isOpen() && section.visible?.() !== false })),
      {
        id: 'settings',
        label: WORDS.settings,
        icon: Settings,
        visible: isOpen,
        children,
        view: () => import('./settings/settings-view.tsx'),
      },
      {
        id: 'closed',
        label: () => modeName(mode.id),
        unlisted: true,
        visible: () => mayEnter() && !readsMode(mode.id),
        view: () => import('./frame/closed-mode.tsx'),
      },
    ],
    actions: formActions(mode),
    phoneHome: { load: mode.phoneHome, givesWay: () => !readsMode(mode.id) },
  };
}

/** Where a first visit begins: a rental agent's in car rental. */
const ownMode = () => (MODES.find(({ id }) => may(`${id}.manage`)) ?? MODES.find(({ id }) => readsMode(id)))?.id;

// A function is passed, so the current mode can be looked up at each use and is not fixed at load.
followMode(() => currentMode().id);

startModulePage({
  module: 'tarvolt360',
  modes: {
    label: () => lang('Mode', 'Hali'),
    // The tenant is part of the key, so a mode remembered under one tenant is not taken up under
    // another.
    storageKey: () => `tarvolt360.lastMode:${tenantId()}`,
    // Starring a mode must not move the page that is open.
    startIn: (remembered) =>
      untracked(
        () =>
          [primaryMode.read(), remembered].find((id) => MODES.some((mode) => mode.id === id && readsMode(mode.id))) ||
          ownMode(),
      ),
    ownSwitch: true,
    list: MODES.map(pageModeOf),
  },
  // A quarry's records lead to the copies that the fleet has of them.
  recordOpeners: {
    fuel_tank_txn: (id) => openRecord('fuel_tank_txn', id),
    maintenance: (id) => openRecord('maintenance', id),
  },
  // The search code is imported when a search is first run, which keeps it out of the page's
  // initial load.
  searchRecords: async (query) => (await import('./frame/search-records.ts')).searchRecords(query),
  Banner: ModeBar,
});
