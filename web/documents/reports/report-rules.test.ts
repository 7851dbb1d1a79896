/*
 * Checks the rules that the screen and the exports share: how reports merge, which columns count
 * as figures, and how sheets are named and sized.
 */
import { expect, test } from 'vitest';
import { reportSheets } from './report-workbook.ts';
import { isFigureColumn, mergeReports, moneyCell } from './report.ts';

test('merged reports keep the first figure of a label and cut rows to their headers', () => {
  // The 0 must win over the 9, since a zero is a figure and not a gap. The second report has no
  // headers and so adds no section.
  const first = { kpis: [{ label: 'Items', value: 0 }], headers: ['Name'], rows: [['Nails', 'extra']] };
  const second = { kpis: [{ label: 'Items', value: 9 }] };
  expect(
    mergeReports([
      { report: first, label: 'Stock' },
      { report: second, label: 'Other' },
    ]),
  ).toEqual({
    metrics: [{ label: 'Items', value: 0 }],
    sections: [{ title: 'Stock', headers: ['Name'], rows: [['Nails']] }],
  });
});

test('only columns of figures are set to the right', () => {
  const section = {
    title: '',
    headers: [],
    rows: [
      ['TSh -1,200', '0712345678', 3],
      ['—', '255712345678', '12.5%'],
    ],
  };
  // The dash in the first column is skipped. The second fails because a figure has neither a
  // leading zero nor twelve digits without commas.
  expect([0, 1, 2].map((column) => isFigureColumn(section, column))).toEqual([true, false, true]);
});

test('sheet names are legal and unique whatever their case, and amounts stay numbers', () => {
  const section = (title: string) => ({ title, headers: ['Item', 'Value'], rows: [['x'.repeat(60), moneyCell(99.5)]] });
  const titles = ['summary', 'In/Out', 'IN:OUT', 'y'.repeat(40), 'y'.repeat(41), ''];
  const sheets = reportSheets('Stock', [], [{ title: 'No table', headers: [], rows: [] }, ...titles.map(section)]);

  // The table without headers gets no sheet but still takes place 1, so the untitled one is
  // seventh.
  const names = ['Summary', 'summary (2)', 'In Out', 'IN OUT (2)', 'y'.repeat(31), `${'y'.repeat(27)} (2)`, 'Sheet 7'];
  expect(sheets.map(({ name }) => name)).toEqual(names);
  expect(sheets[1]).toMatchObject({
    columnWidths: [40, 12],
    rows: [
      ['Item', 'Value'],
      [expect.any(String), 100],
    ],
  });
});
