import { calendarDay, type DayInput } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, currencyCode, toAmount } from '#contract/money.ts';
import { formatMoney, formatNumber } from '#core/money.ts';

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];
const PRINTED_DATE = /^\d{2} [a-z]{3} \d{4}$/i;

/** As `formatMoney`, except that a whole foreign amount prints without decimals: USD 12, but USD 12.50. */
export function formatCurrency(amount: number | string | null | undefined, currency?: string | null): string {
  const code = currencyCode(currency);
  const value = toAmount(amount);
  return code !== BASE_CURRENCY && Number.isInteger(value)
    ? `${code} ${formatNumber(value)}`
    : formatMoney(value, code);
}

/** March 2026, of a day or of a month written 2026-03, in English like the rest of a printed document. */
export function formatPrintedMonth(day: string): string {
  const first = new Date(`${day.slice(0, 7)}-01`);
  return first.toLocaleDateString('en-GB', { month: 'long', year: 'numeric', timeZone: 'UTC' });
}

/** 05 Mar 2026, in English like the rest of a printed document; empty when there is no date. */
export function formatDate(value: DayInput): string {
  // Reading a printed date again would move it by a day on a device east of Tanzania.
  if (typeof value === 'string' && PRINTED_DATE.test(value)) return value;
  const [year, month, day] = calendarDay(value).split('-');
  return day ? `${day} ${MONTHS[Number(month) - 1]} ${year}` : '';
}
