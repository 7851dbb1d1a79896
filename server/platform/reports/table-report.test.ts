/*
 * Checks report files by reading back what was written: the workbook through the spreadsheet
 * library, the CSV and PDF as plain text. Most cases share one `report` of 60 rows, long enough to
 * need a second PDF page.
 */
import { read, utils } from '@e965/xlsx';
import { expect, it } from 'vitest';
import { inBoth } from '#contract/both-languages.ts';
import { inLanguage } from '../language.ts';
import { newPdf, wordLibrary } from './libraries.ts';
import { setFontFor } from './pdf-letters.ts';
import { downloadReply, reportFile } from './table-report.ts';

/**
 * The title has a slash, which Excel forbids in a sheet name, and each borrower starts with `=`,
 * as a formula does. The total is 60 × 1200.5.
 */
const report = {
  title: 'Loans: March/April',
  headers: ['Borrower', 'Balance'],
  rows: Array.from({ length: 60 }, (_, index) => [`=Juma ${index}`, 1200.5]),
  totals: ['Total', 72_030],
};

it('keeps figures as numbers and texts from being formulas, in CSV and Excel', () => {
  // The leading apostrophe makes a spreadsheet take the cell as text.
  expect(reportFile(report, 'csv', 'loans').bytes.toString()).toContain("'=Juma 0,1200.5");
  const [sheet = {}] = Object.values(read(reportFile(report, 'xlsx', 'loans').bytes).Sheets);
  expect(utils.sheet_to_json(sheet, { header: 1 })).toEqual([report.headers, ...report.rows, report.totals]);
});

it('prints every row, and the headings on each page', () => {
  // In `latin1` each byte is one character, so a binary file can be searched.
  const pdf = reportFile(report, 'pdf', 'loans').bytes.toString('latin1');
  expect(pdf.match(/\(1,200\.50\)/g)).toHaveLength(60);
  // The first page has room for 40 rows of 18 points, and the other 20 and the totals go to the
  // second.
  expect(pdf.match(/\(Borrower\)/g)).toHaveLength(2);
  expect(pdf).toContain('(72,030)');
});

it('prints Arabic in a font that has it, and a ? for what no font has', () => {
  const pdf = newPdf();
  expect(setFontFor(pdf, 'Juma', 'bold')).toBe('Juma');
  expect(setFontFor(pdf, 'عبد الله 漢', 'bold')).toBe('عبد اللـه ?');
  expect(pdf.getFont()).toMatchObject({ fontName: 'DejaVuSans', fontStyle: 'bold' });
});

it('writes the half of a text of two languages that its reader knows, in a PDF and in Word', async () => {
  const name = inBoth(['Mention', 'Kutajwa']);
  const pdf = newPdf();
  inLanguage('sw', () => pdf.text(name, 9, 9));
  expect(pdf.output()).toContain('(Kutajwa)');
  const { Paragraph, TextRun } = await wordLibrary();
  const parts = inLanguage('sw', () => [new Paragraph(name), new TextRun({ text: name })]);
  expect(JSON.stringify(parts)).toContain('Kutajwa');
  expect(JSON.stringify(parts)).not.toContain('Mention');
});

it('refuses an unknown format, and keeps a name from breaking its header', () => {
  expect(() => reportFile(report, 'exe', 'loans')).toThrow('CSV, Excel or PDF');
  // The curly apostrophe, the quote and the line break each become one underscore.
  const { headers } = downloadReply(reportFile(report, 'csv', 'Ng’ombe"\n'));
  expect(headers.get('content-disposition')).toBe('attachment; filename="Ng_ombe__.csv"');
});
