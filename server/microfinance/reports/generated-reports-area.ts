/*
 * Generates analytical reports for a chosen type and period, stores the result and serves it again
 * as data, Word or Excel. The branches in view when a report is made are stored with it. Each
 * later reading, in the list, the result or the export, checks the member against those branches.
 * The stored presentation is what gets exported, so a report keeps the figures it had when it was
 * generated.
 */
import * as v from 'valibot';
import { formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { day } from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { type GeneratedReport, REPORT_TITLES, REPORT_TYPES } from '#contract/microfinance/reports/generated-report.ts';
import { defineArea } from '#server/platform/area.ts';
import { branchesInView, mayUseBranch } from '#server/platform/company/branch-scope.ts';
import { branches } from '#server/platform/company/locations.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { institutionName } from '../client-messages.ts';
import { ANALYSES } from './analyses.ts';
import { periodBook } from './period-book.ts';
import { wordReply, workbookReply } from './report-files.ts';

/**
 * All fields are present in a stored report except `branchIds`, whose absence means that it covers
 * the whole company.
 */
type StoredReport = Required<Omit<GeneratedReport, 'branchIds'>> & Pick<GeneratedReport, 'branchIds'>;

const reports = defineCollection<StoredReport, 'reportId'>({
  name: 'mf-generated-reports',
  module: 'microfinance',
  noun: 'report',
  idField: 'reportId',
});

/**
 * One right covers generating as well as reading; which reports a member sees is then decided by
 * `maySee`.
 */
const permission = lending.right('open:reports');
const reportRequest = v.object({ reportType: v.picklist(REPORT_TYPES), periodFrom: day, periodTo: day });

/** A report names borrowers, so only those who may see all of its branches may see it. */
function maySee({ member }: MemberContext, { branchIds }: StoredReport): boolean {
  // One branch out of reach hides the whole report: made for branches A and B, it stays hidden
  // from a member who may use only A. Without branch ids the member must not be limited to some
  // branches, and an unset `accessAllBranches` counts as not limited.
  return branchIds?.every((branchId) => mayUseBranch(member, branchId)) ?? member.accessAllBranches !== false;
}

/**
 * Both single-report routes come through here. A report outside the member's branches is answered
 * as missing, so the reply does not reveal that it exists.
 */
function reportInPath(context: MemberContext & { params: { reportId: string } }): StoredReport {
  const report = reports.get(context, context.params.reportId);
  return maySee(context, report) ? report : refuseAsMissing('report');
}

function generate(context: MemberContext, asked: v.InferOutput<typeof reportRequest>): GeneratedReport {
  // Settled once and used twice, to limit the book and to record the limit. If the two differed,
  // `maySee` would judge the report by branches other than those it shows.
  const branchIds = branchesInView(context);
  const [title] = REPORT_TITLES[asked.reportType];
  // Comes before the insert, so a period that the book refuses leaves no report behind.
  const book = periodBook(context, { start: asked.periodFrom, end: asked.periodTo }, branchIds);
  const generatedAt = now().toISOString();
  // The presentation is worked out here and stored whole; the reply to the request already
  // contains it.
  return reports.insert(context, {
    ...asked,
    title,
    branchIds,
    generatedAt,
    presentation: ANALYSES[asked.reportType](book, context),
  });
}

function exportReport(context: MemberContext, report: StoredReport, format: string | undefined): Response {
  const { reportType, title, periodFrom, periodTo, presentation, branchIds = [] } = report;
  // A branch that can no longer be found is shown by its id. A report on the whole company has no
  // places, and its heading then gives the period alone.
  const places = branchIds.map((branchId) => branches.find(context, branchId)?.name ?? branchId);
  const period = [`${formatDayFirst(periodFrom)} to ${formatDayFirst(periodTo)}`, ...places].join(' · ');
  const heading = [institutionName(context), period];
  // A collection report for March 2024 is named collection_report_2024-03-01_2024-03-31.
  const document = { ...presentation, title, heading, fileName: `${reportType}_${periodFrom}_${periodTo}` };
  if (format === 'docx') return wordReply(document);
  if (format === 'xlsx') return workbookReply(document, format);
  // A missing format ends here as well, since there is no default.
  return refuse(400, 'unsupported_format', [
    'A report is written as Word or Excel.',
    'Ripoti huandikwa kama Word au Excel.',
  ]);
}

/**
 * The list passes through `maySee` too, so it shows no report that its own address would refuse,
 * and it leaves out the large `presentation`.
 */
export const generatedReportsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/reports', { permission }, (context) => ({
      reports: reports
        .list(context, {}, { descending: true })
        .filter((report) => maySee(context, report))
        .map(({ presentation: _presentation, ...report }) => report),
    })),
    serve('POST /mf/reports/generate', { permission, body: reportRequest }, (context) =>
      generate(context, context.body),
    ),
    serve('GET /mf/reports/:reportId/result', { permission }, reportInPath),
    serve('GET /mf/reports/:reportId/export', { permission }, (context) =>
      exportReport(context, reportInPath(context), context.query.format),
    ),
  ],
});
