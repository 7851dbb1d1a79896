import { toAmount } from '#contract/money.ts';
import { formatQuantity } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';

const UNITS = [
  [1e12, 'T', 1],
  [1e9, 'B', 1],
  [1e6, 'M', 1],
  [1e3, 'K', 0],
] as const;

/** The dashboard's money: TSh 2.4B, TSh -1.5M, TSh 12K. Unlike `fmtCurrency` it knows trillions, and rounds a loss as it does a gain. */
export function fmtTsh(value: number | null | undefined): string {
  const amount = toAmount(value);
  const unit = UNITS.find(([least]) => Math.abs(amount) >= least);
  return `TSh ${unit ? (amount / unit[0]).toFixed(unit[2]) + unit[1] : formatQuantity(amount)}`;
}

/** 5 Mar */
export function formatDayAndMonth(day: string | undefined): string {
  return formatCalendarDate(day).slice(0, -' 2026'.length);
}
