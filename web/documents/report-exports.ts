import { lang } from '#core/language.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { type DocumentWindow, openDocumentWindow, presentHtmlInWindow } from './output/document-window.ts';
import { printWhenReady } from './output/print-when-ready.ts';
import type { ManagementOptions } from './reports/branded-report.tsx';
import { loadReportBrand } from './reports/report-brand.ts';
import type { ManagementData, ReportCell, ReportSection } from './reports/report.ts';

/** Saves a workbook of a summary sheet and one sheet for each section, named after the stem and today. */
export async function exportExcel(
  stem: string,
  title: string,
  summaryRows: ReportCell[][],
  sections: ReportSection[],
): Promise<void> {
  const { saveReportWorkbook } = await import('./reports/report-workbook.ts');
  await saveReportWorkbook(stem, title, summaryRows, sections);
}

/**
 * Shows figures and tables on the company's letterhead. Call it inside the click, with a promise of
 * the data when that must be loaded first. When that promise rejects, so does this, with the window closed.
 */
export async function openManagementReport(
  options: ManagementOptions,
  data: ManagementData | Promise<ManagementData>,
  period: string,
  { print = false } = {},
): Promise<DocumentWindow | null> {
  const target = openDocumentWindow();
  // Some pop-up blockers grant a window and close it at once.
  if (target.closed) {
    await vxAlert(lang('Allow pop-ups to open the report', 'Ruhusu pop-ups kufungua ripoti'));
    return null;
  }
  try {
    const [{ managementPageHtml }, brand, content] = await Promise.all([
      import('./reports/branded-report.tsx'),
      loadReportBrand(),
      data,
    ]);
    const html = await managementPageHtml({ ...options, ...content, brand, period });
    presentHtmlInWindow(target, html, () => (print ? void printWhenReady(target) : target.focus()));
    return target;
  } catch (error) {
    target.close();
    throw error;
  }
}
