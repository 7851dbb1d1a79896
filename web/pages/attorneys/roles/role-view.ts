/*
 * Works out which role the page is drawn for and answers what that role may see and do. roleViewOf
 * turns a Viewer into a RoleView by picking one effective role and attaching its permissions, tabs
 * and flows; the other functions are pure questions asked of that result. Most answers combine two
 * independent limits: what the role is granted, and which units of work the practice has switched
 * on. The member's own roles and permissions travel along unchanged, so that some rights can
 * outlast viewing as someone else.
 */
import type { FirmSettings } from '#contract/attorneys/firm.ts';
import {
  type CustomFirmRole,
  EVERY_BOOKING_ROLES,
  type FirmPermission,
  firmRoles,
  type PresetRole,
} from '#contract/attorneys/practice-roles.ts';
import { isAdminRole } from '#contract/company/role-modules.ts';
import {
  ALL_TABS,
  FLOW_TAB,
  FLOWS_BY_ROLE,
  LATE,
  REPORTS_BY_ROLE,
  SCOPE_LATE,
  SCOPE_UNITS,
  TABS_BY_ROLE,
  UNIT_OF_SCREEN,
} from './role-tables.ts';

export interface Viewer {
  /** The member's own roles, in lower case. */
  roles: readonly string[];
  /** What the server says that the member may do. */
  ownPermissions: readonly string[];
  /** The role that the member has chosen to see the page as. */
  viewAs?: string;
  settings: FirmSettings;
}

interface Grants {
  /** Absent where only the server knows. */
  permissions: readonly string[] | undefined;
  tabs: readonly string[];
  flows: readonly string[];
}

/** The one role that the page is drawn for, and what it gets. */
export interface RoleView extends Viewer, Grants {
  isFullAccess: boolean;
  role: string | undefined;
  preset: PresetRole | undefined;
  custom: CustomFirmRole | undefined;
}

export interface ReportDefinition {
  key: string;
  sources?: readonly string[];
  money?: boolean;
}

const isPreset = (key: string): key is PresetRole => Object.hasOwn(firmRoles.roles, key);
const PRESETS = Object.keys(firmRoles.roles).filter(isPreset);
const ALWAYS_PERMS = firmRoles.always ?? [];

const throughAliases = (key: string) => PRESETS.find((preset) => firmRoles.roles[preset].aliases?.includes(key)) ?? key;

/**
 * The chosen view wins over everything. Full access without one gives undefined, meaning no single
 * role. Otherwise a custom role is preferred to a preset, and a preset held by name to one reached
 * through an alias. The custom key is returned in its stored spelling, because roleViewOf looks it
 * up again by exact match.
 */
function effectiveRole({ roles, viewAs, settings }: Viewer, isFullAccess: boolean): string | undefined {
  if (viewAs) return throughAliases(viewAs);
  if (isFullAccess) return undefined;
  return (
    settings.customRoles?.find(({ key }) => roles.includes(key.toLowerCase()))?.key ??
    PRESETS.find((preset) => roles.includes(preset)) ??
    roles.map(throughAliases).find(isPreset)
  );
}

function customGrants({ active, permissions = [], tabs = [], flows = [] }: CustomFirmRole): Grants {
  if (active === false) return { permissions: ALWAYS_PERMS, tabs: ['dashboard', 'today', 'overview'], flows: [] };
  const isOnScreen = (flow: string) =>
    tabs.includes(FLOW_TAB[flow] ?? '') || (flow === 'activity' && tabs.includes('fieldlog'));
  // Flows left empty are derived from the tabs: a role with just 'finance' gets billing, trust and
  // engagement. 'activity' also counts when the role has 'fieldlog', although its own screen is
  // 'activity'.
  return {
    permissions: [...permissions, ...ALWAYS_PERMS],
    tabs: ['dashboard', 'today', 'matters', 'overview', 'timeline', ...tabs],
    flows: flows.length > 0 ? flows : Object.keys(FLOW_TAB).filter(isOnScreen),
  };
}

function grantsOf(role: string | undefined, isFullAccess: boolean): Grants {
  if (role && isPreset(role)) {
    return {
      permissions: firmRoles.permissionsOf({ roles: [role] }),
      tabs: TABS_BY_ROLE[role],
      flows: FLOWS_BY_ROLE[role],
    };
  }
  // Reached only through viewAs, when the chosen key is neither a custom role nor a preset, for
  // example one that has since been deleted. Undefined permissions make holds use the member's
  // own.
  if (role) return { permissions: undefined, tabs: ['dashboard', 'today', 'matters', 'overview'], flows: [] };
  if (isFullAccess) return { permissions: firmRoles.permissions, tabs: ALL_TABS, flows: Object.keys(FLOW_TAB) };
  // A member with no recognised role sees the advocate's screens, but permissions are left to what
  // the server reported.
  return { ...grantsOf('attorneys_advocate', false), permissions: undefined };
}

export function roleViewOf(viewer: Viewer): RoleView {
  // Judged on the member's own roles and not on viewAs, so it remains true while an administrator
  // previews another role.
  const isFullAccess = viewer.roles.some((key) => isAdminRole(key) || throughAliases(key) === 'attorneys_admin');
  const role = effectiveRole(viewer, isFullAccess);
  const custom = viewer.settings.customRoles?.find(({ key }) => key === role);
  const grants = custom ? customGrants(custom) : grantsOf(role, isFullAccess);
  return { ...viewer, ...grants, isFullAccess, role, custom, preset: role && isPreset(role) ? role : undefined };
}

export function holds(view: RoleView, permission: string): boolean {
  return (view.permissions ?? view.ownPermissions).includes(permission);
}

export function scopeUnitOn({ settings: { enabledScope } }: RoleView, unit: string): boolean {
  if (!enabledScope) return true;
  // A saved scope that has neither the mark nor a late unit predates those units, so they count as
  // on. For example, ['conflict'] leaves fieldlog on, while ['conflict', 'late-units'] or
  // ['conflict', 'diy'] turns it off.
  const knowsLateUnits = enabledScope.some((id) => id === LATE || SCOPE_LATE.includes(id));
  return enabledScope.includes(unit) || (SCOPE_LATE.includes(unit) && !knowsLateUnits);
}

function screenInScope(view: RoleView, screen: string): boolean {
  // A screen may answer to another unit: 'blog' follows 'diy'. Screens outside SCOPE_UNITS, such
  // as 'matters', cannot be switched off.
  const unit = UNIT_OF_SCREEN[screen] ?? screen;
  return !SCOPE_UNITS.includes(unit) || scopeUnitOn(view, unit);
}

/** Whether the practice runs any of these flows. Work that names none is always in scope. */
export function flowsInScope(view: RoleView, flows: readonly string[] = []): boolean {
  return flows.length === 0 || flows.some((flow) => screenInScope(view, FLOW_TAB[flow] ?? ''));
}

/** Every role may book. */
export function roleActionSet({ flows }: RoleView): string[] {
  return [...new Set([...flows, 'appointment'])];
}

export function flowAllowed(view: RoleView, flow: string): boolean {
  if (!flow) return true;
  // Scope binds administrators too. Full access skips the role's flow list only while no other
  // role is being viewed.
  return flowsInScope(view, [flow]) && ((view.isFullAccess && !view.viewAs) || roleActionSet(view).includes(flow));
}

export function canSeeMoney(view: RoleView): boolean {
  return holds(view, 'billing.write') || holds(view, 'trust.write');
}

export function canSeeAllBookings({ isFullAccess, role = '', roles }: RoleView): boolean {
  // The member's own roles count beside the viewed one, so viewing as another role does not take
  // this right away.
  return isFullAccess || [role.toLowerCase(), ...roles].some((key) => EVERY_BOOKING_ROLES.includes(key));
}

export function canSeeAllFieldLog(view: RoleView): boolean {
  if (!view.viewAs) return holds(view, 'activities.read');
  // While viewing, the role's name decides, so a custom role gives false here whatever its
  // permissions.
  return ['attorneys_admin', 'attorneys_partner', 'attorneys_advocate'].includes(view.role ?? '');
}

/** Decided on the member's own rights, so that it stays true while viewing as another role. */
export function canManageRoles({ isFullAccess, ownPermissions }: RoleView): boolean {
  return isFullAccess || ownPermissions.includes('settings.write');
}

export function reportAllowed(view: RoleView, { key, sources = [], money }: ReportDefinition): boolean {
  if (!flowsInScope(view, sources)) return false;
  if (view.isFullAccess) return true;
  if (!holds(view, 'reports.read') || (money && !canSeeMoney(view))) return false;
  const listed = view.custom?.reports?.length ? view.custom.reports : REPORTS_BY_ROLE[view.role ?? ''];
  // An empty list, as the clerk has, is still an answer and allows no report. Only without a list
  // do flows decide; a report with no sources then needs the role to have at least one flow.
  return listed?.includes(key) ?? view.flows.some((flow) => sources.length === 0 || sources.includes(flow));
}

/** Sections that are nothing but forms, so that a role that may not send these has no use for them. */
const RIGHT_TO_OPEN: Partial<Record<string, FirmPermission>> = {
  new: 'matters.write',
  settings: 'settings.write',
  'create-report': 'reports.read',
};

/**
 * Reports must be passed in when asking about 'reports': with the default empty list the answer is
 * false, even for full access.
 */
export function canViewNav(view: RoleView, id: string, reports: readonly ReportDefinition[] = []): boolean {
  if (['dashboard', 'today', 'tasks'].includes(id)) return true;
  const right = RIGHT_TO_OPEN[id];
  if (!screenInScope(view, id) || (right && !holds(view, right))) return false;
  const hasAny = (...screens: string[]) => screens.some((screen) => view.tabs.includes(screen));
  // Any one of these tabs opens the website screen, so a role given just 'blog' can reach it,
  // provided that the 'diy' unit is on.
  if (id === 'website') return hasAny('website', 'diy', 'blog');
  if (id === 'create-report') return hasAny('create-report', 'reports');
  return hasAny(id) && (id !== 'reports' || reports.some((report) => reportAllowed(view, report)));
}

export function canViewMatterTab(view: RoleView, tab: string): boolean {
  return tab === 'overview' || (screenInScope(view, tab) && view.tabs.includes(tab));
}
