/*
 * Maps coffee record types to the tabs that record them and to the phases of the chain, and
 * decides from a company's settings which of them are on. `FLOW_TAB` is `TAB_FLOWS` turned around
 * when the module loads. A question about a flow goes from `isFlowOn` to its tab and its phase,
 * and both can end in `isUnitOn`, which reads the scope. A company with no scope has everything
 * on.
 */
import { type Details, detailText } from '../action.ts';
import type { CoffeeSettings } from './settings.ts';

/**
 * The order is kept by `phasesOf`, and `as const` lets `Phase` be the union of these ids.
 */
export const PIPELINE = [
  'coffee-advances',
  'coffee-cherry-intake',
  'coffee-wet-mill',
  'coffee-drying',
  'coffee-parchment-intake',
  'coffee-redry',
  'coffee-warehouse-intake',
  'coffee-milling',
  'coffee-grading',
  'coffee-cupping',
  'coffee-roasting',
  'coffee-grinding',
  'coffee-sale',
] as const;

export type Phase = (typeof PIPELINE)[number];

/**
 * Units of the scope that are tabs without a phase, so `isTabOn` has to look for them separately.
 */
export const FUNCTIONS = ['coffee-farmers', 'coffee-weighbridge', 'coffee-releases', 'coffee-movements'] as const;

/** These came after companies had saved a scope, so they are on until the company has been asked. */
const LATE_UNITS = ['coffee-movements'];

/**
 * Stored in the scope beside the unit ids. Its presence ends the default by which late units are
 * on.
 */
export const LATE_UNITS_ASKED = 'coffee-late-units-asked';

export const DELIVERY_TYPES = ['coffee-cherry-intake', 'coffee-parchment-intake'];

export const FARMING_TYPES = ['coffee-farm-contract', 'coffee-farmer-advance', 'coffee-field-visit'];

export const MOVEMENT_TYPES = [
  'coffee-movement-request',
  'coffee-movement-approval',
  'coffee-movement-dispatch',
  'coffee-movement-receipt',
];

export const CERTIFIABLE_TYPES = [
  'coffee-parchment-intake',
  'coffee-redry',
  'coffee-warehouse-intake',
  'coffee-milling',
  'coffee-roasting',
  'coffee-grinding',
  'coffee-grading',
  'coffee-sale',
];

/** What each tab records, its main form first. */
export const TAB_FLOWS = {
  'coffee-farmers': ['coffee-farmer'],
  'coffee-advances': FARMING_TYPES,
  'coffee-intake': [...DELIVERY_TYPES, 'coffee-external-purchase'],
  'coffee-weighbridge': ['coffee-weighbridge', 'coffee-permit', 'coffee-driver', 'coffee-driver-liability'],
  'coffee-processing': [
    'coffee-wet-mill',
    'coffee-drying',
    'coffee-redry',
    'coffee-milling',
    'coffee-grading',
    'coffee-retention',
    'coffee-bagging',
    'coffee-roasting',
    'coffee-grinding',
  ],
  'coffee-warehouse': ['coffee-warehouse-intake', 'coffee-custody-handoff', 'coffee-transit-hold'],
  'coffee-movements': ['coffee-movement-request', 'coffee-movement-dispatch', 'coffee-movement-receipt'],
  'coffee-releases': ['coffee-release-order', 'coffee-release-fulfil'],
  'coffee-sales': ['coffee-sale', 'coffee-cupping', 'coffee-consignment-settlement'],
  maintenance: ['log-breakdown', 'machine-fixed'],
};

/**
 * A flow belongs to one tab: listed under two, it would keep the later one.
 */
export const FLOW_TAB: Record<string, string> = Object.fromEntries(
  Object.entries(TAB_FLOWS).flatMap(([tab, flows]) => flows.map((flow) => [flow, tab])),
);

/**
 * The prefix drops the maintenance flows. The last two types stand under no tab, so they are added
 * by hand.
 */
export const COFFEE_TYPES = [
  ...Object.keys(FLOW_TAB).filter((flow) => flow.startsWith('coffee-')),
  'coffee-movement-approval',
  'coffee-stock-transfer',
];

export function phaseOf(type: string): Phase | undefined {
  // `coffee-farm-contract` is no phase itself but belongs to `coffee-advances`. `coffee-bagging`
  // has no phase, which `typeCounts` takes as counting.
  return FARMING_TYPES.includes(type) ? 'coffee-advances' : PIPELINE.find((phase) => phase === type);
}

export function phasesOf(tab: string): Phase[] {
  // The first test finds `coffee-advances`, whose flows are not phases. The second gives
  // `coffee-sales` its cupping and sale.
  return PIPELINE.filter((phase) => phase === tab || FLOW_TAB[phase] === tab);
}

/** Empty for the whole chain. */
function scopeOf({ enabledScope, enabledTabs }: CoffeeSettings): string[] {
  if (enabledScope?.length) return enabledScope;
  // The tab id stays beside its phases, because units such as `coffee-farmers` are looked up by
  // that id.
  return (enabledTabs ?? []).flatMap((tab) => [tab, ...phasesOf(tab)]);
}

export function isUnitOn(settings: CoffeeSettings, unit: string): boolean {
  const scope = scopeOf(settings);
  // A scope of only `coffee-sale` leaves `coffee-movements` on. With the marker added, it is off.
  const wasAsked = [LATE_UNITS_ASKED, ...LATE_UNITS].some((id) => scope.includes(id));
  return scope.length === 0 || scope.includes(unit) || (LATE_UNITS.includes(unit) && !wasAsked);
}

export function isTabOn(settings: CoffeeSettings, tab: string): boolean {
  const units = [...phasesOf(tab), ...FUNCTIONS.filter((unit) => unit === tab)];
  // One unit that is on opens the tab. A tab with no units, such as `maintenance`, cannot be
  // turned off.
  return units.length === 0 || units.some((unit) => isUnitOn(settings, unit));
}

/** Whether records of this type count in the company's figures. */
export function typeCounts(settings: CoffeeSettings, type: string): boolean {
  const phase = phaseOf(type);
  return !phase || isUnitOn(settings, phase);
}

export function isFlowOn(settings: CoffeeSettings, flow: string): boolean {
  const tab = MOVEMENT_TYPES.includes(flow) ? 'coffee-movements' : (FLOW_TAB[flow] ?? '');
  // A tab can be open for another phase: with only `coffee-drying` in the scope, the processing
  // tab is on but `coffee-milling` is not.
  return isTabOn(settings, tab) && typeCounts(settings, flow);
}

export const batchOf = (details: Details) => detailText(details, 'Batch', 'Lot ref');
