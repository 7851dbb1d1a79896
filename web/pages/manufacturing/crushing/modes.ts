/*
 * Declares the crushing mode to the manufacturing page: its sections, entry forms, role tools,
 * start rule and phone home screen. The lists are built once when the module loads, but labels and
 * visibility are functions, so language, settings and role are asked later. Screens and forms are
 * imported on demand, which keeps them out of the first load. The permission checks come from
 * frame/quarry.ts, so the navigation and the forms follow the same rules.
 */
import { untracked } from '@preact/signals';
import {
  Boxes,
  Calculator,
  ChartColumn,
  DoorOpen,
  Factory,
  FileText,
  Fuel,
  LayoutDashboard,
  MapPin,
  Mountain,
  Pickaxe,
  Scale,
  Settings,
  SlidersHorizontal,
  Users,
  Workflow,
} from 'lucide-preact';
import { TAB_FLOWS, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { CRUSHING_REPORT_DEFS } from '#contract/manufacturing/crushing/roles.ts';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import type { PlantMode } from '../frame/plant-mode.ts';
import { amendmentsSection } from '../frame/shared-sections.ts';
import { starredMode } from '../frame/starting-mode.ts';
import { usualTypeLabel } from '../history/action-words.ts';
import { fleetSlot } from '../shared-mode/fleet-slot.ts';
import { coffeeFleetLink } from './fleet/movement-trips.ts';
import { REPORT_NAMES, REPORT_PREFIX, ROLE_SWITCH, SETUP_PREFIX, setupSections, tabs } from './frame/names.ts';
import { inUseHint, mayRecord, mayRunReport, mayViewTab, roles } from './frame/quarry.ts';
import { Banner, Tools } from './frame/role-bar.tsx';

/**
 * The keys also decide which ids scoped accepts, so a new scoped tab needs an icon here as well as
 * a label in tabs.
 */
const ICONS = {
  'crushing-quarry': Mountain,
  'crushing-plant': Factory,
  'crushing-weighbridge': Scale,
  'crushing-gate': DoorOpen,
  'crushing-equipment': Fuel,
  costing: Calculator,
  'crushing-reports': ChartColumn,
  'crushing-setup': Settings,
};

const SETUP_ICONS = { products: Boxes, processes: Workflow, site: MapPin, rules: SlidersHorizontal, people: Users };

/**
 * Ties label, icon and visibility to the one id. These come after the spread, so they win over
 * anything the section brings under the same names.
 */
function scoped(section: Omit<Section, 'label'> & { id: keyof typeof ICONS }): Section {
  const { id } = section;
  return { ...section, label: () => tabs.label(id), icon: ICONS[id], visible: () => mayViewTab(id) };
}

/**
 * Follows the order of CRUSHING_REPORT_DEFS. Each report has its own check, so single reports can
 * vanish while the Reports tab stays.
 */
const reportSections = CRUSHING_REPORT_DEFS.map(({ key }): Section => ({
  id: REPORT_PREFIX + key,
  icon: FileText,
  // The royalty report gets a shorter name here than in REPORT_NAMES.
  label: () => (key === 'royalty-summary' ? lang('Madini Royalty', 'Mrabaha wa Madini') : lang(...REPORT_NAMES[key])),
  visible: () => mayRunReport(key),
}));

const setupChildren = setupSections.values.map((id): Section => ({
  id: SETUP_PREFIX + id,
  icon: SETUP_ICONS[id],
  // No visible check is set on these children, unlike the reports.
  label: () => setupSections.label(id),
}));

/**
 * The overview carries no visible check of its own, so it does not depend on a stage or a tab
 * right. That fits its use in viewAs as the section to fall back to.
 */
const sections: Section[] = [
  { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview/overview.tsx') },
  scoped({
    id: 'crushing-quarry',
    group: () => lang('Operations', 'Shughuli'),
    view: () => import('./records/quarry.tsx'),
  }),
  scoped({ id: 'crushing-plant', view: () => import('./records/plant.tsx') }),
  scoped({ id: 'crushing-weighbridge', createAction: TYPE.ticket, view: () => import('./records/weighbridge.tsx') }),
  scoped({ id: 'crushing-gate', createAction: TYPE.pass, view: () => import('./records/gate.tsx') }),
  scoped({ id: 'crushing-equipment', view: () => import('./records/equipment.tsx') }),
  scoped({ id: 'costing', group: () => lang('Office', 'Ofisi'), view: () => import('./costing/costing-screen.tsx') }),
  { ...amendmentsSection, visible: () => mayViewTab('amendments') },
  scoped({
    id: 'crushing-reports',
    view: () => import('./reports/reports-screen.tsx'),
    firstReads: ['/manufacturing/actions?tenantId=:tenant&type=crushing-run'],
    children: reportSections,
  }),
  scoped({ id: 'crushing-setup', view: () => import('./setup/setup-screen.tsx'), children: setupChildren }),
];

/** A role of the quarry always opens here. Without the hint nothing is read, so other plants ask nothing of it. */
function claimsStart(): boolean {
  // A role tied to the quarry decides the matter before the hint or the starred mode is looked at.
  if (roles.hasScopedKey()) return true;
  // The hint must be '1', and then either no mode is starred or the user may not view as other
  // roles. An administrator with a starred mode therefore makes this false, while one without
  // makes it true. The reads are untracked, so a later change to either does not rerun whatever
  // asked.
  return untracked(inUseHint.read) === '1' && (!untracked(starredMode.read) || !roles.mayViewAs());
}

/**
 * Sets the order of the groups in the new-record list. `as const` keeps the exact ids, which the
 * lookups in TAB_FLOWS, ICONS and tabs need to type-check.
 */
const FORM_TABS = [
  'crushing-weighbridge',
  'crushing-gate',
  'crushing-quarry',
  'crushing-plant',
  'crushing-equipment',
  'costing',
] as const;

export const modes: PlantMode[] = [
  {
    id: 'crushing-minerals',
    label: () => lang('Crushing', 'Machimbo na kokoto'),
    icon: Pickaxe,
    visible: roles.mayEnter,
    sections,
    newForms: FORM_TABS.map((tab) => ({
      // One group per tab, with one item for each of its flows, and the items share the tab's
      // icon.
      head: () => tabs.label(tab),
      items: TAB_FLOWS[tab].map((flow) => ({ flow, icon: ICONS[tab], label: () => usualTypeLabel(flow) })),
    })),
    forms: () => import('./forms/crushing-forms.ts'),
    // Gives false when the flow may go ahead and the message when it may not. The role switch is
    // let through first, because mayRecord would refuse a flow that is no crushing stage.
    refusalOf: (flow) =>
      flow !== ROLE_SWITCH &&
      !mayRecord(flow) &&
      lang('This stage is switched off for your quarry.', 'Hatua hii imezimwa kwenye wigo wako.'),
    holdsMember: () => Boolean(roles.access.value.role),
    claimsStart,
    Tools,
    Banner,
    // Fills the shared fleet slot once the mode is ready, not on import, so merely loading this
    // module does not change shared state.
    onReady: () => (fleetSlot.value = coffeeFleetLink),
    phoneHome: {
      section: 'overview',
      // Loaded on demand like the screens. The rail below it lists flows in the order given.
      load: () => import('./overview/home-figures.ts'),
      rail: [TYPE.ticket, TYPE.pass, TYPE.run, TYPE.activity, TYPE.card, TYPE.fuel],
    },
  },
];
