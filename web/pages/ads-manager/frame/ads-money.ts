import type { Budgeted } from '#contract/ads-manager/campaign.ts';
import type { Counts } from '#contract/ads-manager/insight.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';

const compact = new Intl.NumberFormat('en-US', { notation: 'compact', maximumFractionDigits: 1 });

/** Currencies stand side by side, and are never added. */
export function formatSpends(byCurrency: Counts, zeroCurrency: string): string {
  const codes = Object.keys(byCurrency)
    .filter((code) => (byCurrency[code] ?? 0) > 0)
    .sort();
  if (codes.length === 0) return formatMoney(0, zeroCurrency);
  const shown = codes.slice(0, 2).map((code) => formatMoney(byCurrency[code], code));
  return shown.join(' + ') + (codes.length > 2 ? ' +' : '');
}

export const formatCompact = (count: number) => compact.format(count);

/** An empty currency is one that is not known yet. */
export function budgetText({ budgetTzs, budgetType }: Budgeted, currency = BASE_CURRENCY): string {
  if (!budgetTzs) return '—';
  const amount = currency ? formatMoney(budgetTzs, currency) : formatNumber(budgetTzs, 2);
  return budgetType === 'lifetime'
    ? lang(`${amount} in total`, `${amount} kwa jumla`)
    : lang(`${amount} a day`, `${amount} kwa siku`);
}
