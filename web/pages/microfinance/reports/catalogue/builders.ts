import { calendarDay, daysBetween } from '#contract/calendar-day.ts';
import { isLive } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { moneyCell, type ReportCell } from '#documents/reports/report.ts';
import type { PaperTableProps } from '#features/microfinance/papers/paper-table.tsx';
import type { Figure, ReportContent } from '#features/microfinance/papers/report-paper.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import type { applyFilters } from '../report-filters.ts';
import { type ReportComplaint, type ReportData, type ReportLoan, type ReportPayment } from '../report-records.ts';

export type Words = readonly [english: string, swahili: string];

export const say = ([english, swahili]: Words) => lang(english, swahili || english);

/** `loans`, `clients` and `payments` have passed the filters; `data` holds every record. */
export interface Scope extends ReturnType<typeof applyFilters> {
  data: ReportData;
  /** No dates were chosen. */
  isAllTime?: boolean;
  clientId?: string | undefined;
  loanId?: string | undefined;
  complaints: ReportComplaint[];
}

export interface ReportDescriptor {
  id: string;
  title: Words;
  description: Words;
  /** A client or a loan is asked for first; complaints are loaded only for the reports about them. */
  requires?: 'client' | 'loan' | 'complaints';
  build: (scope: Scope) => ReportContent;
}

export type Column<Row> = readonly [english: string, swahili: string, cell: (row: Row, data: ReportData) => ReportCell];

export function table<Row>(data: ReportData, rows: readonly Row[], columns: readonly Column<Row>[]): PaperTableProps {
  const cellsOf = (row: Row) => columns.map(([, , cell]) => cell(row, data) ?? '');
  return {
    columns: columns.map(([english, swahili]) => lang(english, swahili)),
    rows: { length: rows.length, slice: (start, end) => rows.slice(start, end).map(cellsOf) },
  };
}

export function figure(english: string, swahili: string, value: ReportCell): Figure {
  return [lang(english, swahili), value ?? ''];
}

export const totalFigure = (rows: readonly unknown[]) => figure('Total', 'Jumla', rows.length);

export interface Group<Row> {
  key: string;
  rows: Row[];
}

/** In the order in which each key is first met. */
export function groupsOf<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Group<Row>[] {
  return Array.from(Map.groupBy(rows, keyOf), ([key, members]) => ({ key, rows: members }));
}

export function sortedGroupsOf<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Group<Row>[] {
  return groupsOf(rows, keyOf).sort((first, second) => (first.key < second.key ? -1 : 1));
}

/** Each band takes the values up to its limit that no earlier one took. */
export type Bands = readonly (readonly [label: string, most: number])[];

export const bandOf = (bands: Bands, value: number) => bands.find(([, most]) => value <= most)?.[0] ?? 'unknown';

/** One group for each band, the empty ones too. */
export function bandedGroupsOf<Row>(rows: readonly Row[], bands: Bands, valueOf: (row: Row) => number): Group<Row>[] {
  const found = Map.groupBy(rows, (row) => bandOf(bands, valueOf(row)));
  return bands.map(([key]) => ({ key, rows: found.get(key) ?? [] }));
}

const groupNames = vocabulary({
  current: ['Current', 'Kwa wakati'],
  unassigned: ['Unassigned', 'Hajapangiwa'],
  unknown: ['Unknown', 'Haijulikani'],
  unspecified: ['Unspecified', 'Haijatajwa'],
});

/** A band or a name stands for itself, and a group of what lacks one gets a word. */
export const groupKey = ({ key }: Group<unknown>) => groupNames.label(key);
export const groupSize = ({ rows }: Group<unknown>) => rows.length;

/** 60%, or 33.3%. */
export function share(part: number, whole: number, ofNothing = '0%'): string {
  return whole ? `${formatNumber(percentOf(part, whole), 1)}%` : ofNothing;
}

export const monthOf = (date: string | undefined) => date?.slice(0, 7) ?? '';
export const daysFrom = (from: string | null | undefined, to: string | null | undefined) =>
  daysBetween(calendarDay(from), calendarDay(to)) || 0;
export const meanText = (values: number[]) => (sumBy(values, (value) => value) / (values.length || 1)).toFixed(1);

/** A written-off loan has left the ledger: the portfolio, its arrears and its risk are told without it. */
export const onTheBooks = (loans: readonly ReportLoan[]) => loans.filter(({ status }) => status !== 'written_off');
export const lateOver = (loans: readonly ReportLoan[], days: number) =>
  onTheBooks(loans).filter(({ daysInArrears }) => daysInArrears > days);
/** What is still lent out. A rescheduled loan runs on, and the ledger holds it with the others. */
export const running = (loans: readonly ReportLoan[]) => loans.filter(isLive);
export const withStatus = (loans: readonly ReportLoan[], wanted: string) =>
  loans.filter(({ status }) => status === wanted);

export const principalOf = (loans: readonly ReportLoan[]) => sumBy(loans, (loan) => loan.principalAmount);
export const owedOn = (loans: readonly ReportLoan[]) => sumBy(loans, (loan) => loan.outstandingPrincipal);
export const portfolioOf = (loans: readonly ReportLoan[]) => owedOn(onTheBooks(loans));

export type PaymentPart = 'totalAmount' | `${'principal' | 'interest' | 'fees' | 'penalty' | 'insurance'}Applied`;

export function paidIn(payments: readonly ReportPayment[], ...parts: PaymentPart[]): number {
  return sumBy(parts, (part) => sumBy(payments, (payment) => (payment.status === 'reversed' ? 0 : payment[part])));
}

export const principalCell = (loans: readonly ReportLoan[]) => moneyCell(principalOf(loans));
export const owedCell = (loans: readonly ReportLoan[]) => moneyCell(owedOn(loans));
export const portfolioCell = (loans: readonly ReportLoan[]) => moneyCell(portfolioOf(loans));
export const collectedCell = (payments: readonly ReportPayment[]) => moneyCell(paidIn(payments, 'totalAmount'));
export const revenueCell = (payments: readonly ReportPayment[]) =>
  moneyCell(paidIn(payments, 'interestApplied', 'feesApplied', 'penaltyApplied'));
