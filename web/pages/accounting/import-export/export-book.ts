import type { DocumentType } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import type { CsvCell } from '#contract/files/csv.ts';
import { counted } from '#contract/wording.ts';
import { saveCsv } from '#core/files/csv.ts';
import { saveWorkbook } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { customers } from '../customers/customer-book.ts';
import { fetchTypes } from '../documents/document-requests.ts';
import { bookOf, type BookKey } from './books.ts';
import { documentTable, partyTable } from './export-rows.ts';

const NARROWEST_COLUMN = 14;

async function loadTable(key: BookKey): Promise<Result<CsvCell[][]>> {
  const { columns, documentType } = bookOf(key);
  if (documentType) {
    const types: DocumentType[] = documentType === 'estimate' ? ['estimate', 'quotation'] : [documentType];
    return mapResult(await fetchTypes(types, EVERY_BRANCH), (documents) => documentTable(columns, documents));
  }
  if (key === 'customers') return mapResult(await customers.load(), (all) => partyTable(columns, all, 'Customer ID'));
  return mapResult(await suppliers.load(), (all) => partyTable(columns, all, 'Vendor ID'));
}

function saveAsWorkbook(fileName: string, sheetName: string | undefined, rows: CsvCell[][]) {
  const columnWidths = rows[0]?.map((label) => Math.max(String(label).length + 2, NARROWEST_COLUMN));
  return saveWorkbook(fileName, [{ name: sheetName ?? 'Data', rows, columnWidths, frozenHeader: true }]).catch(() => {
    toast(
      lang('Could not load the Excel writer. Use CSV.', 'Imeshindwa kupakia kiandishi cha Excel. Tumia CSV.'),
      'error',
    );
    return { canceled: true };
  });
}

/** Every record of the book, in columns that can be imported again. */
export async function exportBook(key: BookKey, format: 'xlsx' | 'csv'): Promise<void> {
  const table = await loadTable(key);
  if (!table.ok) return toast(failureText(table), 'error');
  const count = table.data.length - 1;
  if (count === 0) return toast(lang('Nothing to export yet.', 'Bado hakuna cha kuhamisha.'), 'error');

  const fileName = `vexla-${key}-${today()}.${format}`;
  const { canceled } = await (format === 'csv'
    ? saveCsv(fileName, table.data)
    : saveAsWorkbook(fileName, bookOf(key).sheetName, table.data));
  if (!canceled) toast(lang(`Exported ${counted(count, 'row')}.`, `Mistari ${count} imehamishwa.`));
}
