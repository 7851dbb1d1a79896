/*
 * Pins down how code and name together decide whether an active asset holds cash.
 */
import { expect, test } from 'vitest';
import { isCashAccount } from './cash-account-rules.ts';

// 1910 lies outside the cash band, so there the name alone decides.
test.each([
  ['1050', 'Petty Cash', true],
  ['1910', 'M-Pesa Till', true],
  ['1180', 'Coffee float', true],
  ['1150', 'Staff loan', false],
  ['1110', 'Bank fees prepaid', false],
  ['1910', 'Deposits', false],
  ['1460', 'Client Trust Bank Account', false],
])('%s %s holds cash: %s', (accountCode, name, expected) => {
  expect(isCashAccount({ accountCode, name, category: 'asset', status: 'active' })).toBe(expected);
});
