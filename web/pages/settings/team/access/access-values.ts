import { normalKey } from '#contract/auth/role-access.ts';
import { activeLocations, type Branch, type Warehouse } from '#contract/company/location.ts';
import { isAdminRole, modulesOfRoles } from '#contract/company/role-modules.ts';
import { adminFloor } from '#contract/team/admin-floor.ts';
import { bundleOf, expandBundledModules } from '#contract/team/module-bundles.ts';
import { type MemberAccess, memberRoles, type TeamMember } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import type { CompanyApp, RoleCatalog } from '#features/team/role-catalogs.ts';
import { isModeRole, splitRoles } from '#features/team/role-keys.ts';
import { describeRole } from '../roles/team-roles.ts';

export type ScopeMode = 'all' | 'scoped';

export interface AccessValues {
  role: string;
  /** Null while a member without ticks of their own has been given none: their role then decides. */
  apps: string[] | null;
  primaryModule: string;
  specialtyRoles: string[];
  branchMode: ScopeMode;
  branchIds: string[];
  primaryBranchId: string;
  warehouseMode: ScopeMode;
  warehouseIds: string[];
  primaryWarehouseId: string;
  posMayDiscount: boolean;
  posRequiresApproval: boolean;
}

/** What there is to choose from. A list that could not be read is absent, and nothing is written from it. */
export interface AccessChoices {
  apps?: CompanyApp[] | undefined;
  catalogs?: RoleCatalog[] | undefined;
  branches?: Branch[] | undefined;
  warehouses?: Warehouse[] | undefined;
}

const scopeMode = (accessAll: boolean | undefined): ScopeMode => (accessAll === false ? 'scoped' : 'all');

/** For a new cashier a branch is chosen: without one, what they sell goes to the head office. */
export const startingBranches = (role: string): ScopeMode => (role === 'cashier' ? 'scoped' : 'all');

export function accessValuesOf(member?: TeamMember): AccessValues {
  const { primaryRoles, specialtyRoles } = splitRoles(memberRoles(member ?? {}));
  const role = primaryRoles[0] ?? 'cashier';
  return {
    role,
    specialtyRoles,
    apps: (member ? member.moduleAccess : describeRole(role).preset) ?? null,
    primaryModule: normalKey(member?.primaryModule ?? ''),
    branchMode: member ? scopeMode(member.accessAllBranches) : startingBranches(role),
    branchIds: member?.branchIds ?? [],
    primaryBranchId: member?.primaryBranchId ?? '',
    warehouseMode: scopeMode(member?.accessAllWarehouses),
    warehouseIds: member?.warehouseIds ?? [],
    primaryWarehouseId: member?.primaryWarehouseId ?? '',
    posMayDiscount: member?.posMayDiscount ?? false,
    posRequiresApproval: member?.posRequiresApproval ?? false,
  };
}

/**
 * What choosing a role does to the other values. A role without a preset leaves the ticks alone. `ordinary` holds the
 * values before an administrator's role was chosen, which come back when that was a slip.
 */
export function changesForRole(
  role: string,
  { catalogs }: AccessChoices,
  { branchMode, warehouseMode, posMayDiscount, posRequiresApproval }: AccessValues,
): Partial<AccessValues> {
  if (isAdminRole(role))
    return { branchMode: 'all', warehouseMode: 'all', posMayDiscount: true, posRequiresApproval: false };
  const { preset } = describeRole(role, catalogs);
  return { branchMode, warehouseMode, posMayDiscount, posRequiresApproval, ...(preset && { apps: preset }) };
}

/** The apps that show as ticked, in the order of the grid. */
export function tickedApps({ role, apps }: AccessValues, choices: AccessChoices): CompanyApp[] {
  const held = isAdminRole(role) ? undefined : (apps ?? modulesOfRoles([role]));
  const keys = held && expandBundledModules(held);
  return (choices.apps ?? []).filter(({ key }) => !keys || keys.includes(key));
}

/** Unticking one of a bundle unticks its partners; ticking one ticks them. */
export function withBundlesInStep(before: string[], after: string[]): string[] {
  const dropped: string[] = before.filter((key) => !after.includes(key)).flatMap((key) => bundleOf(key)?.keys ?? []);
  return expandBundledModules(after.filter((key) => !dropped.includes(key)));
}

/** Apps that the member holds and the grid does not offer are kept. */
function resolveModuleSelection(offered: string[], checked: string[], preserveFrom: string[] = []): string[] {
  return expandBundledModules([...checked, ...preserveFrom.filter((key) => !offered.includes(normalKey(key)))]);
}

export function specialtyCatalogs(values: AccessValues, choices: AccessChoices): RoleCatalog[] {
  const keys = tickedApps(values, choices).map(({ key }) => key);
  return (choices.catalogs ?? []).filter(
    ({ slot, app }) => slot !== 'primary' && (!values.apps || keys.includes(app.key)),
  );
}

export interface ScopeBlock {
  options: { value: string; label: string }[];
  scoped: boolean;
  ids: string[];
  primaryId: string;
}

function scopeBlock(options: ScopeBlock['options'], mode: ScopeMode, ticked: string[], primaryId: string): ScopeBlock {
  const ids = options.map(({ value }) => value).filter((id) => ticked.includes(id));
  return { options, scoped: mode === 'scoped', ids, primaryId: ids.includes(primaryId) ? primaryId : (ids[0] ?? '') };
}

/** The two scopes as the dialog shows them. One with nothing to choose between is absent. */
export function scopeBlocks(values: AccessValues, choices: AccessChoices) {
  const branchOptions = activeLocations(choices.branches ?? []).map(({ branchId, name }) => ({
    value: branchId,
    label: name,
  }));
  const branch =
    branchOptions.length > 1
      ? scopeBlock(branchOptions, values.branchMode, values.branchIds, values.primaryBranchId)
      : undefined;

  const shops = activeLocations(choices.warehouses ?? []);
  const shopOptions = shops
    .filter(({ branchId }) => !branch?.scoped || branch.ids.includes(branchId))
    .map(({ warehouseId, name }) => ({ value: warehouseId, label: name }));
  const warehouse =
    shops.length > 1
      ? scopeBlock(shopOptions, values.warehouseMode, values.warehouseIds, values.primaryWarehouseId)
      : undefined;
  return { branch, warehouse };
}

const isEmptyScope = (block?: ScopeBlock) => block?.scoped && block.ids.length === 0;

export function accessErrors(values: AccessValues, choices: AccessChoices, member?: TeamMember) {
  const { branch, warehouse } = scopeBlocks(values, choices);
  // Whoever was dismissed has none, and correcting their number must not give them any.
  const hadNoApp = member?.moduleAccess?.length === 0;
  const hasNoApp = Boolean(choices.apps?.length) && values.apps !== null && tickedApps(values, choices).length === 0;
  return {
    apps:
      hasNoApp &&
      !hadNoApp &&
      lang(
        'Tick at least one app — a member with no apps cannot open anything.',
        'Chagua angalau programu moja — mwanatimu asiye na programu hawezi kufungua chochote.',
      ),
    branchIds:
      isEmptyScope(branch) &&
      lang('Tick at least one branch, or choose "All branches".', 'Chagua angalau tawi moja, au chagua "Matawi yote".'),
    warehouseIds:
      isEmptyScope(warehouse) &&
      lang(
        'Tick at least one shop or warehouse, or choose all locations.',
        'Chagua angalau duka au ghala moja, au chagua maeneo yote.',
      ),
  };
}

/** The apps of the chosen specialty roles. A member without ticks has those of the main role alone. */
function appsOfSpecialties(values: AccessValues, choices: AccessChoices): string[] {
  return specialtyCatalogs(values, choices)
    .filter(({ roles }) => roles.some(({ key }) => values.specialtyRoles.includes(key)))
    .map(({ app }) => app.key);
}

function appsRequest(values: AccessValues, choices: AccessChoices, member?: TeamMember): MemberAccess {
  if (!choices.apps) return {};
  const ticked = tickedApps(values, choices).map(({ key }) => key);
  const unticked = appsOfSpecialties(values, choices).filter((key) => !ticked.includes(key));
  const primaryModule = ticked.includes(values.primaryModule) ? values.primaryModule : '';
  const offered = choices.apps.map(({ key }) => key);
  return {
    moduleAccess:
      values.apps || unticked.length > 0
        ? resolveModuleSelection(offered, [...ticked, ...unticked], member?.moduleAccess)
        : undefined,
    primaryModule: member ? primaryModule : primaryModule || undefined,
  };
}

/** Roles of a catalog that is not on show stay as the member has them. */
function specialtyRequest(values: AccessValues, choices: AccessChoices, member?: TeamMember): MemberAccess {
  const shown = new Set(specialtyCatalogs(values, choices).flatMap(({ roles }) => roles.map(({ key }) => key)));
  if (shown.size === 0) return {};
  const preserved = accessValuesOf(member).specialtyRoles.filter((key) => !shown.has(key));
  return { manufacturingRoles: [...preserved, ...values.specialtyRoles.filter((key) => shown.has(key))] };
}

/** Only what the administrator could see is written. */
export function accessRequest(values: AccessValues, choices: AccessChoices, member?: TeamMember): MemberAccess {
  const { role, posMayDiscount, posRequiresApproval } = values;
  const { branch, warehouse } = scopeBlocks(values, choices);
  const request: MemberAccess = { role, posMayDiscount, posRequiresApproval };
  if (branch) {
    request.accessAllBranches = !branch.scoped;
    request.branchIds = branch.scoped ? branch.ids : [];
    if (branch.scoped) request.primaryBranchId = branch.primaryId;
  }
  if (warehouse) {
    request.accessAllWarehouses = !warehouse.scoped;
    request.warehouseIds = warehouse.scoped ? warehouse.ids : [];
    if (warehouse.scoped) request.primaryWarehouseId = warehouse.primaryId;
  }
  return { ...request, ...appsRequest(values, choices, member), ...specialtyRequest(values, choices, member) };
}

/** What is stored together is sent together. */
const RIGHTS: (keyof MemberAccess)[][] = [
  ['role'],
  ['moduleAccess'],
  ['primaryModule'],
  ['accessAllBranches', 'branchIds', 'primaryBranchId'],
  ['accessAllWarehouses', 'warehouseIds', 'primaryWarehouseId'],
  ['posMayDiscount', 'posRequiresApproval'],
  ['manufacturingRoles'],
];

/** Only the rights that were changed: correcting a phone number must not give back what a colleague has taken away. */
export function changedAccess(values: AccessValues, choices: AccessChoices, member: TeamMember): MemberAccess {
  const request = accessRequest(values, choices, member);
  const opened = accessRequest(accessValuesOf(member), choices, member);
  // A member without a role shows as a cashier, and becomes one.
  if (memberRoles(member).length === 0) opened.role = '';
  // The first of somebody's factory roles stands in the place of the main one, and is not replaced by it.
  if (request.role !== opened.role && isModeRole(opened.role ?? ''))
    request.manufacturingRoles = [
      ...(request.manufacturingRoles ?? accessValuesOf(member).specialtyRoles),
      opened.role ?? '',
    ];
  // Half a bundle shows as the whole, and is completed by any save.
  const heldApps = member.moduleAccess?.map(normalKey);
  if (!isAdminRole(values.role) && opened.moduleAccess?.some((key) => !heldApps?.includes(key)))
    opened.moduleAccess = heldApps;
  const changed = RIGHTS.filter((keys) =>
    keys.some((key) => JSON.stringify(request[key]) !== JSON.stringify(opened[key])),
  );
  return Object.fromEntries(changed.flat().map((key) => [key, request[key]]));
}

/** Why the role may not be saved, or the empty text. */
export function teamAdminFloorMessage(members: TeamMember[], member: TeamMember, role: string): string {
  const floor = isAdminRole(role) ? undefined : adminFloor(members, member);
  if (!floor) return '';
  const name = member.fullName || member.email;
  const reason =
    floor === 'creator'
      ? (name || lang('This account', 'Akaunti hii')) +
        lang(
          ' created the company and is the only administrator with full access. ',
          ' ndiye aliyeanzisha kampuni na ndiye msimamizi pekee mwenye ruhusa zote. ',
        )
      : (name || lang('This member', 'Mwanatimu huyu')) +
        lang(' is the only administrator with full access. ', ' ndiye msimamizi pekee mwenye ruhusa zote. ');
  return (
    reason +
    lang(
      'Make another member Company Admin (all apps, all branches, all shops) first, then change this role.',
      'Kwanza mfanye mwingine kuwa Msimamizi wa Kampuni (programu, matawi na maduka yote), kisha badilisha jukumu hili.',
    )
  );
}
