/*
 * Supplies the pieces report builders share: cells, headline figures, tables and the query for a
 * period. Column headings stay as language pairs until table picks the words, at the time a report
 * is built.
 */
import { endOfDay, startOfDay } from '#contract/calendar-day.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { kpi, moneyCell, type Report, type ReportCell, tableOf } from '#documents/reports/report.ts';

export type Column<Row> = [english: string, swahili: string, cell: (row: Row) => ReportCell];

/**
 * The default covers undefined only, so an amount missing from a reply shows as zero.
 */
export const money = (amount = 0) => moneyCell(amount);

export const figure = (english: string, swahili: string, value: ReportCell = 0) => kpi(english, swahili, value);

export function table<Row>(rows: readonly Row[], kpis: Report['kpis'], columns: Column<Row>[]): Report {
  const headed = columns.map(([english, swahili, cell]) => [lang(english, swahili), cell] as const);
  return { kpis, ...tableOf(rows, headed) };
}

/** The first and the last instant of the period's days in East Africa Time. */
export function during(period: Period | null) {
  const { start, end } = period ?? ALL_TIME;
  return { query: { from: startOfDay(start), to: endOfDay(end) } };
}
