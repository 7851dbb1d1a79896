/*
 * Checks which account a typed phrase settles, in English and Swahili, and which of those debts a
 * bill may be for. Both tests run against a chart built here from the standard accounts, so
 * nothing is loaded.
 */
import { expect, test } from 'vitest';
import { PAID_FOR_CLIENTS, STANDARD_CHART } from '#contract/ledger/standard-accounts.ts';
import { billedDebt, debtNamed } from './pay-debt.tsx';

/**
 * The first digit of the code picks the category: 2100 gives index 1, a liability, and codes from
 * 5000 up fall past the list and become expenses. Account 1470 is added so that “Paid for clients”
 * has an account it could wrongly match.
 */
const accounts = Object.entries({ ...STANDARD_CHART, 1470: [PAID_FOR_CLIENTS] }).map(([accountCode, [name = '']]) => ({
  accountId: accountCode,
  accountCode,
  name,
  accountType: '',
  normalBalance: 'debit' as const,
  status: 'active' as const,
  isSystem: true,
  category: (['asset', 'liability', 'equity', 'revenue'] as const)[Number(accountCode[0]) - 1] ?? ('expense' as const),
}));

test.each([
  ['VAT', '2100'],
  ['lipa VAT ya Novemba', '2100'],
  ['VAT penalties', undefined],
  ['nssf october 2026', '2130'],
  ['HESLB', '2020'],
  ['wht', '2120'],
  ['drawings', '3010'],
  ['salary advance', '1440'],
  ['advansi ya Juma', '1440'],
  ['mkopo wa mfanyakazi', '1440'],
  ['masurufu ya Juma', '1440'],
  ['mkopo', '2200'],
  ['loan', '2200'],
  ['Loan repayment', '2200'],
  ['rejesho la mkopo', '2200'],
  ['advances to suppliers', '1430'],
  ['Motor', '1510'],
  ['motor vehicle', '1510'],
  ['gari', '1510'],
  ['new bus', '1510'],
  ['bus', undefined],
  ['salary', undefined],
  ['Rent', undefined],
  ['Paid for clients', undefined],
])('paying “%s” settles account %s', (typed, accountCode) => {
  expect(debtNamed(typed, accounts)?.accountCode).toBe(accountCode);
});

test('a bill may be for what is owed already, but for neither VAT nor a loan', () => {
  const billed = ['NSSF', 'PAYE', 'VAT', 'mkopo', 'advances to suppliers', 'Rent'];
  // The spread `Array(4)` stands for four `undefined` results: VAT, the loan, supplier advances
  // and rent.
  expect(billed.map((typed) => billedDebt(typed, accounts)?.accountCode)).toEqual(['2130', '2110', ...Array(4)]);
});
