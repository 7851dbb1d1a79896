/*
 * Turns report data into files, saves them and tells the user the outcome in a toast. The workbook
 * and CSV functions first build a blob, then both end in deliverFile, which handles saving and its
 * errors. Building a workbook can fail separately and has its own message.
 */
import { CSV_MEDIA_TYPE, type CsvCell, writeCsv } from '#contract/files/csv.ts';
import type { Sheet } from '#contract/files/workbook.ts';
import { dotted } from '#core/dotted.ts';
import { saveFile } from '#core/files/save-file.ts';
import { loadSpreadsheetLibrary, writeWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { EVENT_WORDS } from '../words.ts';

/**
 * Matches the exact error message, because trying again cannot help on an app without file access.
 * Whatever else was thrown gets the general advice to retry.
 */
function saveFailure(error: unknown): string {
  return error instanceof Error && error.message === 'filesystem_unavailable'
    ? lang(
        'This app version cannot save files. Update the app, then try again.',
        'Toleo hili la app haliwezi kuhifadhi faili. Sasisha app kisha ujaribu tena.',
      )
    : lang('Could not save the file. Please try again.', 'Imeshindikana kuhifadhi faili. Jaribu tena.');
}

/** Saves a file and says how that went, only once it is written. */
export async function deliverFile(blob: Blob, fileName: string, message = EVENT_WORDS.saved()): Promise<void> {
  try {
    // A canceled save is neither success nor failure, so it ends without a toast.
    const { savePath, canceled } = await saveFile(blob, fileName);
    if (!canceled) toast(dotted(message, savePath));
  } catch (error) {
    toast(saveFailure(error), 'error');
  }
}

/**
 * Settles to true or false and does not reject: a library that fails to load counts as false.
 * Asking also starts the load.
 */
export const canWriteWorkbooks = () => loadSpreadsheetLibrary().then(Boolean, () => false);

export async function deliverWorkbook(fileName: string, sheets: readonly Sheet[], message?: string): Promise<void> {
  // The failure becomes undefined here, so a build error is told apart from a save error and
  // deliverFile is not called without a blob.
  const workbook = await writeWorkbook(sheets).catch(() => undefined);
  if (workbook) await deliverFile(workbook, fileName, message);
  else toast(lang('Could not build the Excel file.', 'Imeshindikana kutengeneza faili la Excel.'), 'error');
}

export function deliverCsv(fileName: string, rows: readonly (readonly CsvCell[])[]): Promise<void> {
  return deliverFile(new Blob([writeCsv(rows, { lineEnd: '\n' })], { type: CSV_MEDIA_TYPE }), fileName);
}
