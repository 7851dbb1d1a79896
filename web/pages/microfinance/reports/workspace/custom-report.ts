/*
 * Builds the content of a custom report: reads the rows of one source, sorts them, cuts them to
 * the limit and lays them out as one table or as a sheet per group. One cell reader serves
 * sorting, grouping, totals and display, so they all work on the same values. The cut comes after
 * sorting and before grouping, so totals cover only rows that are shown.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import type { ReportContent } from '#features/microfinance/papers/report-paper.tsx';
import { wordOf } from '../../audit/changed-values.ts';
import { fieldLabel } from '../../field-labels.ts';
import { figure, groupsOf, type Scope } from '../catalogue/builders.ts';
import { officerOf } from '../report-records.ts';

export const USUAL_LIMIT = 500;

/**
 * Trimming first matters, because the lists open with a line break that would otherwise yield an
 * empty first name.
 */
const names = (list: string) => list.trim().split(/\s+/);

export const SOURCE_COLUMNS = {
  loans: names(`
    loanNumber clientId productName principalAmount interestRatePerAnnum totalInstallments installmentFrequency
    installmentAmount disbursedAt maturityDate outstandingPrincipal daysInArrears loanOfficerId branchId status purpose`),
  payments: names(`
    paymentNumber loanId paymentDate totalAmount principalApplied interestApplied feesApplied penaltyApplied method status`),
  clients: names(`
    clientNumber firstName lastName phoneNumber nationalId gender dateOfBirth region district ward occupation
    businessName kycStatus riskRating status createdAt`),
  applications: names(`
    applicationNumber clientId productName requestedAmount status createdAt approvedAt rejectedAt rejectionReason`),
};

export interface CustomConfig {
  name: string;
  src: keyof typeof SOURCE_COLUMNS;
  group: string;
  sort: string;
  sortDir: string;
  limit: number;
  cols: string[];
}

/**
 * Decides which columns are totalled: principalAmount, feesApplied and outstandingPrincipal match,
 * daysInArrears does not.
 */
const IS_AMOUNT = /Amount$|Applied$|^outstanding/;

/** An id reads as the name of what it points to, a stored word as the lists write it, and a moment as its day. */
function cellReader({ data }: Scope) {
  const namers: Partial<Record<string, (id: string) => string | undefined>> = {
    clientId: data.clientName,
    branchId: data.branchName,
    loanOfficerId: data.userName,
    loanId: (id) => data.loan(id)?.loanNumber,
  };
  return (row: object, column: string): string | number => {
    const value: unknown = column === 'loanOfficerId' ? officerOf(row) : Reflect.get(row, column);
    // Missing values, booleans and objects all read as an empty cell.
    if (typeof value !== 'string') return typeof value === 'number' ? value : '';
    // The ending of the column name marks a moment, so createdAt becomes a day while paymentDate
    // goes on to the lookups. The stored text is the last resort when no name or word is found.
    return column.endsWith('At') ? calendarDay(value) : namers[column]?.(value) || wordOf(column, value) || value;
  };
}

/**
 * Digits inside text compare by value, so "L-9" comes before "L-10".
 */
const collator = new Intl.Collator('en', { numeric: true });

/**
 * A number against a blank is compared as text, which puts the blank first when ascending.
 */
function compare(first: string | number, second: string | number): number {
  return typeof first === 'number' && typeof second === 'number'
    ? first - second
    : collator.compare(String(first), String(second));
}

/** Each group gets a table of its own. Amounts are totalled, without the reversed repayments. */
export function buildCustomReport(
  scope: Scope,
  { src, cols, group, sort, sortDir, limit }: CustomConfig,
): ReportContent {
  const cellOf = cellReader(scope);
  const direction = sortDir === 'desc' ? -1 : 1;
  const all = src === 'applications' ? scope.data.applications : scope[src];
  // Sort keys are read once per row and not again at each comparison.
  const keyed = all.map((row: object) => ({ row, key: sort ? cellOf(row, sort) : 0 }));
  // The sort is stable, so rows with equal keys keep their source order in both directions.
  if (sort) keyed.sort((first, second) => direction * compare(first.key, second.key));
  const kept = keyed.slice(0, limit || USUAL_LIMIT).map(({ row }) => row);

  function tableOf(rows: object[]) {
    const counted = rows.filter((row) => Reflect.get(row, 'status') !== 'reversed');
    // A blank amount counts as 0: payments of 1000, blank and a reversed 500 total 1000, though
    // all three rows are listed.
    const totalOf = (column: string) =>
      IS_AMOUNT.test(column) ? sumBy(counted, (row) => Number(cellOf(row, column))) : '';
    return {
      columns: cols.map(fieldLabel),
      rows: rows.map((row) => cols.map((column) => cellOf(row, column))),
      totals: cols.some((column) => IS_AMOUNT.test(column)) ? cols.map(totalOf) : undefined,
    };
  }

  // With 1200 records and a limit of 500, these read 500 and 1200.
  const summary = [figure('Rows shown', 'Mistari iliyoonyeshwa', kept.length), figure('Records', 'Rekodi', all.length)];
  if (!group) return { summary, ...tableOf(kept) };
  // The key is made text before the blank test, so a numeric 0 forms the group "0" and is not
  // taken as unspecified.
  const groups = groupsOf(kept, (row) => String(cellOf(row, group)) || lang('Unspecified', 'Haijatajwa'));
  return { summary, sheets: groups.map(({ key, rows }) => ({ name: `${key} (${rows.length})`, ...tableOf(rows) })) };
}
