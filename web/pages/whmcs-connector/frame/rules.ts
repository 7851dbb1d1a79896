import { currencyCode, sumBy } from '#contract/money.ts';
import { formatMoney } from '#core/money.ts';

export function randomText(letters: string, length: number): string {
  return Array.from(crypto.getRandomValues(new Uint32Array(length)), (draw) => letters[draw % letters.length]).join('');
}

export function totalsByCurrency<Entry extends { currencyCode?: string }>(
  rows: Entry[],
  amountOf: (row: Entry) => number | null | undefined,
): string {
  const groups = Map.groupBy(rows, (row) => currencyCode(row.currencyCode));
  return Array.from(groups, ([currency, held]) => formatMoney(sumBy(held, amountOf), currency)).join(' + ');
}

export const splitList = (text: string, separator: string) =>
  text
    .split(separator)
    .map((entry) => entry.trim())
    .filter(Boolean);
