/*
 * Makes table columns that fleet screens share, each taking functions that read a row, so one
 * column can serve different record types.
 */
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { badgeColumn, type Column, numberColumn, textColumn } from '#ui/table/columns.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { label } from '../register/display.ts';

export function driverColumn<
  Row extends { driverName?: string | undefined; driverEmployeeId?: string | undefined },
>(): Column<Row> {
  // Uses the employee id when the name is missing or empty, so the cell still identifies someone.
  return textColumn(label('driver'), (row) => row.driverName || row.driverEmployeeId);
}

/** A figure with its unit, as "200 L". */
export function unitColumn<Row>(header: string, value: (row: Row) => number | undefined, unit: string): Column<Row> {
  return numberColumn(header, value, { format: (figure) => `${formatQuantity(figure)} ${unit}` });
}

const SEVERITY_TONES: Partial<Record<string, Tone>> = {
  critical: 'danger',
  major: 'danger',
  high: 'danger',
  warning: 'warning',
  medium: 'warning',
};

export function severityColumn<Row>(severityOf: (row: Row) => string | undefined): Column<Row> {
  // An absent severity gets no badge. A severity outside the table, such as low, gets the success
  // tone, so a new serious level must be added there.
  const look = (severity: string | undefined) =>
    severity ? { label: label(severity), tone: SEVERITY_TONES[severity] ?? 'success' } : undefined;
  return badgeColumn(lang('Severity', 'Uzito'), (row) => look(severityOf(row)));
}
