import { formatDateTime } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import type { ReportSection } from '#documents/reports/report.ts';
import { toast } from '#ui/toast.tsx';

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
  try {
    const { saveReportWorkbook } = await import('#documents/reports/report-workbook.ts');
    await saveReportWorkbook(
      `Vexla_Coffee_${prefix}`,
      `Vexla Coffee ${title}`,
      summary,
      sections,
      `VEXLA COFFEE — ${title}`,
    );
  } catch (error) {
    toast(
      lang('Could not export Excel: ', 'Imeshindwa ku-export Excel: ') + (error instanceof Error ? error.message : ''),
      'error',
    );
  }
}
