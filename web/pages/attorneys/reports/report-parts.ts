import { endOfDay, startOfDay } from '#contract/calendar-day.ts';
import { ALL_TIME, type Period } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { moneyCell, type Report, type ReportCell } from '#documents/reports/report.ts';

export type Column<Row> = [english: string, swahili: string, cell: (row: Row) => ReportCell];

export const money = (amount = 0) => moneyCell(amount);

export const figure = (english: string, swahili: string, value: ReportCell = 0) => ({
  label: lang(english, swahili),
  value,
});

export function table<Row>(rows: readonly Row[], kpis: Report['kpis'], columns: Column<Row>[]): Report {
  return {
    kpis,
    headers: columns.map(([english, swahili]) => lang(english, swahili)),
    rows: rows.map((row) => columns.map(([, , cell]) => cell(row))),
  };
}

/** The first and the last instant of the period's days in East Africa Time. */
export function during(period: Period | null) {
  const { start, end } = period ?? ALL_TIME;
  return { query: { from: startOfDay(start), to: endOfDay(end) } };
}
