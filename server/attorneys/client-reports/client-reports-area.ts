/*
 * Serves the engagement reports of the firm's clients, from drafting or uploading through editing
 * and publishing to delivery and download. Each route for a single report finds it through
 * `named`, which sees only reports whose matters are all in the member's sight, so a hidden report
 * is answered like one that does not exist. The file contents are stored apart from the record,
 * whose `files` holds one name for each format. Whatever replaces or removes a file must therefore
 * change both, and needs the names from the record before they are overwritten.
 */
import * as v from 'valibot';
import type { LibraryFilters } from '#contract/attorneys/client-reports/client-report-requests.ts';
import {
  type ClientReceipts,
  isOnPortal,
  PERIOD_PRESETS,
  REPORT_TEXTS,
  type ReportSections,
} from '#contract/attorneys/client-reports/engagement-report.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { optionalText, requiredName, trimmedText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { removeFile, storeFile } from '#server/platform/files.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing, type Where } from '#server/platform/store/collection.ts';
import { inSight } from '../case-access.ts';
import { fileBytes } from '../file-bytes.ts';
import { clients, FIRM_AREA } from '../firm-records.ts';
import { deliverReport, deliveryInput } from './deliver-report.ts';
import { engagementReports, reportFileReply, type StoredReport } from './report-records.ts';
import { draftReport } from './write-report.ts';

/**
 * Both fields are required when a file is attached to an existing report; `orderInput` takes them
 * over as optional.
 */
const fileInput = v.object({ fileName: requiredName(), fileData: v.string() });

/**
 * The file fields matter only in the mode `attach`. A missing mode is treated like `generate`.
 */
const orderInput = v.object({
  ...v.partial(fileInput).entries,
  mode: v.optional(v.picklist(['generate', 'attach'])),
  period: v.object({
    preset: v.picklist(PERIOD_PRESETS),
    asOf: optionalText,
    startAt: optionalText,
    endAt: optionalText,
  }),
  language: v.picklist(['en', 'sw']),
  polish: v.optional(v.boolean()),
  includeInternal: v.optional(v.boolean()),
});

/**
 * Each text may be left out, and `saveTexts` then keeps the stored one. Names outside
 * `REPORT_TEXTS` are dropped by the validation, so they never reach the record.
 */
const textsInput = v.object({
  sections: v.object(v.entriesFromList(REPORT_TEXTS, v.optional(v.pipe(v.string(), v.maxLength(200_000))))),
});

/**
 * One matter out of sight is enough to hide the whole report, since it tells of all its matters
 * together. The order is newest first, and `receiptsOf` relies on that.
 */
function visibleReports(context: TenantContext, where: Where<StoredReport> = {}) {
  const isSeen = inSight(context);
  return engagementReports
    .list(context, where, { descending: true })
    .filter(({ matterIds }) => matterIds.every((matterId) => isSeen({ matterId })));
}

/**
 * The route's parameters hold just `reportId`, so they serve directly as the filter.
 */
const named = (context: TenantContext & { params: { reportId: string } }) =>
  visibleReports(context, context.params)[0] ?? refuseAsMissing('engagement report');

/**
 * A filter that is missing or empty lets every report through. The search ignores case and looks
 * in one joined text that holds the start of the period twice, as stored and with the day first,
 * so a member can type either form.
 */
function passes(report: StoredReport, { q = '', status, category, source }: LibraryFilters): boolean {
  const { clientDisplayName, period, v2, categoryRollups = [] } = report;
  const words = [clientDisplayName, v2?.reference, period?.preset, period?.startAt, formatDayFirst(period?.startAt)];
  return (
    (!status || report.status === status) &&
    (!source || report.source === source) &&
    (!category || categoryRollups.some((rollup) => rollup.category === category)) &&
    words.join(' ').toLowerCase().includes(q.trim().toLowerCase())
  );
}

/**
 * Expects at least one report, newest first: the first one supplies the client's current name and
 * the time of the last report. The last publication is found by sorting the times as text, and
 * stays undefined when none is published.
 */
function receiptsOf(clientId: string, reports: StoredReport[]): ClientReceipts {
  const published = reports.filter(isOnPortal);
  return {
    clientId,
    clientDisplayName: reports[0]?.clientDisplayName,
    serviceCategories: [
      ...new Set(reports.flatMap((report) => report.categoryRollups ?? []).map(({ category }) => category)),
    ],
    periodPresets: [...new Set(reports.flatMap(({ period }) => period?.preset ?? []))],
    reportCount: reports.length,
    publishedCount: published.length,
    lastPublishedAt: published
      .flatMap(({ publishedAt }) => publishedAt ?? [])
      .toSorted()
      .at(-1),
    lastReportAt: reports[0]?.createdAt,
  };
}

/**
 * Checks the content before storing, so a refused upload leaves no file behind. The result has a
 * single key, `pdf` or `docx`, which callers merge into the record or hand to the draft.
 */
function storeReportFile(context: TenantContext, { fileName = '', fileData = '' }): StoredReport['files'] {
  const bytes = fileBytes(fileData);
  // A PDF is recognised by its first five bytes, whatever its name says.
  const isPdf = bytes.toString('latin1', 0, 5) === '%PDF-';
  // A .docx is a ZIP archive, and every ordinary ZIP starts with `PK`, so the file name has to
  // tell it from the others.
  const isWord = bytes.toString('latin1', 0, 2) === 'PK' && /\.docx$/iu.test(fileName);
  if (!isPdf && !isWord)
    refuse(415, 'unsupported_file_type', [
      'The report must be a PDF or a Word (.docx) file.',
      'Ripoti lazima iwe faili la PDF au Word (.docx).',
    ]);
  return { [isPdf ? 'pdf' : 'docx']: storeFile(context, { name: fileName, bytes }).fileName };
}

/**
 * Deletes only the stored files. The names remain on the record, so the caller has to clear them
 * or remove the record.
 */
function removeFiles(context: TenantContext, { files = {} }: StoredReport): void {
  for (const name of Object.values(files)) removeFile(context, name);
}

/** Changed texts make the files of a written report again, in place of an edited upload. */
function saveTexts(context: TenantContext, report: StoredReport, texts: ReportSections) {
  // The new texts win by name, and those that were not sent stay as they are.
  const sections = { ...report.sections, ...texts };
  // Compares the values, so saving identical texts keeps the present files. A report that was
  // uploaded keeps its files in any case, because they were not made from these texts.
  const isRewritten =
    report.source === 'generated' && REPORT_TEXTS.some((name) => sections[name] !== report.sections?.[name]);
  if (isRewritten) removeFiles(context, report);
  return engagementReports.update(context, report.reportId, { sections, files: isRewritten ? {} : report.files });
}

/**
 * The default applies only when there is no publication time yet, so publishing again keeps the
 * first one. Hiding a report writes only `clientVisible`; showing it again comes through here and
 * finds the old time still in place.
 */
function publish(context: TenantContext, { reportId, publishedAt = now().toISOString() }: StoredReport) {
  return engagementReports.update(context, reportId, { status: 'published', clientVisible: true, publishedAt });
}

const permission = firmRoles.right('reports.read');

/**
 * In the list, a limit that is missing, zero or not a number becomes undefined, and `slice` then
 * returns all the reports.
 */
export const clientReportsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/clients/:clientId/progress-report', { permission }, (context) => ({
      displayName: clients.get(context, context.params.clientId).displayName,
    })),
    serve('POST /attorneys/clients/:clientId/engagement-reports', { body: orderInput, permission }, (context) => {
      const { body, params } = context;
      // The path's parameters are spread last, so the client comes from the address even if the
      // body names another. An attached file is stored before the report is drafted, and without
      // one the draft gets undefined.
      return draftReport(
        context,
        { ...body, ...params },
        body.mode === 'attach' ? storeReportFile(context, body) : undefined,
      );
    }),
    serve('GET /attorneys/engagement-reports', { permission }, (context) => ({
      reports: visibleReports(context)
        .filter((report) => passes(report, context.query))
        .slice(0, Number(context.query.limit) || undefined),
    })),
    serve('GET /attorneys/engagement-reports/overview', { permission }, (context) => {
      // Grouping keeps the order within each client, so each group is still newest first, as
      // `receiptsOf` needs.
      const reports = visibleReports(context);
      return {
        totalReports: reports.length,
        publishedReports: reports.filter(isOnPortal).length,
        clients: [...Map.groupBy(reports, ({ clientId }) => clientId)].map(([clientId, own]) =>
          receiptsOf(clientId, own),
        ),
      };
    }),
    serve('PATCH /attorneys/engagement-reports/:reportId', { body: textsInput, permission }, (context) =>
      saveTexts(context, named(context), context.body.sections),
    ),
    serve('DELETE /attorneys/engagement-reports/:reportId', { permission }, (context) => {
      // `named` refuses before anything is deleted. The files go first, because the record holds
      // their names.
      removeFiles(context, named(context));
      engagementReports.remove(context, context.params.reportId);
      return { ok: true };
    }),
    serve(
      'POST /attorneys/engagement-reports/:reportId/transition',
      { body: v.object({ to: v.picklist(['review', 'published']) }), permission },
      (context) => {
        const report = named(context);
        // Publishing is allowed from any status and may be repeated; a report that is published
        // cannot go back to review.
        if (context.body.to === 'published') return publish(context, report);
        if (report.status === 'published')
          refuse(409, 'invalid_status', ['This report is published already.', 'Ripoti hii imeshachapishwa.']);
        return engagementReports.update(context, report.reportId, { status: 'review' });
      },
    ),
    serve(
      'POST /attorneys/engagement-reports/:reportId/visibility',
      { body: v.object({ clientVisible: v.boolean() }), permission },
      (context) =>
        context.body.clientVisible
          ? publish(context, named(context))
          : engagementReports.update(context, named(context).reportId, context.body),
    ),
    serve('POST /attorneys/engagement-reports/:reportId/attachment', { body: fileInput, permission }, (context) => {
      const report = named(context);
      // The new file is stored before the old one is removed, so an upload that is refused leaves
      // the report as it was.
      const files = storeReportFile(context, context.body);
      const { pdf, docx } = report.files ?? {};
      // Only the file of the same format is replaced. With a PDF and a Word file on record,
      // uploading a new Word file deletes the old Word file and leaves the PDF.
      const replaced = files?.pdf ? pdf : docx;
      if (replaced) removeFile(context, replaced);
      return engagementReports.update(context, report.reportId, { files: { ...report.files, ...files } });
    }),
    serve('POST /attorneys/engagement-reports/:reportId/send', { body: deliveryInput, permission }, (context) =>
      deliverReport(context, named(context), context.body),
    ),
    serve(
      'POST /attorneys/engagement-reports/:reportId/send-whatsapp',
      { body: v.object({ phone: trimmedText }), permission },
      (context) =>
        deliverReport(context, named(context), { channels: ['whatsapp'], recipientPhone: context.body.phone }),
    ),
    serve('GET /attorneys/engagement-reports/:reportId/export.pdf', { permission }, (context) =>
      reportFileReply(context, named(context), 'pdf'),
    ),
    serve('GET /attorneys/engagement-reports/:reportId/export.docx', { permission }, (context) =>
      reportFileReply(context, named(context), 'docx'),
    ),
  ],
});
