/*
 * Holds the stores for reports and their schedules, and turns a stored report into a file. Both
 * ways out, a download reply and bare PDF bytes, first check that the format can be had. They then
 * prefer the file that the firm supplied and otherwise compose the paper from the report's texts.
 */
import type { EngagementReport, ReportSchedule } from '#contract/attorneys/client-reports/engagement-report.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readStoredFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { downloadReply } from '#server/platform/reports/table-report.ts';
import { defineFirmRecords } from '../firm-records.ts';
import { FILE_TYPES, letterheadOf, type PaperFormat, paperReply, pdfBytes } from '../papers.ts';
import { reportPassages, wordsOf } from './report-words.ts';

export interface StoredReport extends EngagementReport {
  /** The cases that it tells of: it is hidden from whoever is walled off from one. */
  matterIds: string[];
  /** Files that the firm supplied, by their names in the file store. They stand in for the written ones. */
  files?: Partial<Record<PaperFormat, string>>;
}

export const engagementReports = defineFirmRecords<StoredReport, 'reportId'>(
  'engagement report',
  'reportId',
  'clientId',
);
export const reportSchedules = defineFirmRecords<ReportSchedule, 'scheduleId'>('report schedule', 'scheduleId');

/**
 * Has no extension, so each caller adds its own. The report's id stands in when there is no
 * reference.
 */
export const reportFileName = (report: StoredReport) =>
  `legal-service-report-${report.v2?.reference ?? report.reportId}`;

/**
 * Only attached reports can fail here, because a generated one can be written in either format on
 * demand. An attached report that has just a Word file passes for Word and is refused with a 409
 * for PDF.
 */
export function requireFormat({ source, files }: StoredReport, format: PaperFormat): void {
  if (source === 'attached' && !files?.[format])
    refuse(409, 'report_format_missing', [
      `Upload this report as a ${format === 'pdf' ? 'PDF' : 'Word'} file first.`,
      `Pakia kwanza ripoti hii kama faili la ${format === 'pdf' ? 'PDF' : 'Word'}.`,
    ]);
}

/**
 * Every language but 'sw' becomes 'en', the same rule as in wordsOf, so the paper's language
 * agrees with its title and headings.
 */
const reportPaper = (context: TenantContext, report: StoredReport) => ({
  fileName: reportFileName(report),
  language: report.language === 'sw' ? ('sw' as const) : ('en' as const),
  letterhead: letterheadOf(context),
  title: wordsOf(report.language).title,
  passages: reportPassages(report),
});

export function reportFileReply(context: TenantContext, report: StoredReport, format: PaperFormat): Response {
  requireFormat(report, format);
  const fileName = reportFileName(report);
  // A supplied file goes out byte for byte, with no letterhead or passages added. Only its name is
  // changed, to the report's file name.
  const supplied = report.files?.[format];
  if (supplied) {
    const bytes = Buffer.from(readStoredFile(context, supplied));
    return downloadReply({ name: `${fileName}.${format}`, type: FILE_TYPES[format], bytes });
  }
  return paperReply(reportPaper(context, report), format);
}

export function reportPdf(context: TenantContext, report: StoredReport): Uint8Array {
  requireFormat(report, 'pdf');
  // The same preference as in reportFileReply, but the result is bytes and not a reply.
  return report.files?.pdf ? readStoredFile(context, report.files.pdf) : pdfBytes(reportPaper(context, report));
}
