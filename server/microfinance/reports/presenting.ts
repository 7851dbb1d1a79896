/*
 * Shapes rows into the tables and charts of a report. The common piece is the measure, a label
 * with a format and a function that reads one value from a row; the same measure can fill a table
 * column, a donut or a chart series. Rows are often groups made by `grouped`, but anything the
 * measure can read will do.
 */
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import type {
  PresentedChart,
  PresentedTable,
  ReportValue,
  ValueFormat,
} from '#contract/microfinance/reports/generated-report.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';

/**
 * A tuple, so callers reach the function as index 2 when they want the bare number. The label also
 * serves as the column key.
 */
export type Measure<Row, Value = ReportValue> = readonly [
  label: string,
  format: ValueFormat,
  valueOf: (row: Row) => Value,
];

export interface Group<Row> {
  name: string;
  rows: Row[];
}

/** Sorted by name. */
export function grouped<Row>(rows: readonly Row[], nameOf: (row: Row) => string): Group<Row>[] {
  // A name exists only if some row has it, so empty input gives no groups. Sorting by name also
  // puts steps such as 2024-02 and 2024-03 in order of time.
  const groups = Array.from(Map.groupBy(rows, nameOf), ([name, members]) => ({ name, rows: members }));
  return groups.sort((first, second) => first.name.localeCompare(second.name));
}

export const named = (label: string): Measure<{ name: string }> => [label, 'text', ({ name }) => name];
/**
 * Needs only the number of rows, so it fits groups of any kind.
 */
export const counted = (label: string): Measure<Group<unknown>, number> => [label, 'count', ({ rows }) => rows.length];

/**
 * Rounds the sum once and not each amount. The amount may be undefined, so optional fields can be
 * summed without a default.
 */
export function summed<Row>(label: string, amountOf: (row: Row) => number | undefined): Measure<Group<Row>, number> {
  return [label, 'currency', ({ rows }) => roundMoney(sumBy(rows, amountOf))];
}

export const OUTSTANDING = summed<Loan>('Outstanding', (loan) => loan.outstandingPrincipal);
export const DISBURSED = summed<Loan>('Disbursed', (loan) => loan.principalAmount);
export const COLLECTED = summed<Payment>('Collected', (payment) => payment.totalAmount);

/**
 * Takes the part first: 25 out of 200 gives 12.5.
 */
export const percent = (part: number, whole: number) => roundMoney(percentOf(part, whole));

/**
 * Each row becomes an object keyed by label, so two measures of one table must not share a label;
 * the later value would replace the earlier one.
 */
export function tableOf<Row>(title: string, rows: readonly Row[], measures: readonly Measure<Row>[]): PresentedTable {
  return {
    title,
    columns: measures.map(([label, format]) => ({ key: label, label, format })),
    rows: rows.map((row) => Object.fromEntries(measures.map(([label, , valueOf]) => [label, valueOf(row)]))),
  };
}

/** A table of labelled figures of one kind. */
export function figuresTable(title: string, format: ValueFormat, figures: Record<string, ReportValue>): PresentedTable {
  // Treats each label and figure pair as a row, in the order the caller wrote them. The one format
  // applies to the whole value column.
  return tableOf(title, Object.entries(figures), [
    ['Item', 'text', ([label]) => label],
    [format === 'currency' ? 'Amount' : 'Value', format, ([, value]) => value],
  ]);
}

export function donutOf<Row extends { name: string }>(
  title: string,
  rows: Row[],
  measure: Measure<Row, number>,
): PresentedChart {
  // The measure's label is not used; the title says what the slices stand for.
  const [, valueFormat, valueOf] = measure;
  return { type: 'donut', title, valueFormat, slices: rows.map((row) => ({ label: row.name, value: valueOf(row) })) };
}

export function seriesOf<Row extends { name: string }>(
  type: 'bar' | 'line',
  title: string,
  rows: Row[],
  measures: Measure<Row, number>[],
): PresentedChart {
  // One format serves the whole chart and comes from the first measure, so the measures given
  // together should share it. Each series has one value per label, in the order of the rows, and
  // without measures the format is undefined.
  return {
    type,
    title,
    valueFormat: measures[0]?.[1],
    labels: rows.map(({ name }) => name),
    series: measures.map(([name, , valueOf]) => ({ name, values: rows.map(valueOf) })),
  };
}
