/*
 * Builds the columns of a repayment schedule from the schedule itself, since the lines decide
 * which columns are needed. Each money column comes from one helper, so they share the same format
 * and are all totalled.
 */
import type { ScheduleLine } from '#contract/microfinance/loans/loan.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { present } from '#ui/present.ts';
import { badgeColumn, type Column, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { LOAN_WORDS } from './loan-words.ts';

/** For the drawer and the printed statement. Fees and penalties get a column only where there are any. */
export function scheduleColumns(schedule: readonly ScheduleLine[]): Column<ScheduleLine>[] {
  // A part missing from a line counts as 0, so the column's value is a number on every line.
  const shillings = (header: string, part: 'principal' | 'interest' | 'fees' | 'penalty' | 'total' | 'totalPaid') =>
    numberColumn<ScheduleLine>(header, (line) => line[part] ?? 0, { total: true, format: formatNumber });
  // One line with a fee is enough to give the whole table a fees column, and likewise for
  // penalties. An empty schedule gets neither, and present removes the entries left false.
  return present([
    textColumn<ScheduleLine>('#', (line) => line.installmentNumber, { phone: 'hidden', saidElsewhere: () => true }),
    dateColumn<ScheduleLine>(LOAN_WORDS.dueDate(), (line) => line.dueDate, { phone: 'title' }),
    shillings(LOAN_WORDS.principal(), 'principal'),
    shillings(LOAN_WORDS.interest(), 'interest'),
    schedule.some(({ fees }) => fees) && shillings(LOAN_WORDS.fees(), 'fees'),
    schedule.some(({ penalty }) => penalty) && shillings(LOAN_WORDS.penalty(), 'penalty'),
    shillings(WORDS.total(), 'total'),
    shillings(lang('Paid', 'Imelipwa'), 'totalPaid'),
    badgeColumn<ScheduleLine>(WORDS.status(), (line) => statusLook(line.status)),
  ]);
}
