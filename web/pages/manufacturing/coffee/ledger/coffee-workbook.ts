/*
 * Builds the summary rows of a coffee workbook and passes them on with the sections to
 * saveModeWorkbook. Without a period the Period row is left out, so the summary has two rows
 * instead of three.
 */
import { formatDateTime } from '#core/time/dates.ts';
import type { ReportSection } from '#documents/reports/report.ts';
import { saveModeWorkbook } from '../../reports/mode-workbook.ts';

/** Saved as `Vexla_Coffee_`, the prefix and today's date. */
export async function saveCoffeeWorkbook(
  prefix: string,
  title: string,
  sections: ReportSection[],
  period?: string,
): Promise<void> {
  const summary = [
    ['Report', title],
    ...(period ? [['Period', period]] : []),
    ['Generated', formatDateTime(new Date())],
  ];
  await saveModeWorkbook(
    `Vexla_Coffee_${prefix}`,
    `Vexla Coffee ${title}`,
    summary,
    sections,
    `VEXLA COFFEE — ${title}`,
  );
}
