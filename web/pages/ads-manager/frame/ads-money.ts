import type { Budgeted } from '#contract/ads-manager/campaign.ts';
import type { Counts } from '#contract/ads-manager/insight.ts';
import { currencyCode } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';

const formats = new Map<string, Intl.NumberFormat>();
const compact = new Intl.NumberFormat('en-US', { notation: 'compact', maximumFractionDigits: 1 });

/** As the platforms write it: "TZS 90,000", "$12.50". */
export function formatSpend(amount: number | undefined, currency?: string): string {
  const code = currencyCode(currency).toUpperCase();
  if (!/^[A-Z]{3}$/.test(code)) return `${code} ${formatNumber(amount || 0)}`;
  const format =
    formats.get(code) ??
    new Intl.NumberFormat('en-US', {
      style: 'currency',
      currency: code,
      maximumFractionDigits: code === 'TZS' ? 0 : 2,
    });
  formats.set(code, format);
  return format.format(amount || 0).replace('\u00A0', ' ');
}

/** Currencies stand side by side, and are never added. */
export function formatSpends(byCurrency: Counts, zeroCurrency: string): string {
  const codes = Object.keys(byCurrency)
    .filter((code) => (byCurrency[code] ?? 0) > 0)
    .sort();
  if (codes.length === 0) return formatSpend(0, zeroCurrency);
  const shown = codes.slice(0, 2).map((code) => formatSpend(byCurrency[code], code));
  return shown.join(' + ') + (codes.length > 2 ? ' +' : '');
}

export const formatCompact = (count: number) => compact.format(count);

export function budgetText({ budgetTzs, budgetType }: Budgeted, currency?: string): string {
  if (!budgetTzs) return '—';
  const amount = formatSpend(budgetTzs, currency);
  return budgetType === 'lifetime'
    ? lang(`${amount} in total`, `${amount} kwa jumla`)
    : lang(`${amount} a day`, `${amount} kwa siku`);
}
