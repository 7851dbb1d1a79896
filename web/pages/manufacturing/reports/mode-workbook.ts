import { lang } from '#core/language.ts';
import type { saveReportWorkbook } from '#documents/reports/report-workbook.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** Saves a workbook under a mode's own name and heading, and says so when that fails. */
export async function saveModeWorkbook(...workbook: Parameters<typeof saveReportWorkbook>): Promise<void> {
  try {
    await (await import('#documents/reports/report-workbook.ts')).saveReportWorkbook(...workbook);
  } catch (error) {
    const reason = error instanceof Error ? error.message : '';
    toast(lang('Could not export Excel: ', 'Imeshindwa ku-export Excel: ') + reason, 'error');
  }
}
