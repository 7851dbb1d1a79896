/*
 * Unpacks a finished workbook and zips it again, adding further rows to chosen sheets on the way.
 * Sheets pass first, because `writeSheet` leaves each one's last row number in `lastRows`, and the
 * filter ranges in `xl/workbook.xml` are corrected from it. Each entry is ended before the next
 * one starts, and the zipped pieces gather in `chunks` until they become one Blob.
 */
import { strFromU8, strToU8, unzipSync, Zip, ZipDeflate } from 'fflate';
import type { CsvCell } from '#contract/files/csv.ts';
import { WORKBOOK_MEDIA_TYPE } from '#contract/files/workbook.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';

type Rows = readonly (readonly CsvCell[])[];

const MOST_ROWS = 1_048_576;
const END_OF_ROWS = '</sheetData>';
/** What a workbook cannot hold. */
// oxlint-disable-next-line no-control-regex -- those are what it looks for
const UNPRINTABLE = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]/g;

/**
 * Letters have no zero, hence `rest - 1`: 25 is Z, and 26 gives rest 1, so `columnName(0)` and
 * then A, which is AA.
 */
function columnName(column: number): string {
  const rest = Math.floor(column / 26);
  return (rest > 0 ? columnName(rest - 1) : '') + String.fromCharCode(65 + (column % 26));
}

function writeCell(cell: CsvCell, place: string): string {
  // An empty cell can be left out, since each written cell states its own place.
  if (cell === '' || cell === null || cell === undefined) return '';
  if (typeof cell === 'number' && Number.isFinite(cell)) return `<c r="${place}"><v>${cell}</v></c>`;
  const text = escapeHtml(String(cell).replaceAll(UNPRINTABLE, ''));
  return `<c r="${place}" t="inlineStr"><is><t xml:space="preserve">${text}</t></is></c>`;
}

const isSheet = (name: string) => name.startsWith('xl/worksheets/');

/**
 * Writes further rows into a finished workbook, some at a time, so that the page answers meanwhile: the library makes a
 * long sheet in one go. `further` has them by the sheet's place, from 0. Rejects when they do not fit.
 */
export async function withFurtherRows(
  workbook: ArrayBuffer,
  further: ReadonlyMap<number, AsyncIterable<Rows>>,
): Promise<Blob> {
  const chunks: Uint8Array<ArrayBuffer>[] = [];
  const zip = new Zip((error, chunk) => {
    if (error) throw error;
    chunks.push(Uint8Array.from(chunk));
  });
  const start = (name: string) => {
    const file = new ZipDeflate(name, { level: 3 });
    zip.add(file);
    return file;
  };
  const lastRows = new Map<number, number>();
  // Without a last row the markup stays as it is. In `$1500$2` the pattern has just two groups, so
  // this reads as `$1` followed by 500.
  const withLastRow = (markup: string, end: RegExp, last = 0) =>
    last > 0 ? markup.replace(end, `$1${last}$2`) : markup;

  async function writeSheet(name: string, markup: string, place: number, rowsToAdd: AsyncIterable<Rows>) {
    const file = start(name);
    const [before = '', after = ''] = markup.split(END_OF_ROWS);
    // The greedy `.*` runs to the last row there is, so numbering goes on from it, or from 0 in a
    // sheet without rows.
    let row = Number(/.*<row r="(\d+)"/s.exec(before)?.[1] ?? 0);
    // The size that it states would be too small by now.
    file.push(strToU8(before.replace(/<dimension [^>]*\/>/, '')));
    for await (const rows of rowsToAdd) {
      // Checked before any row of the batch is written.
      if (row + rows.length > MOST_ROWS)
        throw new Error(
          lang(
            'Excel holds no more than 1,048,576 rows. Choose a shorter period, or CSV.',
            'Excel haibebi zaidi ya mistari 1,048,576. Chagua kipindi kifupi zaidi, au CSV.',
          ),
        );
      const written = rows.map((cells) => {
        row += 1;
        const line = cells.map((cell, column) => writeCell(cell, columnName(column) + row));
        return `<row r="${row}">${line.join('')}</row>`;
      });
      file.push(strToU8(written.join('')));
    }
    lastRows.set(place, row);
    // The split took the closing tag out, so it is put back here. With 500 rows, a filter over
    // A1:F2 becomes A1:F500.
    file.push(strToU8(END_OF_ROWS + withLastRow(after, /(<autoFilter ref="A1:[A-Z]+)\d+(")/, row)), true);
  }

  const files = Object.entries(unzipSync(new Uint8Array(workbook)));
  // What tells the size of the sheets comes after them.
  for (const [name, content] of files.toSorted(
    ([first], [second]) => Number(isSheet(second)) - Number(isSheet(first)),
  )) {
    // Files count sheets from 1 and `further` from 0: sheet1.xml is place 0.
    const place = Number(/sheet(\d+)\.xml$/.exec(name)?.[1] ?? 0) - 1;
    const rowsToAdd = isSheet(name) ? further.get(place) : undefined;
    if (rowsToAdd) await writeSheet(name, strFromU8(content), place, rowsToAdd);
    else if (name === 'xl/workbook.xml') {
      // `localSheetId` counts from 0 too, so it fits the keys of `lastRows`. Only the number after
      // the last `$` changes: `$A$1:$F$2` becomes `$A$1:$F$500`.
      const filterOf = /(<definedName [^>]*localSheetId="(\d+)"[^>]*>[^<]*\$)\d+(<\/definedName>)/g;
      const markup = strFromU8(content).replaceAll(filterOf, (whole, head: string, sheet: string, end: string) =>
        lastRows.has(Number(sheet)) ? `${head}${lastRows.get(Number(sheet))}${end}` : whole,
      );
      start(name).push(strToU8(markup), true);
    } else start(name).push(content, true);
  }
  zip.end();
  return new Blob(chunks, { type: WORKBOOK_MEDIA_TYPE });
}
