import type { ComponentChildren } from 'preact';
import { calendarDay, type DayInput } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '../common-words.ts';
import { Badge, type BadgeLook } from '../display/badge.tsx';
import { orDash } from '../present.ts';
import type { Tone } from '../theme/tone.ts';

export type CellValue = string | number | null | undefined;

interface ColumnLook<Row> {
  align?: 'start' | 'center' | 'end';
  /** A CSS width, such as `30%` or `120px`. */
  width?: string;
  strong?: boolean;
  nowrap?: boolean;
  tone?: (row: Row) => Tone | false | undefined;
  /** A small grey second line. */
  detail?: (row: Row) => CellValue;
  /**
   * Its place on a phone's card. The head line has the `title` (else the first column) and the `status` (else the last
   * badge), and the `subtitle` stands under it without its label. The others take a third of a line, `double` two
   * thirds and `wide` all of it. What is `hidden` must show after a tap on the row; where a tap does nothing, it stays.
   */
  phone?: 'title' | 'subtitle' | 'status' | 'double' | 'wide' | 'hidden';
  /** Rows whose card says the same elsewhere, and leaves this out. */
  saidElsewhere?: (row: Row) => boolean;
  /** What a paged source is asked to sort by. There, a column without it is not sorted. */
  sortKey?: string;
}

/** Write one out for a cell that the builders below do not cover. */
export interface Column<Row> extends ColumnLook<Row> {
  header: string;
  cell: (row: Row, index: number) => ComponentChildren;
  /** What the column is sorted and searched by. Without it, it is neither. */
  value?: (row: Row) => CellValue;
  /** The text of the cell, where a search for it would not find the `value`. */
  written?: (row: Row) => CellValue;
  isBadge?: boolean;
  /** Its cell keeps nothing of a row for itself, so the next row may be drawn into it, which is quicker. */
  isStateless?: boolean;
  /** Its cell in the totals row, from every row that passes the filters. */
  footer?: (rows: readonly Row[]) => ComponentChildren;
}

export function textColumn<Row>(header: string, value: (row: Row) => CellValue, look?: ColumnLook<Row>): Column<Row> {
  return { header, value, cell: (row) => orDash(value(row)), ...look };
}

/** Found by the number as it is dialled abroad or at home, with or without its spaces. */
export function phoneColumn<Row>(phone: (row: Row) => string | null | undefined, look?: ColumnLook<Row>): Column<Row> {
  const value = (row: Row) => formatPhone(phone(row));
  return { header: WORDS.phone(), value, cell: (row) => orDash(formatPhone(phone(row))), nowrap: true, ...look };
}

/** A code that is read out or compared character by character, in a fixed-width face. */
export function codeColumn<Row>(header: string, value: (row: Row) => CellValue): Column<Row> {
  return { header, value, cell: (row) => (value(row) ? <code>{value(row)}</code> : '—'), nowrap: true };
}

type Figure = number | null | undefined;

interface NumberOptions<Row> extends ColumnLook<Row> {
  format?: (value: number) => string;
  /** Adds the column up in the totals row. A function gives what each row adds. */
  total?: boolean | ((row: Row) => Figure);
}

export function numberColumn<Row>(
  header: string,
  value: (row: Row) => Figure,
  options: NumberOptions<Row> = {},
): Column<Row> {
  const { format = formatQuantity, total, ...look } = options;
  const cell = (row: Row) => {
    const figure = value(row);
    return figure == null ? '—' : format(figure);
  };
  const footer = total ? (rows: readonly Row[]) => format(sumBy(rows, total === true ? value : total)) : undefined;
  return { header, value, cell, footer, align: 'end', nowrap: true, ...look };
}

/** Amounts of several currencies cannot simply be added: their `total` must restate each row in shillings. */
type AmountOptions<Row> =
  | (NumberOptions<Row> & { currency?: undefined })
  | (ColumnLook<Row> & { currency: (row: Row) => string | null | undefined; total?: (row: Row) => Figure });

export function amountColumn<Row>(
  header: string,
  value: (row: Row) => Figure,
  options: AmountOptions<Row> = {},
): Column<Row> {
  const column = numberColumn(header, value, { format: formatMoney, ...options });
  const { currency } = options;
  if (!currency) return column;
  return { ...column, cell: (row) => (value(row) == null ? '—' : formatMoney(value(row), currency(row))) };
}

interface DateOptions<Row> extends ColumnLook<Row> {
  withTime?: boolean;
}

export function dateColumn<Row>(
  header: string,
  date: (row: Row) => DayInput,
  options: DateOptions<Row> = {},
): Column<Row> {
  const { withTime, ...look } = options;
  const format = withTime ? formatDateTime : formatCalendarDate;
  const value = (row: Row) => {
    const moment = date(row);
    if (!withTime) return calendarDay(moment);
    return moment instanceof Date ? moment.toISOString() : moment;
  };
  const written = (row: Row) => format(date(row));
  return { header, value, written, cell: (row) => orDash(written(row)), nowrap: true, ...look };
}

export function badgeColumn<Row>(
  header: string,
  badge: (row: Row) => BadgeLook | null | undefined,
  look?: ColumnLook<Row>,
): Column<Row> {
  const cell = (row: Row) => {
    const shown = badge(row);
    return shown ? <Badge tone={shown.tone}>{shown.label}</Badge> : '—';
  };
  return { header, value: (row) => badge(row)?.label, cell, isBadge: true, ...look };
}
