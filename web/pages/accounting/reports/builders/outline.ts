import type { StatementRow } from '#contract/ledger/statement-rows.ts';
import type { Report, ReportCell } from '#documents/reports/report.ts';

export interface OutlineRow {
  cells: ReportCell[];
  kind?: StatementRow['kind'];
}

export const rowsOf = (rows: OutlineRow[]) => ({
  rows: rows.map((row) => row.cells),
  rowKinds: rows.map((row) => row.kind),
});

/** A table whose rows stand under headings and above totals. */
export function outline(headers: string[], rows: OutlineRow[]): Report {
  return { headers, ...rowsOf(rows) };
}
