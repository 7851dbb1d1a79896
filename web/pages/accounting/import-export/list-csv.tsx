import { Download } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import type { CsvCell } from '#contract/files/csv.ts';
import { counted } from '#contract/wording.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { failureText, type Result, succeed } from '#core/requests/request.ts';
import { companyName } from '#core/session/session-store.ts';
import { branchOnPaper } from '#features/branch-select.tsx';
import { canViewReports } from '#features/report-access.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Column } from '#ui/table/columns.tsx';

async function exportDataCSV(title: string, headers: string[], rows: CsvCell[][], fileName: string): Promise<void> {
  const branch = branchOnPaper();
  const heading = [
    [title],
    [lang('Entity', 'Kampuni'), companyName()],
    ...(branch ? [[WORDS.branch(), branch]] : []),
    [lang('Generated', 'Imetolewa'), new Date().toISOString()],
    [lang('Total Records', 'Jumla ya Rekodi'), rows.length],
    [],
  ];
  const body = rows.length > 0 ? rows : [[lang('No data', 'Hakuna data')]];
  const { canceled } = await saveCsv(`${fileName}-${today()}.csv`, [...heading, headers, ...body], 'plain');
  if (!canceled) toast(lang(`Exported ${counted(rows.length, 'row')}`, `Mistari ${rows.length} imehamishwa`));
}

/** A date is sorted by its ISO form, and written as the list shows it. */
function csvCell<Row>(column: Column<Row>, row: Row, index: number): CsvCell {
  const value = column.value?.(row);
  const shown = value && typeof value === 'string' ? column.cell(row, index) : value;
  return typeof shown === 'string' ? shown : value;
}

interface CsvButtonProps<Row> {
  title: string;
  fileName: string;
  columns: Column<Row>[];
  /** All that pass the list's search and filters, not only the page in view. A long list reads them first. */
  rows: readonly Row[] | (() => Promise<Result<readonly Row[]>>);
  /** While they are not all there. */
  disabled?: boolean;
}

export function CsvButton<Row>({ title, fileName, columns, rows, disabled }: CsvButtonProps<Row>) {
  if (!canViewReports('finance')) return null;

  async function save() {
    const read = typeof rows === 'function' ? await rows() : succeed(rows);
    if (!read.ok) return toast(failureText(read), 'error');
    const headers = columns.map((column) => column.header);
    const cells = read.data.map((row, index) => columns.map((column) => csvCell(column, row, index)));
    await exportDataCSV(title, headers, cells, fileName);
  }

  return (
    <Button size="small" icon={Download} disabled={disabled} onClick={save}>
      CSV
    </Button>
  );
}
