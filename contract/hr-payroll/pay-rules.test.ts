/*
 * Pins the tax bands, the pay of one month and the numbering of employees with worked figures.
 * Each table row is a test of its own.
 */
import { expect, test } from 'vitest';
import { nextEmployeeNumber } from './employee-number.ts';
import { computePay, hrCalcPaye, LEGAL_DEFAULTS } from './pay-rules.ts';

// The band edges belong to the lower band. One shilling above 1,000,000 adds 0.3, which rounds to
// nothing; five add 1.5, which rounds up to 2.
test.each([
  [-5, 0],
  [270_000, 0],
  [520_000, 20_000],
  [760_000, 68_000],
  [1_000_000, 128_000],
  [1_000_001, 128_000],
  [1_000_005, 128_002],
  [1_800_000, 368_000],
])('PAYE on %d is %d', (taxable, paye) => {
  expect(hrCalcPaye(taxable)).toBe(paye);
});

// Only the figures named in a row are compared. With allowances, gross is 1,000,000 and NSSF
// 100,000, so PAYE on 900,000 is 68,000 + 35,000 = 103,000, which leaves 797,000.
test.each([
  ['a plain salary', {}, {}, { nssfAmount: 60_000, payeAmount: 24_000, netPay: 516_000 }],
  [
    'allowances are taxed',
    { allowanceAmount: 300_000, overtimeAmount: 100_000 },
    {},
    { grossPay: 1_000_000, netPay: 797_000 },
  ],
  [
    'NHIF, HESLB and other deductions leave PAYE alone',
    { nhifMember: true, heslbBeneficiary: true, deductionAmount: 8000 },
    {},
    { nhifAmount: 18_000, heslbAmount: 90_000, payeAmount: 24_000, netPay: 400_000 },
  ],
  [
    'days not worked lower everything',
    { allowanceAmount: -60_000, nhifMember: true, heslbBeneficiary: true },
    {},
    { grossPay: 540_000, nssfAmount: 54_000, payeAmount: 17_280, nhifAmount: 16_200, heslbAmount: 81_000 },
  ],
  [
    'an NSSF share that is not withheld is taxed',
    {},
    { nssfEmployeeShare: 'not_withheld' },
    { nssfAmount: 0, nssfEmployerAmount: 60_000, payeAmount: 36_000 },
  ],
] as const)('pay on 600,000: %s', (_case, terms, rates, expected) => {
  expect(computePay({ baseSalary: 600_000, ...terms }, { ...LEGAL_DEFAULTS, ...rates })).toMatchObject(expected);
});

// Another year's numbers don't count, nor does EMP-12345, as the older shape has at most four
// digits. Five digits are a minimum, so 99999 is followed by 100000.
test.each([
  [['EMP-2026-00001', 'EMP-2026-00004'], 'EMP-2026-00005'],
  [['EMP-0007'], 'EMP-2026-00008'],
  [['EMP-2025-00040', 'EMP-12345', 'STAFF-9'], 'EMP-2026-00001'],
  [['EMP-2026-99999'], 'EMP-2026-100000'],
])('the employee after %j is %s', (numbers, next) => {
  expect(
    nextEmployeeNumber(
      numbers.map((employeeNumber) => ({ employeeNumber })),
      '2026',
    ),
  ).toBe(next);
});
