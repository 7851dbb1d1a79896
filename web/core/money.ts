import { BASE_CURRENCY, currencyCode, toAmount } from '#contract/money.ts';

type Amount = number | null | undefined;

const formats = new Map<string, Intl.NumberFormat>();

/** With thousands commas, and between `fewestDecimals` and `mostDecimals` decimals. */
export function formatNumber(value: Amount, mostDecimals = 0, fewestDecimals = 0): string {
  const amount = toAmount(value);
  // Most figures are whole, and grouping them by hand is several times quicker over a long list.
  if (fewestDecimals === 0 && Number.isSafeInteger(amount)) return String(amount).replace(/\B(?=(\d{3})+$)/g, ',');
  const key = `${fewestDecimals}-${mostDecimals}`;
  const format =
    formats.get(key) ??
    new Intl.NumberFormat('en-US', { minimumFractionDigits: fewestDecimals, maximumFractionDigits: mostDecimals });
  formats.set(key, format);
  return format.format(amount).replace(/^-(?=[0.]+$)/, '');
}

/** 1,234.50 */
export function formatDecimal(value: Amount): string {
  return formatNumber(value, 2, 2);
}

/** 2.5, or 1,200 */
export function formatQuantity(value: Amount): string {
  return formatNumber(value, 3);
}

/** TSh 1,235 in whole shillings; USD 1,234.50 in any other currency. */
export function formatMoney(amount: Amount, currency?: string | null): string {
  const code = currencyCode(currency);
  return code === BASE_CURRENCY
    ? `TSh ${formatNumber(Math.round(toAmount(amount)))}`
    : `${code} ${formatDecimal(amount)}`;
}

/** A fraction as a percentage, without losing its decimals: 0.075 is 7.5%. */
export function formatRate(fraction: Amount): string {
  return `${formatNumber(toAmount(fraction) * 100, 4)}%`;
}
