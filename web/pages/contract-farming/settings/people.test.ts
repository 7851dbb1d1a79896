/*
 * Checks the farming role suggested for a person: the platform role decides where there is one,
 * and an empty one leaves it to the source.
 */
import { expect, test } from 'vitest';
import { roleFromPlatform } from './people.ts';

test.each([
  ['Director', 'Team member', 'owner_admin'],
  ['finance_officer', 'Team member', 'accountant'],
  ['Account Manager', 'HR employee', 'accountant'],
  ['warehouse_worker', 'HR employee', 'farm_worker'],
  ['', 'Permanent worker', 'farm_worker'],
  ['', 'HR employee', 'field_officer'],
] as const)('"%s" of a %s suits the role %s', (platformRole, source, role) => {
  expect(roleFromPlatform({ platformRole, source })).toBe(role);
});
