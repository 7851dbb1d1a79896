/*
 * Reads tables from files built in memory, to see that text and dates survive the way through CSV
 * and workbook.
 */
import { expect, test } from 'vitest';
import { readTable } from './read-table.ts';
import { readWorkbook, writeWorkbook } from './workbook.ts';

// The second file is in Windows-1252, where 0x92 is the curly apostrophe and 0xE9 is é. Neither is
// valid UTF-8 at its place.
test.each([
  ['UTF-8', new TextEncoder().encode('Jina\nNg’ombe wa Café')],
  ['Excel on Windows', Uint8Array.from('Jina\nNg\x92ombe wa Caf\xE9', (letter) => letter.charCodeAt(0))],
])('a CSV from %s keeps its accents and apostrophes', async (_source, bytes) => {
  const table = await readTable(new File([bytes], 'wateja.csv'));
  expect(table).toMatchObject({ ok: true, data: [['Jina'], ['Ng’ombe wa Café']] });
});

test('a workbook of ours comes back as it was written', async () => {
  // The text `&amp;` must come back as typed, so escaping has to be undone exactly once.
  const rows = [['Name'], ['Tom &amp; Jerry'], ['Nuts & <bolts>']];
  const table = await readTable(new File([await writeWorkbook([{ name: 'Items', rows }])], 'items.xlsx'));
  expect(table).toMatchObject({ ok: true, data: rows });
});

test('a day of a report is stored as a date', async () => {
  const file = await writeWorkbook([{ name: 'Loans', rows: [['Maturity'], ['2026-03-05']], realDates: true }]);
  expect(await readWorkbook(await file.arrayBuffer())).toEqual([['Maturity'], [new Date('2026-03-05')]]);
});
