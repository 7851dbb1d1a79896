/*
 * Checks that guest lists as people really type them come out as the right records. Small tables
 * pass through parsing, matching of headings and building of records with the guests' own columns,
 * and the tests look at the records and issues that result.
 */
import { expect, test } from 'vitest';
import type { SheetCell } from '#core/files/workbook.ts';
import { buildRecords } from '#widgets/data-import/build-records.ts';
import { guessMapping, headsRequired } from '#widgets/data-import/guess-mapping.ts';
import { parseTable } from '#widgets/data-import/parse-file.ts';
import { guestColumns } from './import-columns.ts';

/**
 * Rows are numbered from 1 as in a file, so the headings of a plain table are row 1 and its first
 * guest is row 2.
 */
function read(...table: SheetCell[][]) {
  const columns = guestColumns();
  const rows = table.map((cells, place) => ({ row: place + 1, cells }));
  const file = parseTable('waalikwa.csv', rows, { isNeeded: (heading) => headsRequired(columns, heading) });
  if (!file.ok) throw new Error('No table');
  return buildRecords({ columns }, file.data, guessMapping(columns, file.data.headers));
}

test.each([
  ['TSh 100,000/=', 100_000],
  ['100.000', 100_000],
  ['1.500.000,50', 1_500_000.5],
  ['2500,50', 2500.5],
  ['100,000.50', 100_000.5],
  // A number cell holds its value as it is.
  [333.333, 333.333],
  ['laki moja', 'laki moja'],
  ['', undefined],
  ['-', undefined],
])('an imported pledge of %j is %j', (cell, pledgeAmountTzs) => {
  expect(read(['Jina', 'Ahadi'], ['Asha', cell]).records[0]?.pledgeAmountTzs).toBe(pledgeAmountTzs);
});

// The title is row 1 and the headings row 2, which puts Neema in row 4. Juma's number merely
// gained ".0" and can be restored, while "7.54E+08" has lost its last digits.
test('a spoiled phone number is reported with its row, and a title above the headings is passed over', () => {
  expect(
    read(['Majina ya harusi ya Asha', '2027'], ['Jina', 'Simu'], ['Juma', '754000116.0'], ['Neema', '7.54E+08']),
  ).toMatchObject({
    records: [{ fullName: 'Juma', phone: '754000116' }],
    issues: [{ row: 4, values: { fullName: 'Neema', phone: '7.54E+08' } }],
  });
});

test.each([
  [
    ['Jina', 'Simu', 'Ahadi', 'Malipo', 'Baki'],
    [200_000, 50_000, 150_000],
  ],
  [
    ['Jina la mgeni', 'Simu', 'Ahadi', 'Amelipa', 'Hajalipa'],
    [200_000, 50_000, 150_000],
  ],
  [
    ['Guest name', 'Phone', 'Pledged', 'Amount received (TSh)', 'Unpaid'],
    [200_000, 50_000, 150_000],
  ],
  [
    ['Name', 'Phone', 'Unpaid', 'Paid', 'Pledge'],
    [150_000, 50_000, 200_000],
  ],
])('under %j, what was paid is neither lost nor taken from what is owed', (headings, figures) => {
  // Two guests with the same figures make the sums double, so a pledge of 200,000 gives 400,000
  // under JUMLA. That row must end as an issue and not as a third guest.
  const sums = figures.map((figure) => figure * 2);
  const { records, issues } = read(
    headings,
    ['Asha', '0754000116', ...figures],
    ['Juma', '', ...figures],
    ['JUMLA', '', ...sums],
  );
  const guest = { pledgeAmountTzs: 200_000, amountPaidTzs: 50_000 };
  // Expected alike for every order of headings: where "Unpaid" comes first, its 150,000 must not
  // land in the pledge or the payment.
  expect(records).toEqual([
    { fullName: 'Asha', phone: '0754000116', ...guest },
    { fullName: 'Juma', ...guest },
  ]);
  expect(issues).toMatchObject([{ row: 4 }]);
});
