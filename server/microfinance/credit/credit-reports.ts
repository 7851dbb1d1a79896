/*
 * Scores a client's loans, files the result as a credit report and prints it. makeCreditReport
 * runs the client's loans through creditStanding and stores the outcome as a record, so a later
 * payment changes nothing in a report already filed. latestCreditReport fetches a stored report
 * without scoring afresh, and creditReportPdf prints the one it is given from its stored fields.
 */
import { formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { type CreditReport, SCORE_FACTORS } from '#contract/microfinance/reports/credit-report.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type ReportFile, reportFile } from '#server/platform/reports/table-report.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { createRecord } from '../change-log.ts';
import { institutionName, shillings } from '../client-messages.ts';
import { loans } from '../loans/loan-records.ts';
import { creditStanding } from './credit-score.ts';

export const creditReports = defineCollection<CreditReport, 'reportId'>({
  name: 'mf-credit-reports',
  module: 'microfinance',
  noun: 'credit report',
  idField: 'reportId',
  byBranch: true,
  indexes: ['clientId'],
});

/**
 * Undefined for a client with no report yet, since the first item of an empty list is undefined.
 */
export function latestCreditReport(context: TenantContext, clientId: string): CreditReport | undefined {
  return creditReports.latest(context, 1, { clientId })[0];
}

/**
 * Each call files a further report under its own number and replaces none. The branch is copied
 * from the client, as the collection is kept by branch.
 */
export function makeCreditReport(context: TenantContext, client: Client): CreditReport {
  const { clientId, branchId } = client;
  return createRecord(context, creditReports, {
    ...creditStanding(loans.list(context, { clientId })),
    clientId,
    branchId,
    clientName: clientDisplayName(client),
    reportNumber: nextNumber(context, 'CR-', 5),
    generatedAt: now().toISOString(),
    generatedByUserId: context.userId,
  });
}

export function creditReportPdf(
  context: TenantContext,
  report: CreditReport,
  language: string | undefined,
): ReportFile {
  const say = (english: string, swahili: string) => (language === 'sw' ? swahili : english);
  // A rate of 0 still prints as 0%. The dash stands for null, when no instalment has fallen due or
  // been paid.
  const rate = report.onTimePaymentRate == null ? '—' : `${report.onTimePaymentRate}%`;
  const notes = [
    `${report.clientName} · ${report.reportNumber} · ${formatDayFirst(report.generatedAt)}`,
    '',
    `${say('On-time rate', 'Kulipa kwa wakati')}: ${rate}`,
    `${say('Active loans', 'Mikopo hai')}: ${report.activeLoansCount}`,
    `${say('Total borrowed', 'Jumla iliyokopwa')}: ${shillings(report.totalBorrowed ?? 0)}`,
    `${say('Outstanding', 'Deni')}: ${shillings(report.outstandingBalance ?? 0)}`,
    `${say('Recommended limit', 'Kikomo')}: ${shillings(report.recommendedCreditLimit ?? 0)}`,
  ];
  const score = say(
    `Credit score out of 1,000, grade ${report.riskGrade}`,
    `Alama ya mkopo kati ya 1,000, daraja ${report.riskGrade}`,
  );
  // The points need not add up to the total, which is held between 0 and 1,000: a start of 500,
  // less 300 for arrears and 400 for a write-off, makes -200, yet the score shows 0.
  const table = {
    title: `${institutionName(context)}: ${say('Credit Report', 'Ripoti ya Mkopo')}`,
    notes,
    headers: [say('How the score is made up', 'Jinsi alama zinavyopatikana'), say('Points', 'Alama')],
    rows: (report.factors ?? []).map(({ factor, points }) => [
      SCORE_FACTORS[factor][language === 'sw' ? 1 : 0],
      points,
    ]),
    totals: [score, report.creditScore],
  };
  return reportFile(table, 'pdf', `credit-report-${report.reportNumber}`);
}
