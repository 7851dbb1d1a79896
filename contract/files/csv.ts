export type CsvCell = string | number | boolean | null | undefined;

export const CSV_MEDIA_TYPE = 'text/csv;charset=utf-8';

const BYTE_ORDER_MARK = '\uFEFF';
const DELIMITERS = [',', ';', '\t', '|'];

const DIALECTS = {
  /** What a spreadsheet opens with its accents intact: byte order mark, CR LF, minimal quoting. */
  spreadsheet: { prefix: BYTE_ORDER_MARK, lineEnd: '\r\n', quoteAll: false },
  /** No mark, LF, minimal quoting. */
  plain: { prefix: '', lineEnd: '\n', quoteAll: false },
  /** No mark, LF, every cell quoted. */
  quoted: { prefix: '', lineEnd: '\n', quoteAll: true },
};

/** A dialect by name, or the spreadsheet dialect with some of its traits changed. */
export type CsvDialect = keyof typeof DIALECTS | Partial<typeof DIALECTS.spreadsheet>;

const FORMULA_START = /^'*[=+\-@\t\r]/;
const PLAIN_NUMBER = /^-?[\d,]*\.?\d+%?$/;

/** Puts an apostrophe before text that a spreadsheet would run. "-1,500.00" stays a number. */
function guardFormula(text: string): string {
  return FORMULA_START.test(text) && !PLAIN_NUMBER.test(text) ? `'${text}` : text;
}

function unguardFormula(text: string): string {
  return text.startsWith("'") && FORMULA_START.test(text) ? text.slice(1) : text;
}

function writeCell(cell: CsvCell, quoteAll: boolean): string {
  const text = typeof cell === 'string' ? guardFormula(cell) : String(cell ?? '');
  // A semicolon separates cells in many regional spreadsheet settings.
  return quoteAll || /[",;\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function writeCsv(rows: readonly (readonly CsvCell[])[], dialect: CsvDialect = 'spreadsheet'): string {
  const { prefix, lineEnd, quoteAll } =
    typeof dialect === 'string' ? DIALECTS[dialect] : { ...DIALECTS.spreadsheet, ...dialect };
  const lines = rows.map((row) => row.map((cell) => writeCell(cell, quoteAll)).join(','));
  return prefix + lines.join(lineEnd);
}

/** The candidate that occurs most often outside quotes on the first line that holds something. */
function detectDelimiter(text: string): string {
  const firstLine = /^.*\S.*$/m.exec(text)?.[0] ?? '';
  const unquoted = firstLine.replace(/"[^"]*("|$)/g, '');
  const count = (delimiter: string) => unquoted.split(delimiter).length;
  return DELIMITERS.reduce((best, next) => (count(next) > count(best) ? next : best));
}

/** Reads from just after an opening quote to just after its closing one. */
function readQuoted(text: string, start: number): { content: string; end: number } {
  let close = text.indexOf('"', start);
  while (close !== -1 && text[close + 1] === '"') close = text.indexOf('"', close + 2);
  if (close === -1) close = text.length;
  return { content: text.slice(start, close).replaceAll('""', '"'), end: close + 1 };
}

export interface SheetRow<Cell> {
  /** As a spreadsheet counts it: from 1, with the blank rows. */
  row: number;
  cells: Cell[];
}

/**
 * Splits CSV text into rows, without the blank ones. A quote opens a quoted section only at the
 * start of a cell, so `Pipe 3" steel` is ordinary text.
 */
export function numberedCsv(source: string, delimiter?: string): SheetRow<string>[] {
  const text = source.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n');
  const separator = delimiter ?? detectDelimiter(text);
  const rows: SheetRow<string>[] = [];
  let cells: string[] = [];
  let row = 1;
  let position = 0;

  while (position <= text.length) {
    const quoted = text[position] === '"' ? readQuoted(text, position + 1) : { content: '', end: position };
    let end = quoted.end;
    while (end < text.length && text[end] !== separator && text[end] !== '\n') end += 1;
    cells.push(unguardFormula(quoted.content + text.slice(quoted.end, end)));
    if (text[end] !== separator) {
      if (cells.some((cell) => cell.trim())) rows.push({ row, cells });
      cells = [];
      row += 1;
    }
    position = end + 1;
  }
  return rows;
}

export function parseCsv(source: string, delimiter?: string): string[][] {
  return numberedCsv(source, delimiter).map(({ cells }) => cells);
}
