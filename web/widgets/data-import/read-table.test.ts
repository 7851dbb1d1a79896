/*
 * Checks how files become numbered rows of cells, through readTable for whole files and
 * readWorkbook for workbook bytes. Fixtures are built in memory, partly with the spreadsheet
 * library itself, so that cell types, formats and sheet visibility can be set exactly. The
 * comparisons use toMatchObject, so properties that are not listed do not matter.
 */
import { utils, write } from '@e965/xlsx';
import { expect, test } from 'vitest';
import { readWorkbook, writeWorkbook } from '#core/files/workbook.ts';
import { readTable } from './read-table.ts';

// In the second case the bytes 0x92 and 0xE9 are the apostrophe and é of windows-1252. They are
// not valid UTF-8 here, so the strict decoder throws and the fallback is used.
test.each([
  ['UTF-8', new TextEncoder().encode('Jina\nNg’ombe wa Café')],
  ['Excel on Windows', Uint8Array.from('Jina\nNg\x92ombe wa Caf\xE9', (letter) => letter.charCodeAt(0))],
])('a CSV from %s keeps its accents and apostrophes', async (_source, bytes) => {
  const table = await readTable(new File([bytes], 'wateja.csv'));
  expect(table).toMatchObject({ ok: true, data: [{ cells: ['Jina'] }, { cells: ['Ng’ombe wa Café'] }] });
});

test('a workbook of ours comes back as it was written', async () => {
  // The literal "&amp;" must not turn into "&", and "<bolts>" must not be taken for markup.
  const rows = [['Name'], ['Tom &amp; Jerry'], ['Nuts & <bolts>']];
  const table = await readTable(new File([await writeWorkbook([{ name: 'Items', rows }])], 'items.xlsx'));
  expect(table).toMatchObject({ ok: true, data: rows.map((cells, index) => ({ row: index + 1, cells })) });
});

test('rows are counted as the spreadsheet counts them, and a failed formula is no empty cell', async () => {
  // The error cell holds code 42, which is expected to come back as the text #N/A.
  const table = [['Name', 'Price'], [], ['Chai', { t: 'e', v: 42 }]];
  // Starting at A3 puts the headings on row 3, the blank row on 4 and Chai on 5. Row 4 is dropped,
  // yet its number stays used.
  const sheet = utils.sheet_add_aoa(utils.aoa_to_sheet([]), table, { origin: 'A3' });
  const workbook = write(utils.book_new(sheet), { type: 'array', bookType: 'xlsx' });
  const rows = [
    { row: 3, cells: ['Name', 'Price'] },
    { row: 5, cells: ['Chai', '#N/A'] },
  ];
  expect(await readWorkbook(workbook)).toMatchObject({ rows });
  // The same table as CSV: two empty lines come first, and a line with just a comma counts as
  // blank.
  expect(await readTable(new File(['\n\n"Name",Price\n,\nChai,#N/A'], 'items.csv'))).toMatchObject({ data: rows });
});

test('a web table saved as .xls keeps its texts', async () => {
  // Read as numbers, 00045 would lose its zeros and 12.500 would become 12.5. The leading "<" is
  // what lets this markup pass the container check.
  const html = `<table>${[
    ['Code', 'Date', 'Price'],
    ['00045', '05/03/2026', '12.500'],
  ]
    .map((cells) => `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`)
    .join('')}</table>`;
  expect(await readTable(new File([html], 'stock.xls'))).toMatchObject({
    data: [{ cells: ['Code', 'Date', 'Price'] }, { cells: ['00045', '05/03/2026', '12.500'] }],
  });
});

test('a number in dollars or percent comes as it is shown, and one in shillings as a number', async () => {
  // The [Red] in the fifth format is a colour, not a currency, so that cell must stay a number.
  const formats = [
    '$#,##0.00',
    '[$$-409]#,##0',
    '_-[$€-2] * #,##0_-',
    '"TSh" #,##0',
    '#,##0.00;[Red]-#,##0.00',
    '0.0%',
  ];
  const row = formats.map((z) => ({ t: 'n', v: z === '0.0%' ? 0.07 : 118, z }));
  const workbook = write(utils.book_new(utils.aoa_to_sheet([row])), { type: 'array', bookType: 'xlsx' });
  // The texts keep the sign but not the padded decimals: "$118" rather than "$118.00", and 0.07
  // becomes "7%".
  expect(await readWorkbook(workbook)).toMatchObject({ rows: [{ cells: ['$118', '$118', '€118', 118, 118, '7%'] }] });
});

test('a day of a report is stored as a date', async () => {
  const file = await writeWorkbook([{ name: 'Loans', rows: [['Maturity'], ['2026-03-05']], realDates: true }]);
  // A date-only string is parsed as midnight UTC, so the expected value does not depend on the
  // machine's time zone.
  expect(await readWorkbook(await file.arrayBuffer())).toMatchObject({
    rows: [{ cells: ['Maturity'] }, { cells: [new Date('2026-03-05')] }],
  });
});

test('the other sheets that hold something are named, unless they are hidden', async () => {
  const filled = utils.aoa_to_sheet([['Name'], ['Asha']]);
  const workbook = utils.book_new(filled, 'Customers');
  utils.book_append_sheet(workbook, utils.aoa_to_sheet([]), 'Sheet2');
  utils.book_append_sheet(workbook, filled, 'Suppliers');
  utils.book_append_sheet(workbook, filled, 'Lists');
  // Visibility 1 means hidden. Lists is therefore not named although it is filled, and Sheet2 is
  // not named because it is empty.
  utils.book_set_sheet_visibility(workbook, 'Lists', 1);
  const bytes = write(workbook, { type: 'array', bookType: 'xlsx' });
  expect(await readWorkbook(bytes)).toMatchObject({ sheet: 'Customers', otherSheets: ['Suppliers'] });
  // A preferred sheet is read in place of the first, which then counts among the others.
  expect(await readWorkbook(bytes, ['Suppliers'])).toMatchObject({ sheet: 'Suppliers', otherSheets: ['Customers'] });
});
