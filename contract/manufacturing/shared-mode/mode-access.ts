import { worksInOtherMode } from '../../auth/permissions.ts';
import { isAdminRole } from '../../company/role-modules.ts';
import type { ModeRole } from './mode-settings.ts';

export interface ScopedRole {
  tabs: readonly string[];
  flows: readonly string[];
  permissions: readonly string[];
}

export interface ReportRule {
  key: string;
  money: boolean;
  /** A role that records any of these types has earned the report. */
  sources: readonly string[];
}

/** The tables from which a mode's roles are resolved, on the page and on the server alike. */
export interface RoleRules {
  mode: string;
  /** How the keys of its custom roles begin. */
  keyPrefix: string;
  fullAccess: readonly string[];
  scoped: Readonly<Record<string, ScopedRole>>;
  flowTab: Readonly<Record<string, string>>;
  flowPermission: Readonly<Record<string, string>>;
  pricePermission: string;
  certifyPermission: string;
  reports: readonly ReportRule[];
  /** Whether a custom role's own list of reports opens a money report to a role that sees no prices. */
  listOpensMoney: boolean;
}

/** Stands for the role of a member whose only roles are those of other modes. It opens nothing here. */
export const ROLE_ELSEWHERE = 'other-mode';

/** Without it a custom role corrects no records. */
export const AMEND_PERMISSION = 'manufacturing.record.amend';

/** What one role may see and do. The company's scope is a separate test. */
export interface Access {
  /** Empty for full access. */
  role: string;
  custom?: ModeRole | undefined;
  isSuspended: boolean;
  seesPrices: boolean;
  certifies: boolean;
  /** Whether it may ask for corrections of the records that it writes. */
  amends: boolean;
  opens: (tab: string) => boolean;
  records: (flow: string) => boolean;
  holds: (permission: string) => boolean;
  runs: (report: string) => boolean;
  worksAt: (locationId: string) => boolean;
}

function uniform(role: string, answer: boolean): Access {
  const always = () => answer;
  return {
    role,
    isSuspended: !answer,
    seesPrices: answer,
    certifies: answer,
    amends: answer,
    opens: (tab) => answer || tab === 'overview',
    records: always,
    holds: always,
    runs: always,
    worksAt: always,
  };
}

export function isRoleOf(rules: RoleRules, key: string, customRoles: readonly ModeRole[]): boolean {
  return (
    rules.fullAccess.includes(key) || Object.hasOwn(rules.scoped, key) || customRoles.some((role) => role.key === key)
  );
}

/** Empty for full access. A custom key that names no role is still the member's role, and grants nothing. */
export function realRole(rules: RoleRules, held: readonly string[], customRoles: readonly ModeRole[]): string {
  if (held.some((key) => isAdminRole(key) || rules.fullAccess.includes(key))) return '';
  const own =
    held.find((key) => isRoleOf(rules, key, customRoles)) ?? held.find((key) => key.startsWith(rules.keyPrefix));
  return own ?? (worksInOtherMode('manufacturing', rules.mode, held) ? ROLE_ELSEWHERE : '');
}

export function reportsEarned({ reports }: RoleRules, flows: readonly string[], seesPrices: boolean): string[] {
  return reports
    .filter(({ money, sources }) => (seesPrices || !money) && sources.some((type) => flows.includes(type)))
    .map(({ key }) => key);
}

export function flowsOfTabs({ flowTab }: RoleRules, tabs: readonly string[]): string[] {
  return Object.keys(flowTab).filter((flow) => tabs.includes(flowTab[flow] ?? ''));
}

function scopedAccess(rules: RoleRules, role: string, { tabs, flows, permissions }: ScopedRole): Access {
  const seesPrices = permissions.includes(rules.pricePermission);
  const earned = reportsEarned(rules, flows, seesPrices);
  return {
    ...uniform(role, true),
    seesPrices,
    certifies: false,
    opens: (tab) => tabs.includes(tab),
    records: (flow) => flows.includes(flow),
    holds: (permission) => permissions.includes(permission),
    runs: (report) => earned.includes(report),
  };
}

function customAccess(rules: RoleRules, custom: ModeRole): Access {
  const { permissions, tabs = [], flows = [], reports = [], locations = [] } = custom;
  const holds = (permission: string) => permissions?.includes(permission) ?? true;
  const seesPrices = holds(rules.pricePermission);
  const work = flows.length > 0 ? flows : flowsOfTabs(rules, tabs);
  const isWithheld = (report: string) =>
    !seesPrices && !rules.listOpensMoney && rules.reports.some(({ key, money }) => money && key === report);
  const allowed = reports.length > 0 ? reports : reportsEarned(rules, work, seesPrices);
  return {
    role: custom.key,
    custom,
    isSuspended: false,
    seesPrices,
    certifies: permissions?.includes(rules.certifyPermission) ?? false,
    amends: holds(AMEND_PERMISSION),
    opens: (tab) => ['overview', 'amendments', ...tabs].includes(tab),
    records(flow) {
      const needed = rules.flowPermission[flow];
      return work.includes(flow) && (!needed || !permissions?.length || holds(needed));
    },
    holds,
    runs: (report) => allowed.includes(report) && !isWithheld(report),
    worksAt: (locationId) => locations.length === 0 || locations.includes(locationId),
  };
}

export function accessOf(rules: RoleRules, role: string, customRoles: readonly ModeRole[]): Access {
  if (!role || rules.fullAccess.includes(role)) return uniform('', true);
  const scoped = Object.hasOwn(rules.scoped, role) && rules.scoped[role];
  if (scoped) return scopedAccess(rules, role, scoped);
  const custom = customRoles.find(({ key }) => key === role);
  return custom && custom.active !== false ? customAccess(rules, custom) : { ...uniform(role, false), custom };
}

/** `coffee_night_clerk`, or `coffee_night_clerk_2` when that is taken. */
export function newRoleKey(rules: RoleRules, label: string, customRoles: readonly ModeRole[]): string {
  const stem =
    rules.keyPrefix +
    (label
      .toLowerCase()
      .match(/[a-z\d]+/g)
      ?.join('_')
      .slice(0, 30) ?? 'role');
  let key = stem;
  for (let number = 2; isRoleOf(rules, key, customRoles); number += 1) key = `${stem}_${number}`;
  return key;
}
