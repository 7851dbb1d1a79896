/*
 * Words amounts of money and large counts for narrow places in the ads pages.
 */
import type { Budgeted } from '#contract/ads-manager/campaign.ts';
import type { Counts } from '#contract/ads-manager/insight.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';

/** Currencies stand side by side, and are never added. */
export function formatSpends(byCurrency: Counts, zeroCurrency: string): string {
  // Sorted by code, so the order does not shift with the amounts. Three currencies with spend show
  // the first two and a trailing " +".
  const codes = Object.keys(byCurrency)
    .filter((code) => (byCurrency[code] ?? 0) > 0)
    .sort();
  if (codes.length === 0) return formatMoney(0, zeroCurrency);
  const shown = codes.slice(0, 2).map((code) => formatMoney(byCurrency[code], code));
  return shown.join(' + ') + (codes.length > 2 ? ' +' : '');
}

/** 980, 1.2K, 35M */
export function formatCompact(count: number): string {
  const size = ['', 'K', 'M', 'B', 'T'];
  let shown = count;
  // Tests the value as rounded to one decimal, so 999,960 becomes 1M and not 1,000K. The last unit
  // is never removed, so larger counts stay in T.
  while (size.length > 1 && Math.round(Math.abs(shown) * 10) >= 10_000) {
    shown /= 1000;
    size.shift();
  }
  return `${formatNumber(shown, 1)}${size[0]}`;
}

/** An empty currency is one that is not known yet. */
export function budgetText({ budgetTzs, budgetType }: Budgeted, currency = BASE_CURRENCY): string {
  // A missing or zero budget reads as a dash.
  if (!budgetTzs) return '—';
  const amount = currency ? formatMoney(budgetTzs, currency) : formatNumber(budgetTzs, 2);
  return budgetType === 'lifetime'
    ? lang(`${amount} in total`, `${amount} kwa jumla`)
    : lang(`${amount} a day`, `${amount} kwa siku`);
}
