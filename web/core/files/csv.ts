import { CSV_MEDIA_TYPE, writeCsv, type CsvCell, type CsvDialect } from '#contract/files/csv.ts';
import { saveFile } from './save-file.ts';

/** Writes the rows, header first, and saves them. The reader and writer are in `#contract/files/csv.ts`. */
export function saveCsv(fileName: string, rows: readonly (readonly CsvCell[])[], dialect?: CsvDialect) {
  return saveFile(new Blob([writeCsv(rows, dialect)], { type: CSV_MEDIA_TYPE }), fileName);
}
