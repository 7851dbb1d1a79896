/*
 * Checks whose roles, however they are spelled, allow a portal link.
 */
import { expect, test } from 'vitest';
import { canMintCustomerLoginLink } from './portal-link.ts';

// " Finance - Manager" is read as `finance_manager`: the ends are trimmed and " - " becomes one
// underscore.
test.each([
  [{ roles: ['owner'] }, true],
  [{ primaryRole: ' Finance - Manager' }, true],
  [{ roles: ['cashier'], primaryRole: 'cashier' }, false],
  [undefined, false],
])('%o may make a portal link: %s', (member, may) => {
  expect(canMintCustomerLoginLink(member)).toBe(may);
});
