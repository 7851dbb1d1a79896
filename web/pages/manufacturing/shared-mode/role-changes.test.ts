/*
 * Checks that saving an edited role merges it with changes stored since its form was opened, list
 * by list.
 */
import { expect, test } from 'vitest';
import { withRoleChanges } from './role-changes.ts';

test('an edited role keeps what a colleague gave and took away while its form was open', () => {
  // The colleague took away price and mill, gave dispatch and switched the role off; the form
  // added receive, dropped port's neighbour mill and changed the name.
  const shown = { label: 'Clerk', active: true, permissions: ['price', 'amend'], locations: ['mill', 'port'] };
  const permissions = ['price', 'amend', 'receive'];
  const edited = { ...shown, label: 'Night clerk', permissions, locations: ['port'] };
  const stored = { ...shown, key: 'clerk', active: false, permissions: ['amend', 'dispatch'], locations: ['mill'] };
  expect(withRoleChanges(stored, shown, edited)).toEqual({
    key: 'clerk',
    label: 'Night clerk',
    active: false,
    permissions: ['amend', 'dispatch', 'receive'],
    // Without a location the role would work everywhere.
    locations: ['port'],
  });
  // A stored role without a list of permissions must not gain one from a mere change of name.
  const { permissions: _all, ...unlimited } = stored;
  expect(withRoleChanges(unlimited, shown, { ...shown, label: 'Night clerk' })).not.toHaveProperty('permissions');
});
