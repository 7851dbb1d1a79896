import { BASE_CURRENCY, currencyCode, toAmount } from '#contract/money.ts';

type Amount = number | null | undefined;

const grouped = (whole: string) => whole.replace(/\B(?=(\d{3})+$)/g, ',');

/**
 * With thousands commas, and between `fewestDecimals` and `mostDecimals` decimals. Done by hand: the browser's own number
 * formats take a slow phone a tenth of a second to start.
 */
export function formatNumber(value: Amount, mostDecimals = 0, fewestDecimals = 0): string {
  const amount = toAmount(value);
  if (fewestDecimals === 0 && Number.isSafeInteger(amount)) return grouped(String(amount));
  // As it is written, so that halves go up: 1.005 * 100 would be 100.4999…
  const scaled = Math.round(Number(`${Math.abs(amount)}e${mostDecimals}`));
  if (!(scaled < 1e12)) {
    const digits = { minimumFractionDigits: fewestDecimals, maximumFractionDigits: mostDecimals };
    return amount.toLocaleString('en-US', digits).replace(/^-(?=[0.]+$)/, '');
  }
  const text = String(scaled).padStart(mostDecimals + 1, '0');
  const point = text.length - mostDecimals;
  const decimals = text.slice(point, point + fewestDecimals) + text.slice(point + fewestDecimals).replace(/0+$/, '');
  return `${amount < 0 && scaled > 0 ? '-' : ''}${grouped(text.slice(0, point))}${decimals && `.${decimals}`}`;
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
