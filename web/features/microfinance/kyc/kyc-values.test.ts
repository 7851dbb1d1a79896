/*
 * Checks that a change of employment or marital status clears the answers that no longer apply, by
 * running a filled-in client through kycValues and then kycInput.
 */
import { expect, test } from 'vitest';
import { kycInput, kycValues } from './kyc-values.ts';

const told = {
  employerName: 'Azam Ltd',
  employeeNumber: 'E-7',
  checkNumber: '112233',
  businessName: 'Duka la Asha',
  farmProduce: 'Maize',
  farmSizeAcres: 3,
  spouseName: 'Juma',
};
/**
 * The same names, all null: the expected result starts here and gets back only the kept answers,
 * so a missed clearing fails.
 */
const nothing = Object.fromEntries(Object.keys(told).map((name) => [name, null]));

test.each([
  ['farmer', 'married', ['businessName', 'farmProduce', 'farmSizeAcres', 'spouseName']],
  ['private_employee', 'single', ['employerName', 'employeeNumber']],
  ['government_employee', 'widowed', ['employerName', 'employeeNumber', 'checkNumber']],
  ['unemployed', 'married', ['spouseName']],
  ['', '', Object.keys(told)],
])('a client who is %s and %s keeps only what that says of them', (employmentStatus, maritalStatus, kept) => {
  const sent = kycInput(kycValues({ ...told, employmentStatus, maritalStatus }));
  const expected = Object.fromEntries(Object.entries(told).filter(([name]) => kept.includes(name)));
  expect(sent).toMatchObject({ ...nothing, ...expected });
});
