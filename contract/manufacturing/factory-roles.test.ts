/*
 * Checks which sets of roles count as a cashier who only sells at the counter. Each string is
 * split into roles at its spaces, and `coffee/roles.ts` is imported for its side effects alone.
 */
import { expect, test } from 'vitest';
import './coffee/roles.ts';
import { isCashierAtPlant } from './factory-roles.ts';

test.each([
  ['cashier', true],
  ['cashier factory_counter_clerk', true],
  ['cashier fleet_manager', true],
  ['cashier factory_counter_clerk factory_supervisor', false],
  ['cashier warehouse_manager', false],
  ['cashier manager', false],
  ['accountant factory_counter_clerk', false],
  ['factory_counter_clerk', false],
])('%s only sells at the counter: %s', (roles, isCashier) => {
  expect(isCashierAtPlant({ roles: roles.split(' ') })).toBe(isCashier);
});
