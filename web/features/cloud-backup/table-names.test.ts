/*
 * Checks the module and English label that `describeTable` gives to sample names, including an
 * unknown prefix and a name that is nothing but prefix.
 */
import { expect, test } from 'vitest';
import { describeTable } from './table-names.ts';

test.each([
  ['mf_loan_repayments', 'Microfinance', 'Loan Repayments'],
  ['filing_pro_letters', 'Dezero Vev', 'Letters'],
  ['contract_farming_farming_visits', 'Farming', 'Visits'],
  ['sessions', 'Other', 'Sessions'],
  ['accounting_', 'Accounting', 'accounting_'],
])('%s is listed under %s as %s', (name, module, label) => {
  expect(describeTable(name)).toEqual({ module, label });
});
