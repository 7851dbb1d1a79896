/*
 * Filters, counts and sums receipt rows for the dashboard and the home figures, with completed
 * rows alone treated as filed.
 */
import { calendarDay, startOfMonth, today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { restate } from '#features/financial-data/restate.ts';
import type { ReceiptRow } from '../receipts/receipt-rows.ts';

type Rows = readonly ReceiptRow[];

export const withStatus = (rows: Rows, ...statuses: string[]) => rows.filter(({ status }) => statuses.includes(status));

/**
 * Compares year and month only, so a receipt of 2024-05-31 matches a `month` given as 2024-05-01.
 */
export const filedIn = (rows: Rows, month: string) =>
  withStatus(rows, 'completed').filter(({ when }) => calendarDay(when).slice(0, 7) === month.slice(0, 7));

/** One may stand for many. */
export const countOf = (rows: Rows) => sumBy(rows, ({ count = 1 }) => count);

/**
 * Each amount passes through `restate` with its row's own `amounts` before it is added, so amounts
 * are not simply summed as they stand.
 */
export const sumOf = (rows: Rows, part: 'total' | 'vat' | 'net') =>
  sumBy(rows, ({ amounts }) => amounts && restate(amounts, amounts[part]));

/** The running total of every sale filed with the tax authority. */
export const portalBalance = (rows: Rows) => sumOf(withStatus(rows, 'completed'), 'total');

export function receiptFigures(rows: Rows) {
  const thisMonth = filedIn(rows, startOfMonth(today()));
  return {
    filedThisMonth: countOf(thisMonth),
    pendingSync: countOf(withStatus(rows, 'pending', 'in_progress', 'failed')),
    vatThisMonth: sumOf(thisMonth, 'vat'),
  };
}
