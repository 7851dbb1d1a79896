/*
 * Declares the coffee mode to the plant pages: its sections, its menu of new forms, and the rules
 * for who sees or records what. Sections load their screens on demand through import(). Labels,
 * icons and visibility are worked out when they are asked for, because they depend on the
 * language, the company's scope and the member's role. The visibility tests and the refusal of a
 * form rest on the same functions from works.ts, so the menu and the forms follow one set of
 * rules.
 */
import {
  ArrowLeftRight,
  BookOpen,
  ChartColumn,
  Cherry,
  CloudSun,
  Coffee,
  Cog,
  Droplets,
  FileText,
  Flame,
  HandCoins,
  LayoutDashboard,
  type LucideIcon,
  Scale,
  ScrollText,
  Settings,
  Ship,
  Sun,
  Tag,
  Users,
  Warehouse,
  Wheat,
  Wind,
} from 'lucide-preact';
import { type Phase, TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { REPORT_RULES } from '#contract/manufacturing/coffee/roles.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { readChoice } from '#core/storage/storage.ts';
import type { Section } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import type { PlantMode } from '../frame/plant-mode.ts';
import { actionsSection, amendmentsSection, maintenanceSection } from '../frame/shared-sections.ts';
import { starredMode } from '../frame/starting-mode.ts';
import { type CoffeeTab, REPORT_NAMES, REPORT_PREFIX, typeName } from './frame/chain-words.ts';
import { Banner, Tools } from './frame/role-bar.tsx';
import { narrowedPhases, tabName } from './frame/tab-names.ts';
import { mayRecord, mayRunReport, mayViewTab, roles } from './frame/works.ts';

/**
 * The Record type makes the compiler ask for an icon for each CoffeeTab, so a new tab can't be
 * added without one.
 */
const ICONS: Record<CoffeeTab, LucideIcon> = {
  'coffee-farmers': Users,
  'coffee-advances': ScrollText,
  'coffee-intake': Cherry,
  'coffee-weighbridge': Scale,
  'coffee-processing': Cog,
  'coffee-warehouse': Warehouse,
  'coffee-movements': ArrowLeftRight,
  'coffee-batches': BookOpen,
  'coffee-releases': Ship,
  'coffee-sales': HandCoins,
  'coffee-reports': ChartColumn,
  'coffee-setup': Settings,
};

/** For a tab that the scope has narrowed to one of its phases. */
const PHASE_ICONS: Partial<Record<Phase, LucideIcon>> = {
  'coffee-cherry-intake': Cherry,
  'coffee-parchment-intake': Wheat,
  'coffee-wet-mill': Droplets,
  'coffee-drying': Sun,
  'coffee-redry': CloudSun,
  'coffee-grading': Tag,
  'coffee-roasting': Flame,
  'coffee-grinding': Wind,
  'coffee-cupping': Coffee,
};

/** Named, drawn and hidden by the company's scope and the member's role. */
function scoped(section: Omit<Section, 'label'> & { id: CoffeeTab }): Section {
  const { id } = section;
  return {
    ...section,
    label: () => tabName(id),
    visible: () => mayViewTab(id),
    // A getter, so the icon follows the scope after the settings load or change. Spreading the
    // returned section into another object would read it once and fix the icon.
    get icon() {
      // Only the first narrowed phase counts. If that is coffee-drying, the processing tab shows
      // the sun instead of the cog. With no phase, or one that PHASE_ICONS lacks, the tab's own
      // icon is used.
      const [phase] = narrowedPhases(id);
      return (phase && PHASE_ICONS[phase]) ?? ICONS[id];
    },
  };
}

/**
 * For sections shared with other modes: they keep their own label and icon, and only their
 * visibility is replaced by the coffee rule.
 */
const forRole = (section: Section): Section => ({ ...section, visible: () => mayViewTab(section.id) });

/**
 * One child section for each report rule, its id made of the prefix and the key. Being unlisted
 * does not lift the access test, since visible still asks mayRunReport.
 */
const reportSections = REPORT_RULES.map(({ key }): Section => ({
  id: REPORT_PREFIX + key,
  icon: FileText,
  label: () => lang(...REPORT_NAMES[key]),
  visible: () => mayRunReport(key),
  unlisted: key === 'contract-performance',
}));

const sections: Section[] = [
  { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview/overview.tsx') },
  scoped({
    id: 'coffee-farmers',
    group: () => lang('Buying', 'Ununuzi'),
    createAction: 'coffee-farmer',
    view: () => import('./records/farmers.tsx'),
  }),
  scoped({ id: 'coffee-advances', view: () => import('./records/advances.tsx') }),
  scoped({ id: 'coffee-intake', view: () => import('./records/intake.tsx') }),
  scoped({ id: 'coffee-weighbridge', view: () => import('./records/weighbridge.tsx') }),
  scoped({
    id: 'coffee-processing',
    group: () => lang('Mill and store', 'Kiwanda na ghala'),
    view: () => import('./records/processing.tsx'),
  }),
  scoped({ id: 'coffee-warehouse', view: () => import('./records/warehouse.tsx') }),
  scoped({ id: 'coffee-movements', view: () => import('./movements/movement-list.tsx') }),
  scoped({ id: 'coffee-batches', view: () => import('./ledger/stock-ledger.tsx') }),
  scoped({
    id: 'coffee-releases',
    group: () => lang('Selling', 'Uuzaji'),
    view: () => import('./records/releases.tsx'),
  }),
  scoped({ id: 'coffee-sales', view: () => import('./records/sales.tsx') }),
  forRole({ ...maintenanceSection, group: () => lang('Records', 'Kumbukumbu') }),
  forRole(actionsSection),
  forRole(amendmentsSection),
  scoped({
    id: 'coffee-reports',
    view: () => import('./reports/reports-screen.tsx'),
    firstReads: [
      '/manufacturing/actions?tenantId=:tenant&type=coffee-cherry-intake',
      '/manufacturing/actions?tenantId=:tenant&type=coffee-parchment-intake',
      '/manufacturing/actions?tenantId=:tenant&type=coffee-farmer',
      '/manufacturing/actions?tenantId=:tenant&type=coffee-farmer-advance',
      '/manufacturing/actions?tenantId=:tenant&type=coffee-consignment-settlement',
    ],
    children: reportSections,
  }),
  scoped({ id: 'coffee-setup', view: () => import('./setup/setup-screen.tsx') }),
];

/** These are opened from the row that they continue. */
const ROW_FORMS = new Set(['coffee-movement-dispatch', 'coffee-movement-receipt']);

/**
 * The order here is the order of the groups in newForms. The literal types from "as const" let
 * each entry index both TAB_FLOWS and ICONS, so an unknown tab fails to compile.
 */
const NEW_FORM_TABS = [
  'coffee-intake',
  'coffee-farmers',
  'coffee-advances',
  'coffee-weighbridge',
  'coffee-processing',
  'coffee-warehouse',
  'coffee-movements',
  'coffee-releases',
  'coffee-sales',
] as const;

/**
 * Forms of the setup and the role switch, which are not steps of the value chain. refusalOf lets
 * them through without asking mayRecord.
 */
const SETUP_FORMS = new Set(['coffee-settings', 'coffee-manage-grades', 'coffee-role-switch']);

export const modes: PlantMode[] = [
  {
    id: 'coffee',
    label: () => lang('Coffee', 'Kahawa'),
    icon: Coffee,
    visible: roles.mayEnter,
    sections,
    newForms: NEW_FORM_TABS.map((tab) => ({
      // Each tab heads a group of the flows that belong to it, and those flows borrow its icon.
      // The row forms are left out here because they need a movement to continue. They are still
      // subject to refusalOf.
      head: () => tabName(tab),
      items: TAB_FLOWS[tab]
        .filter((flow) => !ROW_FORMS.has(flow))
        .map((flow) => ({ flow, icon: ICONS[tab], label: () => typeName(flow) })),
    })),
    forms: () => import('./forms/coffee-forms.ts'),
    // Gives false when the form may open, and otherwise the sentence that explains the refusal. A
    // setup form gives false at the first test, and a flow that may be recorded gives false at the
    // second.
    refusalOf: (flow) =>
      !SETUP_FORMS.has(flow) &&
      !mayRecord(flow) &&
      lang('This step is switched off for your value chain.', 'Hatua hii imezimwa kwenye upeo wako.'),
    holdsMember: () => Boolean(roles.access.value.role),
    // Coffee asks to be the starting mode only when the member has a scoped key and has expressed
    // no preference: neither a stored mode choice nor a starred mode. The storage key includes the
    // tenant, so a choice made in one company doesn't count in another.
    claimsStart: () => roles.hasScopedKey() && !readChoice(`vexla-mfg-mode:${tenantId()}`) && !starredMode.read(),
    typeLabel: typeName,
    Tools,
    Banner,
    phoneHome: {
      section: 'overview',
      load: () => import('./overview/home-figures.ts'),
      rail: [
        'coffee-cherry-intake',
        'coffee-parchment-intake',
        'coffee-milling',
        'coffee-movement-request',
        'coffee-release-order',
        'coffee-sale',
      ],
    },
  },
];
