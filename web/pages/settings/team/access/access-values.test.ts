/*
 * Checks how the access dialog's values turn into requests, errors and role limits. Most cases
 * build a stored member, derive the dialog's values with accessValuesOf, lay an edit over them and
 * compare the outcome. The fixtures are small on purpose-built data: a few apps, one specialty
 * catalog, two branches and two shops.
 */
import { expect, it } from 'vitest';
import type { Branch, Warehouse } from '#contract/company/location.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import type { RoleCatalog } from '#features/team/role-catalogs.ts';
import { roleOptions } from '../roles/team-roles.ts';
import {
  accessErrors,
  accessRequest,
  type AccessValues,
  accessValuesOf,
  changedAccess,
  teamAdminFloorMessage,
  withBundlesInStep,
} from './access-values.ts';

/**
 * The overrides are spread last and win. Without any, the member has no moduleAccess, which
 * accessValuesOf turns into null ticks, so the cashier role decides the apps.
 */
const member = (fields: Partial<TeamMember>): TeamMember => ({
  userId: 'asha',
  fullName: 'Asha',
  email: '',
  role: 'cashier',
  roles: [],
  ...fields,
});
const app = (key: string) => ({ key, label: key });
const branch = (branchId: string): Branch => ({ branchId, name: branchId, isHq: false, status: 'active' });
/**
 * The branch spread supplies name, isHq and status, so a shop carries the name of its branch. The
 * branchId links the two and decides whether the shop survives when branches are unticked.
 */
const shop = (warehouseId: string, branchId: string): Warehouse => ({
  ...branch(branchId),
  warehouseId,
  kind: 'shop',
  code: '',
  isDefault: false,
});
const catalog = (key: string, slot: RoleCatalog['slot'], roles: RoleCatalog['roles']): RoleCatalog => ({
  app: app(key),
  slot,
  path: '',
  modes: [],
  roles,
});

/**
 * Two branches and two shops are the least that works here: scopeBlocks leaves out a scope with a
 * single option, and nothing would be written for it. The hotel app and the roaster role are
 * absent, so cases can show that such stored values are kept.
 */
const CHOICES = {
  apps: ['pos', 'crm', 'messaging', 'tarvolt360'].map(app),
  catalogs: [catalog('tarvolt360', 'specialty', [{ key: 'driver' }, { key: 'mechanic' }])],
  branches: [branch('dar'), branch('mwanza')],
  warehouses: [shop('kariakoo', 'dar'), shop('igogo', 'mwanza')],
};

// Each row holds a title, the stored member, the edit and the part of the full request to check.
// In the first, crm brings in its partner messaging, and hotel is appended because the choices do
// not offer it. In the roaster row, driver is on show and no longer chosen, so it goes, while
// roaster is not on show and stays.
it.each<[string, Partial<TeamMember>, Partial<AccessValues>, object]>([
  [
    'completes a bundle and keeps an app that is switched off',
    { moduleAccess: ['crm', 'hotel'] },
    {},
    { moduleAccess: ['crm', 'messaging', 'hotel'] },
  ],
  ['leaves an unscoped member unscoped', {}, {}, { moduleAccess: undefined }],
  [
    'drops a landing app that is unticked',
    { moduleAccess: ['pos'], primaryModule: 'pos' },
    { apps: ['crm'] },
    { primaryModule: '' },
  ],
  [
    'keeps a landing app that is stored in another spelling',
    { moduleAccess: ['Pos'], primaryModule: 'Pos' },
    {},
    { primaryModule: 'pos' },
  ],
  [
    'takes the first branch for a default that is unticked',
    {},
    { branchMode: 'scoped', branchIds: ['mwanza'], primaryBranchId: 'dar' },
    { primaryBranchId: 'mwanza' },
  ],
  [
    'drops the shops of unticked branches',
    {},
    { branchMode: 'scoped', branchIds: ['dar'], warehouseMode: 'scoped', warehouseIds: ['igogo', 'kariakoo'] },
    { warehouseIds: ['kariakoo'] },
  ],
  [
    'keeps specialty roles that are not on show',
    { roles: ['cashier', 'roaster', 'driver'] },
    { specialtyRoles: ['mechanic'] },
    { manufacturingRoles: ['roaster', 'mechanic'] },
  ],
  [
    'opens the app of a specialty role to a member without ticks, and leaves them the apps of the main one',
    { roles: ['pos_manager'] },
    { specialtyRoles: ['driver'] },
    { moduleAccess: ['pos', 'tarvolt360'] },
  ],
])('%s', (_name, stored, changes, sent) => {
  // The stored member is passed again because values that the dialog cannot show are preserved
  // from it. Matching is partial: other keys of the request are not checked.
  expect(accessRequest({ ...accessValuesOf(member(stored)), ...changes }, CHOICES, member(stored))).toMatchObject(sent);
});

// These rows check the reduced request, where an untouched right must be missing. Changing
// branchIds alone still sends all three branch keys, since they are stored together. In the last
// row weighbridge_officer stood in as the main role, so choosing hr_manager appends it after
// operations_in_charge.
it.each<[string, Partial<TeamMember>, Partial<AccessValues>, object]>([
  [
    'nothing of a member left as they were',
    { moduleAccess: ['pos'], accessAllBranches: false, branchIds: ['dar'] },
    {},
    {},
  ],
  ['nothing of an administrator with a few apps', { role: 'company_admin', moduleAccess: ['pos'] }, {}, {}],
  ['the missing half of a bundle', { moduleAccess: ['crm'] }, {}, { moduleAccess: ['crm', 'messaging'] }],
  [
    'a whole scope',
    { accessAllBranches: false, branchIds: ['dar'], primaryBranchId: 'dar' },
    { branchIds: ['dar', 'mwanza'] },
    { accessAllBranches: false, branchIds: ['dar', 'mwanza'], primaryBranchId: 'dar' },
  ],
  [
    'all factory roles of somebody who had no main role yet',
    { roles: ['weighbridge_officer', 'operations_in_charge'], moduleAccess: ['pos'] },
    { role: 'hr_manager' },
    { role: 'hr_manager', manufacturingRoles: ['operations_in_charge', 'weighbridge_officer'] },
  ],
])('an edit sends %s', (_name, stored, changes, sent) => {
  // Compares the whole object, unlike the table above, so a right sent needlessly fails the case.
  expect(changedAccess({ ...accessValuesOf(member(stored)), ...changes }, CHOICES, member(stored))).toEqual(sent);
});

it('writes nothing from lists that could not be read', () => {
  // The member has stored apps and a branch scope, so the test would notice if either were written
  // without lists to choose from. The three remaining keys depend on no list.
  const stored = member({ moduleAccess: ['pos'], accessAllBranches: false, branchIds: ['dar'] });
  expect(Object.keys(accessRequest(accessValuesOf(stored), {}, stored))).toEqual([
    'role',
    'posMayDiscount',
    'posRequiresApproval',
  ]);
});

it('unticks a bundle together', () => {
  // Going from the first list to the second drops crm alone; its bundle also holds messaging, so
  // both go and pos remains.
  expect(withBundlesInStep(['pos', 'crm', 'messaging'], ['pos', 'messaging'])).toEqual(['pos']);
});

it("offers an app's current roles, and a held legacy one", () => {
  const hotel = catalog('hotel', 'primary', [
    { key: 'porter', label: 'Porter', custom: true },
    { key: 'boy', legacy: true },
  ]);
  // The second argument is the role held now, which brings the legacy entry into the list. The
  // slice looks at the end, so the options before these two are not checked.
  expect(roleOptions([hotel], 'boy').slice(-2)).toMatchObject([
    { label: 'Porter (custom)', group: 'hotel' },
    { label: 'Legacy role: boy' },
  ]);
});

it('lets whoever was dismissed keep no app, and takes the last one from nobody', () => {
  // The empty apps list is an explicit choice of nothing. Null would let the role decide and raise
  // no error.
  const problem = (moduleAccess: string[]) =>
    accessErrors({ ...accessValuesOf(), apps: [] }, CHOICES, member({ moduleAccess })).apps;
  // An empty stored list means the member had no app before, so the error is held back; a member
  // who had pos gets the message.
  expect(problem([])).toBe(false);
  expect(problem(['pos'])).toContain('Tick at least one app');
});

/**
 * Makes distinct keys that belong to no real app: apps(3) gives app0, app1 and app2.
 */
const apps = (count: number) => Array.from({ length: count }, (_, index) => `app${index}`);

// Each row describes the colleague who would remain and whether that is enough. The rows with 8
// and 7 apps sit on either side of the limit for a company_admin. A director passes without a list
// of apps, but not with a list of 20.
it.each<[Partial<TeamMember>, boolean]>([
  [{ role: 'company_admin', moduleAccess: apps(8) }, true],
  [{ role: 'company_admin', moduleAccess: apps(7) }, false],
  [{ role: 'company_admin', accessAllWarehouses: false }, false],
  [{ role: 'director' }, true],
  [{ role: 'director', moduleAccess: apps(20) }, false],
  [{ role: 'cpa' }, false],
])('lets the creator step down beside %j: %s', (other, allowed) => {
  // The creator has the earlier createdAt and yet comes second in the team, so being first in the
  // array is not what marks them.
  const creator = member({ role: 'owner', moduleAccess: ['pos'], createdAt: '2024' });
  const team = [member({ ...other, userId: 'juma', createdAt: '2025' }), creator];
  // The role asked for is cashier because an administrator's role skips the check and gives the
  // empty text at once. Here the empty text means that the change is allowed.
  expect(teamAdminFloorMessage(team, creator, 'cashier') === '').toBe(allowed);
});
