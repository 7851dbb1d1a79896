/*
 * Checks how platform roles become farming roles, and which permissions follow from them. The
 * cases cover the order of the tiers, roles assigned in the settings, and the two switches that
 * restrict workers.
 */
import { expect, test } from 'vitest';
import {
  actingRole,
  defaultSecurity,
  FARMING_ROLE_KEYS,
  holdsPermission,
  leadingPlatformRole,
  mapPlatformRole,
  memberKey,
  permittedRole,
  securityOf,
} from './roles.ts';

test.each([
  [['manager', 'owner'], 'owner_admin'],
  [['executive', 'staff'], 'field_officer'],
  [['sales_ops', 'board'], 'executive'],
  [['Owner'], 'owner_admin'],
  [['inventory_manager'], 'inventory_manager'],
  [[], 'farm_worker'],
])('the platform roles %j act as %s', (roles, role) => {
  // The order of the tiers decides, not that of the list: `owner` wins although `manager` comes
  // first. `Owner` matches no tier name as typed, so it is taken as the first role and put in
  // lower case only when it is mapped.
  expect(actingRole({ roles })).toBe(role);
});

test('a platform role is named as typed, and an owner who is an accountant too counts as the owner', () => {
  expect(actingRole({ roles: [], userRole: 'Accountant' })).toBe('accountant');
  expect(mapPlatformRole('Farm  Manager')).toBe('farm_manager');
  expect(leadingPlatformRole({ roles: ['accountant', 'owner'] })).toBe('owner');
});

test('an assigned role decides the permissions of everyone but an administrator', () => {
  const security = securityOf({ memberRoles: { [memberKey('u1')]: 'accountant' } });
  expect(holdsPermission(security, { userId: 'u1', roles: ['staff'] }, 'payment.approve')).toBe(true);
  // `staff` alone would act as a field officer, who may create activities. The assigned
  // accountant's role replaces those permissions and does not add to them.
  expect(holdsPermission(security, { userId: 'u1', roles: ['staff'] }, 'activity.create')).toBe(false);
  expect(holdsPermission(security, { userId: 'u2', roles: ['staff'] }, 'payment.approve')).toBe(false);
  expect(permittedRole(security, { userId: 'u1', roles: ['owner'] })).toBe('owner_admin');
});

test('the two worker switches stop workers alone', () => {
  const security = { ...defaultSecurity(), allowWorkerActivityCreate: false, allowWorkerPaymentRequest: false };
  for (const word of ['activity.create', 'payment.request'] as const) {
    const holders = FARMING_ROLE_KEYS.filter((role) => holdsPermission(security, { roles: [role] }, word));
    // The accountant and the executive are missing because their roles never list these words, not
    // because of the switches.
    expect(holders).toEqual(['field_officer', 'farm_manager', 'owner_admin']);
    expect(holdsPermission(defaultSecurity(), { roles: ['kibarua'] }, word)).toBe(true);
  }
});
