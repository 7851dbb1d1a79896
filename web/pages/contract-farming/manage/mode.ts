/*
 * Declares the farm management mode to the shell: its sections, its actions, the New menu, the
 * phone home and the record search. Most of it is labels and functions that run later, so screens
 * and forms are loaded when they are needed and not with this declaration. Sections, menu and
 * phone rail refer to actions by their keys, so a key changed in one place must be changed in the
 * others. Once the mode is ready, onReady starts the background work after the first reads.
 */
import {
  BookOpen,
  ClipboardList,
  Coins,
  Grid2x2,
  HandCoins,
  Layers,
  Leaf,
  type LucideIcon,
  Map as MapIcon,
  MapPin,
  Receipt,
  Ruler,
  Sprout,
  Trash2,
  UserPlus,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { activeMode } from '#shell/current-page.ts';
import { onDemand } from '#shell/on-demand.ts';
import type { Label, PageAction } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import type { FarmingMode } from '../frame/farming-mode.ts';
import { FORMULAS, VISITS } from '../frame/shared-sections.ts';
import { LABOUR_FORMS, LABOUR_SECTIONS } from '../labour/navigation.ts';
import { may, mayKeepRecords, mayPay } from '../oversight/rights.ts';
import { PAYMENT_SECTIONS } from '../payments/sections.ts';
import { startSchemeForm } from '../scheme/forms/open-form.ts';
import { FARM_WORDS } from './terms.ts';

/**
 * The import sits in a function so that the forms' code stays out of the first load. Repeated
 * calls get the same module.
 */
const forms = () => import('./open.ts');

type Forms = Awaited<ReturnType<typeof forms>>;

/**
 * Makes an action that loads the forms on demand and then opens one of them. Unless told
 * otherwise, it is visible to those who may keep records.
 */
function form(
  label: Label,
  icon: LucideIcon,
  open: (forms: Forms) => unknown,
  visible: () => boolean = mayKeepRecords,
): PageAction {
  const run = async () => {
    // onDemand can come back with nothing, and then no form is opened.
    const loaded = await onDemand(forms());
    if (loaded) await open(loaded);
  };
  return { label, icon, linkable: true, visible, run };
}

/**
 * The order of the keys is the order in the New menu and on the phone rail, as both are made with
 * Object.keys.
 */
const farmForms = {
  'fm-add-farm': form(FARM_WORDS.farm, Sprout, (open) => open.openFarmForm()),
  'fm-add-plot': form(FARM_WORDS.plot, Grid2x2, (open) => open.openAddPlot()),
  'fm-add-subplot': form(FARM_WORDS.subplot, Layers, (open) => open.openAddSubPlot()),
  'fm-add-activity': form(
    FARM_WORDS.activity,
    ClipboardList,
    (open) => open.openActivityForm(),
    () => may('activity.create'),
  ),
  visit: {
    label: () => lang('Field Visit', 'Ziara ya Shambani'),
    icon: MapPin,
    linkable: true,
    visible: mayKeepRecords,
    // This form does not come from open.ts, so the action is written out here and does not go
    // through form().
    run: () => startSchemeForm('visit'),
  },
  'fm-record-revenue': form(
    () => lang('Revenue / Sale', 'Mapato / Mauzo'),
    Coins,
    (open) => open.openSaleForm(),
  ),
  'fm-record-expense': form(FARM_WORDS.expense, Receipt, (open) => open.openExpenseForm()),
  'fm-add-plant': form(FARM_WORDS.plant, Leaf, (open) => open.openAddPlant()),
  'fm-plants-db': form(
    FARM_WORDS.library,
    BookOpen,
    (open) => open.openPlantLibrary(),
    () => true,
  ),
};

/**
 * LABOUR_FORMS is spread last, so an entry there would replace one here with the same key.
 */
const labourForms = {
  'fm-vibarua': form(
    () => 'Kibarua',
    UserPlus,
    (open) => open.openVibarua(),
  ),
  'fm-vibarua-pay': form(
    () => lang('Pay Kibarua', 'Lipa Kibarua'),
    HandCoins,
    (open) => open.openPayKibarua(),
    () => mayPay() || may('payment.request'),
  ),
  ...LABOUR_FORMS,
};

const actions = { ...farmForms, ...labourForms };
/**
 * Actions whose entry on the phone rail gets noPlus. They are matched by key, and a key that
 * matches no action has no effect.
 */
const CREATE_NOTHING = new Set(['fm-plants-db', 'fm-vibarua-pay', 'cfExtOpenLogWork', 'cfExtOpenWeeklyRun']);

/**
 * Each createAction names a key of actions. firstReads lists the requests that a section's screen
 * starts with; the farms list asks for the work log as well as the farm data.
 */
export const mode: FarmingMode = {
  id: 'farm_manage',
  label: () => lang('Farm Manage', 'Simamia Shamba'),
  icon: Sprout,
  sections: [
    {
      id: 'farms',
      label: FARM_WORDS.farms,
      icon: Sprout,
      createAction: 'fm-add-farm',
      view: () => import('./portfolio/portfolio-screen.tsx'),
      isMainList: true,
      firstReads: ['/contract-farming/fm-blob', '/contract-farming/work-log?limit=5000'],
    },
    {
      id: 'farm-map',
      label: () => lang('Farm Map', 'Ramani ya Shamba'),
      icon: MapIcon,
      view: () => import('../map/map-screen.tsx'),
      firstReads: ['/contract-farming/fm-blob'],
    },
    {
      id: 'plot',
      label: FARM_WORDS.plot,
      unlisted: true,
      view: () => import('./portfolio/plot-screen.tsx'),
      firstReads: ['/contract-farming/fm-blob'],
    },
    {
      id: 'activities',
      label: FARM_WORDS.activities,
      icon: ClipboardList,
      createAction: 'fm-add-activity',
      view: () => import('./activities/activities-screen.tsx'),
      firstReads: ['/contract-farming/fm-blob'],
    },
    VISITS,
    FORMULAS,
    {
      id: 'units',
      label: FARM_WORDS.unitQuantities,
      icon: Ruler,
      view: () => import('./units/units-screen.tsx'),
    },
    { id: 'trash', label: WORDS.trash, icon: Trash2, view: () => import('./trash/trash-screen.tsx') },
    {
      id: 'sales',
      group: () => lang('Money', 'Fedha'),
      label: FARM_WORDS.sales,
      icon: Coins,
      createAction: 'fm-record-revenue',
      view: () => import('./money/sales-screen.tsx'),
    },
    {
      id: 'expenses',
      label: FARM_WORDS.expenses,
      icon: Receipt,
      createAction: 'fm-record-expense',
      view: () => import('./money/expenses-screen.tsx'),
    },
    ...PAYMENT_SECTIONS,
    ...LABOUR_SECTIONS,
  ],
  actions,
  newMenu: [
    { head: () => lang('Farm Manage', 'Simamia Shamba'), actions: Object.keys(farmForms) },
    { head: () => lang('Labor & Projects', 'Wafanyakazi na Miradi'), actions: Object.keys(labourForms) },
  ],
  phoneHome: {
    // The rail holds every action, those of the farm first and then those for labour.
    load: () => import('./portfolio/home-figures.ts'),
    rail: Object.keys(actions).map((action) => ({ action, noPlus: CREATE_NOTHING.has(action) })),
  },
  // The search code is loaded with the first query; later queries reuse the module.
  searchRecords: async (query) => (await import('./search-records.ts')).searchFarms(query),
  async onReady() {
    // Upkeep must not start before this wait is over, so that it does not run ahead of the page's
    // first reads.
    await afterFirstReads();
    (await import('./upkeep.ts')).startUpkeep();
    // Checked only after the waits above, because the user may have moved to another mode
    // meanwhile. peek reads the current mode without subscribing to it, and void means that
    // onReady does not wait for the fetch itself.
    if (activeMode.peek()?.id === 'farm_manage') void (await forms()).fetchFieldCode();
  },
};
