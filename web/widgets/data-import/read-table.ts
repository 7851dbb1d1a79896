import { numberedCsv } from '#contract/files/csv.ts';
import { MEGABYTE } from '#core/files/file-size.ts';
import { loadSpreadsheetLibrary, readWorkbook, type TableRow } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { fail, succeed, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';

const MOST_IMPORT_ROWS = 20_000;
const MOST_MEGABYTES = 20;

/** A zip archive, a compound file, or the markup that some systems export as .xls. */
const WORKBOOK_START = /^(PK|\xD0\xCF|(\xEF\xBB\xBF)?\s*<)/;

/** Beside the rows, in our own templates. */
const GUIDE_SHEETS = ['Instructions', 'Help', 'Locations'];

type Table = TableRow[];

const unreadableFile = () => fail(lang('Could not read that file.', 'Imeshindwa kusoma faili hilo.'));

export function isWorkbookName(fileName: string): boolean {
  return /\.xlsx?$/i.test(fileName);
}

function decodeText(bytes: ArrayBuffer): string {
  const [first, second] = new Uint8Array(bytes);
  // A spreadsheet's "Unicode text" export is UTF-16.
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    // Excel on Windows saves its plain "CSV" in the Western code page.
    return new TextDecoder('windows-1252').decode(bytes);
  }
}

function isBinary(text: string): boolean {
  return text.startsWith('%PDF') || text.includes('\0');
}

function textTable(bytes: ArrayBuffer): Result<Table> {
  const text = decodeText(bytes);
  if (isBinary(text)) return unreadableFile();
  const rows = numberedCsv(text);
  return rows.length > 0 ? succeed(rows) : fail(lang('That file is empty.', 'Faili hilo ni tupu.'));
}

/** What lies on another sheet must not be missing without a word, also where this one cannot be used. */
function tellUnread(sheet: string, otherSheets: readonly string[]): void {
  const unread = otherSheets.filter((name) => !GUIDE_SHEETS.includes(name)).map((name) => `“${name}”`);
  if (unread.length === 0) return;
  toast(
    lang(
      `Only the sheet “${sheet}” was read. Not read: ${unread.join(', ')}.`,
      `Imesomwa laha ya “${sheet}” pekee. Hazikusomwa: ${unread.join(', ')}.`,
    ),
    'warning',
    { duration: 10_000 },
  );
}

async function workbookTable(bytes: ArrayBuffer, preferredSheets: readonly string[]): Promise<Result<Table>> {
  const unreadable = lang('Could not read that spreadsheet.', 'Imeshindwa kusoma faili hilo.');
  // The library reads anything it does not recognise as text, so the container is checked first.
  const start = String.fromCharCode(...new Uint8Array(bytes.slice(0, 16)));
  if (!WORKBOOK_START.test(start)) return fail(unreadable);

  if (!(await loadSpreadsheetLibrary().catch(() => undefined))) {
    return fail(
      lang(
        'Could not load the Excel reader. Check your connection, or use a CSV file.',
        'Imeshindwa kupakia kisomaji cha Excel. Angalia mtandao, au tumia faili la CSV.',
      ),
    );
  }
  try {
    const { sheet, rows, otherSheets } = await readWorkbook(bytes, preferredSheets);
    tellUnread(sheet, otherSheets);
    return rows.length > 0 ? succeed(rows) : fail(lang('That sheet is empty.', 'Laha hiyo ni tupu.'));
  } catch (error) {
    if (!/password|encrypt/i.test(String(error))) return fail(unreadable);
    return fail(
      lang(
        'That spreadsheet is protected by a password. Remove it and try again.',
        'Faili hilo limefungwa kwa nenosiri. Ondoa nenosiri kisha ujaribu tena.',
      ),
    );
  }
}

/** The rows of a workbook or CSV file, header first and without blank ones, or words for what is wrong. */
export async function readTable(file: File, preferredSheets: readonly string[] = []): Promise<Result<Table>> {
  const most = MOST_IMPORT_ROWS.toLocaleString('en-US');
  const tooLarge = fail(
    lang(
      `That file is too large. Import at most ${most} rows and ${MOST_MEGABYTES} MB at a time.`,
      `Faili hilo ni kubwa mno. Ingiza hadi mistari ${most} na MB ${MOST_MEGABYTES} kwa mara moja.`,
    ),
  );
  if (file.size > MOST_MEGABYTES * MEGABYTE) return tooLarge;
  const bytes = await file.arrayBuffer().catch(() => undefined);
  if (!bytes) return unreadableFile();

  const isWorkbook = isWorkbookName(file.name) && bytes.byteLength > 0;
  const table = isWorkbook ? await workbookTable(bytes, preferredSheets) : textTable(bytes);
  return table.ok && table.data.length - 1 > MOST_IMPORT_ROWS ? tooLarge : table;
}
