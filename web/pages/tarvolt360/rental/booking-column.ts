/*
 * Gives rental lists a column that shows the booking's number, looked up by the id a row holds.
 */
import { type Column, textColumn } from '#ui/table/columns.tsx';
import { bookingNumber } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';

/** The list `needs` bookings. */
export function bookingColumn<Row extends { bookingId?: string }>(): Column<Row> {
  return textColumn(TRADE.booking(), (row) => bookingNumber(row.bookingId), { nowrap: true });
}
