/*
 * Builds the spreadsheet that a person fills in before an import. `templateOf` turns an import's
 * description into a template, supplying default wording and numbered instructions.
 * `downloadTemplate` lays out a heading row and the sample rows from it. A CSV holds those rows
 * alone, while a workbook gains a second sheet with the instructions and a table of the columns.
 */
import { saveCsv } from '#core/files/csv.ts';
import { loadSpreadsheetLibrary, saveWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import type { ImportColumn, ImportDescription } from './import-spec.ts';

export interface Template extends Pick<ImportDescription, 'columns' | 'sampleRows'> {
  /** Without its ending. */
  fileName: string;
  sheetName: string;
  heading: string;
  instructions: string[];
  hintHeading: string;
  leastWidth: (column: ImportColumn) => number;
  instructionWidths: number[];
}

export function templateOf(spec: ImportDescription): Template {
  const { columns, sampleRows, groupBy, sheetName = 'Data' } = spec;
  const instructions = [
    lang(
      `1. Fill in the "${sheetName}" sheet. Do not rename its columns.`,
      `1. Jaza laha ya "${sheetName}". Usibadilishe majina ya safu zake.`,
    ),
    lang(
      '2. Columns marked Required must have a value in every row.',
      '2. Safu za lazima ziwe na thamani katika kila mstari.',
    ),
    lang(
      '3. Leave a cell blank when you do not know it — a blank is recorded as "not set", never as zero.',
      '3. Acha kisanduku wazi usipojua thamani yake — kilicho wazi huhifadhiwa kama "haijawekwa", si sifuri.',
    ),
  ];
  // `groupBy` holds a column's key, but the reader knows only its label. A key that matches no
  // column is shown as it is.
  if (groupBy) {
    const label = columns.find(({ key }) => key === groupBy)?.label ?? groupBy;
    instructions.push(
      lang(
        `4. One row per LINE. Rows sharing the same "${label}" become one document with several lines.`,
        `4. Mstari mmoja kwa kila KIPENGELE. Mistari yenye "${label}" moja huwa hati moja yenye vipengele kadhaa.`,
      ),
    );
  }
  return {
    columns,
    sampleRows,
    sheetName,
    instructions,
    fileName: spec.templateName ?? `vexla-${spec.key}-import-template`,
    heading: spec.title ?? lang('Vexla import', 'Uingizaji wa Vexla'),
    hintHeading: lang('What it means', 'Maana yake'),
    // A column without a type counts as text and gets 20; the other types get 14.
    leastWidth: ({ type = 'text' }) => (type === 'text' ? 20 : 14),
    instructionWidths: [22, 10, 70],
  };
}

function instructionRows({ heading, instructions, hintHeading, columns }: Template): string[][] {
  return [
    [heading],
    [],
    ...instructions.map((line) => [line]),
    [],
    [lang('Column', 'Safu'), lang('Required', 'Lazima'), hintHeading],
    ...columns.map(({ label, required, hint = '' }) => [label, required ? WORDS.yes() : WORDS.no(), hint]),
  ];
}

export async function downloadTemplate(template: Template, format: 'xlsx' | 'csv'): Promise<unknown> {
  const { columns, sampleRows = [], fileName } = template;
  // Cells follow the order of `columns`, not that of the sample's own keys. A missing value
  // becomes an empty text, so that later cells stay under their headings.
  const rows = [
    columns.map(({ label }) => label),
    ...sampleRows.map((row) => columns.map(({ key }) => row[key] ?? '')),
  ];
  if (format === 'csv') return saveCsv(`${fileName}.csv`, rows);

  // A failed load is turned into undefined, so a rejection and an empty answer both end in the
  // message that points to the CSV.
  if (!(await loadSpreadsheetLibrary().catch(() => undefined))) {
    return vxAlert(
      lang(
        'Could not load the Excel writer. Use the CSV template instead.',
        'Imeshindwa kupakia kiandikaji cha Excel. Tumia kiolezo cha CSV.',
      ),
    );
  }
  // A long label widens its column: 25 characters in a text column give 27, while 8 characters in
  // a number column give 10 and so fall back to 14.
  const columnWidths = columns.map((column) => Math.max(column.label.length + 2, template.leastWidth(column)));
  return saveWorkbook(`${fileName}.xlsx`, [
    { name: template.sheetName, rows, columnWidths },
    { name: 'Instructions', rows: instructionRows(template), columnWidths: template.instructionWidths },
  ]);
}
