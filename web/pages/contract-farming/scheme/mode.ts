/*
 * Declares the contract side of the farming pages as one object: its sections, its actions, the
 * new menu and the phone home. Two action tables, one for creating and one for reviewing, are
 * built first, and their keys then fill the menu and the phone rail, so an action added to a table
 * turns up in each of them. Sections refer to the same actions by key through createAction.
 * Screens, home figures and record search are imported on demand, so declaring the mode loads none
 * of them.
 */
import {
  CircleCheck,
  FilePen,
  FileText,
  Handshake,
  LayoutDashboard,
  type LucideIcon,
  MapPin,
  Package,
  Route,
  Scale,
  Search,
  Sprout,
  TriangleAlert,
  UserPen,
  UserPlus,
  Users,
  Wallet,
} from 'lucide-preact';
import type { ActionType } from '#contract/farming/scheme.ts';
import { lang } from '#core/language.ts';
import type { PageAction } from '#shell/page-declaration.ts';
import { chooseSection } from '#shell/sections/section-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import type { FarmingMode } from '../frame/farming-mode.ts';
import { FORMULAS, VISITS } from '../frame/shared-sections.ts';
import { mayKeepRecords } from '../oversight/rights.ts';
import { startSchemeForm } from './forms/open-form.ts';

/**
 * The position carries the meaning: the last two entries are handed to lang in this order, English
 * before Swahili.
 */
type MenuForm = [type: ActionType, icon: LucideIcon, english: string, swahili: string];

/**
 * Turns each row into an entry keyed by its action type, which is also the form that run opens.
 * The label stays a function so that the language is asked for when it is shown, and
 * mayKeepRecords is passed uncalled for the same reason.
 */
function actionsOf(forms: MenuForm[]): Record<string, PageAction> {
  return Object.fromEntries(
    forms.map(([type, icon, ...words]) => [
      type,
      { label: () => lang(...words), icon, visible: mayKeepRecords, run: () => startSchemeForm(type), linkable: true },
    ]),
  );
}

/**
 * The order of rows is the order in the menu and on the phone rail, since both read the keys of
 * this object.
 */
const creating = actionsOf([
  ['new-farmer', UserPlus, 'Farmer', 'Mkulima'],
  ['contract', FileText, 'Contract', 'Mkataba'],
  ['visit', MapPin, 'Visit', 'Ziara'],
  ['intake', Scale, 'Harvest Intake', 'Pokea Mavuno'],
  ['inputs', Package, 'Input Issue', 'Toa Pembejeo'],
  ['settlement', Wallet, 'Settlement', 'Malipo'],
]);

/**
 * Shares no key with the creating table. The two are spread into one object below, where a
 * repeated key would silently replace the earlier action.
 */
const reviewing: Record<string, PageAction> = {
  ...actionsOf([
    ['farmer-update', UserPen, 'Update Farmer', 'Sasisha Mkulima'],
    ['contract-update', FilePen, 'Update Contract', 'Sasisha Mkataba'],
    ['intake-grade', CircleCheck, 'Grade Intake', 'Panga Daraja'],
    ['dispute-resolve', TriangleAlert, 'Resolve Dispute', 'Tatua Mgogoro'],
  ]),
  'find-history': {
    label: () => lang('Find History', 'Tafuta Historia'),
    icon: Search,
    // Opens a section instead of a form, which is why this entry is written out by hand. It sets
    // no visible check, unlike the form actions.
    run: () => chooseSection('trace'),
  },
};

/**
 * A section's createAction must be a key of the merged actions: 'new-farmer' on the farmers
 * section, for instance, is the first row of the creating table.
 */
export const mode: FarmingMode = {
  id: 'contract',
  label: () => lang('Contract', 'Mkataba'),
  icon: Handshake,
  sections: [
    {
      id: 'overview',
      label: WORDS.overview,
      icon: LayoutDashboard,
      firstReads: [
        '/contract-farming/farmers?tenantId=:tenant',
        '/contract-farming/contracts?tenantId=:tenant',
        '/contract-farming/input-issues?tenantId=:tenant',
        '/contract-farming/visits?tenantId=:tenant',
        '/contract-farming/intakes?tenantId=:tenant',
        '/contract-farming/settlements?tenantId=:tenant',
      ],
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'farmers',
      group: () => lang('Growers', 'Wakulima'),
      label: () => lang('Farmers', 'Wakulima'),
      icon: Users,
      createAction: 'new-farmer',
      view: () => import('./records/farmer-list.tsx'),
    },
    {
      id: 'farms',
      label: () => lang('Farms', 'Mashamba'),
      icon: Sprout,
      view: () => import('./records/farm-list.tsx'),
    },
    {
      id: 'contracts',
      label: () => lang('Contracts', 'Mikataba'),
      icon: FileText,
      createAction: 'contract',
      view: () => import('./records/contract-list.tsx'),
    },
    FORMULAS,
    {
      id: 'inputs',
      group: () => lang('Field Work', 'Kazi za Shambani'),
      label: () => lang('Inputs', 'Pembejeo'),
      icon: Package,
      createAction: 'inputs',
      view: () => import('./records/input-list.tsx'),
    },
    VISITS,
    {
      id: 'intakes',
      group: () => lang('Harvest', 'Mavuno'),
      label: () => lang('Intakes', 'Mapokezi'),
      icon: Scale,
      createAction: 'intake',
      view: () => import('./records/intake-list.tsx'),
    },
    {
      id: 'settlements',
      label: () => lang('Settlements', 'Malipo'),
      icon: Wallet,
      view: () => import('./records/settlement-list.tsx'),
    },
    {
      id: 'trace',
      label: () => lang('Traceability', 'Historia'),
      icon: Route,
      view: () => import('./trace/trace-screen.tsx'),
    },
  ],
  actions: { ...creating, ...reviewing },
  newMenu: [
    { head: () => lang('Contract Farming', 'Kilimo cha Mkataba'), actions: Object.keys(creating) },
    { head: () => lang('Review & Trace', 'Ukaguzi na Historia'), actions: Object.keys(reviewing) },
  ],
  phoneHome: {
    // Creating actions go in as bare keys, while reviewing ones are wrapped with noPlus because
    // they work on something that already exists.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [...Object.keys(creating), ...Object.keys(reviewing).map((action) => ({ action, noPlus: true }))],
  },
  searchRecords: async (query) => (await import('./records/search-records.ts')).searchRecords(query),
};
