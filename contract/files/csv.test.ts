/*
 * Pins down the CSV reader and writer with small literal texts: how delimiters, quotes and blank
 * rows are read, what each dialect writes, and that guarded cells come back unchanged.
 */
import { describe, expect, test } from 'vitest';
import { parseCsv, writeCsv } from './csv.ts';

describe('parseCsv', () => {
  test.each([
    ['a quote inside a cell', 'Pipe 3" steel,4\nNail,5', 'Pipe 3" steel¦4 / Nail¦5'],
    ['quoted separators', '"a,""b""\r\nc",d', 'a,"b"\nc¦d'],
    ['a mark, blank rows and lone CR', '\uFEFFa,b\r , \r\rc,', 'a¦b / c¦'],
    ['mostly semicolons', 'a;b,c;d', 'a¦b,c¦d'],
    ['a tie between delimiters', 'a,b;c', 'a¦b;c'],
    ['delimiters inside quotes', '"a,b,c";d', 'a,b,c¦d'],
    ['a quote never closed', 'a,"b', 'a¦b'],
    ['nothing', '', ''],
  ])('reads %s', (_name, text, expected) => {
    // Neither joining mark occurs in any input above, so a cell or row split in the wrong place
    // shows up in the string.
    const rows = parseCsv(text).map((row) => row.join('¦'));
    expect(rows.join(' / ')).toBe(expected);
  });
});

describe('writeCsv', () => {
  test.each([
    ['spreadsheet', '\uFEFF"a;b",1\r\n"say ""hi""",'],
    ['plain', '"a;b",1\n"say ""hi""",'],
    ['quoted', '"a;b","1"\n"say ""hi""",""'],
  ] as const)('writes the %s dialect', (dialect, expected) => {
    const first = ['a;b', 1];
    expect(writeCsv([first, ['say "hi"', null]], dialect)).toBe(expected);
  });

  test('guards formulas, leaves numbers, and reads back what it was given', () => {
    // The phone number is guarded because a leading plus never counts as a plain number. The cell
    // that already begins with an apostrophe gains a second one, since reading strips one.
    const cells = ['=1+1', '+255712345678', '@cmd', '-2+3', "'=kept", '-1500.00'];
    const text = writeCsv([[...cells, -4]], 'plain');
    expect(text).toBe("'=1+1,'+255712345678,'@cmd,'-2+3,''=kept,-1500.00,-4");
    expect(parseCsv(text)).toEqual([[...cells, '-4']]);
  });
});
