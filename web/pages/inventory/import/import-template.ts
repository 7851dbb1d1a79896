/*
 * Saves an items sheet with headers for the member to fill in, together with a list of locations
 * and help for the columns, all built from IMPORT_COLUMNS and the given locations.
 */
import { saveCsv } from '#core/files/csv.ts';
import { saveWorkbook } from '#core/files/workbook.ts';
import type { StockLocation } from '../locations/location-rules.ts';
import { IMPORT_COLUMNS } from './import-columns.ts';

/** A workbook, or the bare headers as CSV when the workbook library cannot be loaded. */
export function downloadTemplate(locations: readonly StockLocation[]) {
  const columns = Object.values(IMPORT_COLUMNS);
  const headers = columns.map(({ label }) => label);
  // The fallback follows a rejection of saveWorkbook and holds the headers alone, without
  // Locations or Help.
  return saveWorkbook('items-import-template.xlsx', [
    { name: 'Items', rows: [headers] },
    { name: 'Locations', rows: [['Location', 'Type'], ...locations.map(({ label, kind }) => [label, kind])] },
    { name: 'Help', rows: [['Column', 'What to write'], ...columns.map(({ label, hint }) => [label, hint])] },
  ]).catch(() => saveCsv('items-import-template.csv', [headers]));
}
