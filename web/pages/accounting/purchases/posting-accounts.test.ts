/*
 * Checks which accounts may take a purchase's cost, and which debited account is read back from a
 * journal entry.
 */
import { expect, it } from 'vitest';
import { debitedAccountCode, isPostingAccount } from './posting-accounts.ts';

// 4900 and 7000 lie just outside the range of 5000 to 6999. A filled category outranks the type,
// and 'X6100' parses to NaN, which fails both comparisons.
it.each([
  ['4900', 'expense', '', false],
  ['5000', 'expense', 'other', true],
  ['6999', '', 'expense', true],
  ['7000', 'expense', '', false],
  ['6100', 'asset', 'expense', false],
  ['X6100', 'expense', '', false],
])('account %s of category "%s" and type "%s" takes costs: %s', (accountCode, category, accountType, expected) => {
  expect(isPostingAccount({ accountCode, category, accountType })).toBe(expected);
});

it('takes duty that a client pays back', () => {
  const account = { accountCode: '1460', category: 'asset', accountType: 'asset', name: 'Paid for Clients' };
  expect(isPostingAccount(account)).toBe(true);
});

// The leading 5000 line debits nothing and must not win, though it is a cost account.
it.each([
  ['bill', ['1300', '6100'], '6100'],
  ['bill', ['2100', '1300'], '1300'],
  ['bill', ['2000', '2100'], ''],
  ['expense', ['2100'], '2100'],
] as const)('a %s that debited %j was posted to "%s"', (type, codes, expected) => {
  const debits = codes.map((accountCode) => ({ accountCode, debitAmount: 0, debit: 150 }));
  expect(debitedAccountCode({ lines: [{ accountCode: '5000', debitAmount: 0 }, ...debits] }, type)).toBe(expected);
});
