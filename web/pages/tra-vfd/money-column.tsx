/*
 * Builds a table column that shows a shortened amount and keeps the exact one in the tooltip.
 */
import { formatMoney } from '#core/money.ts';
import { type Column, numberColumn } from '#ui/table/columns.tsx';
import { fmtTSh } from './short-money.ts';

/** A rounded amount, with the exact one as its tooltip. */
export function shortMoneyColumn<Row>(
  header: string,
  amountOf: (row: Row) => number | undefined,
  currencyOf: (row: Row) => string | undefined,
): Column<Row> {
  // Only a missing amount becomes a dash, so a zero is still shown as money.
  function cell(row: Row) {
    const [amount, currency] = [amountOf(row), currencyOf(row)];
    return amount === undefined ? '—' : <span title={formatMoney(amount, currency)}>{fmtTSh(amount, currency)}</span>;
  }
  // The cell comes after the spread so that it replaces the one from numberColumn.
  return { ...numberColumn(header, amountOf), cell };
}
