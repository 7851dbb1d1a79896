/*
 * Shortens an amount to thousands or millions, with its currency in front.
 */
import { BASE_CURRENCY, toAmount } from '#contract/money.ts';
import { formatDecimal, formatNumber } from '#core/money.ts';

/** TSh 999, TSh 2K, TSh 2.5M. No sign is shown. */
export function fmtTSh(amount: number | undefined, currency: string = BASE_CURRENCY): string {
  const isShillings = currency === BASE_CURRENCY;
  const prefix = isShillings ? 'TSh ' : `${currency} `;
  if (amount === undefined) return `${prefix}0`;

  const size = Math.abs(toAmount(amount));
  if (size >= 1_000_000) return `${prefix}${formatNumber(size / 1_000_000, 1, 1)}M`;
  // Rounds to whole thousands, so 1,499 becomes TSh 1K and 1,500 becomes TSh 2K, while millions
  // keep one decimal.
  if (size >= 1000) return `${prefix}${Math.round(size / 1000)}K`;
  return prefix + (isShillings ? formatNumber(size, 2) : formatDecimal(size));
}
