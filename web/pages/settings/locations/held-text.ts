/*
 * Words the record and stock counts of a location as one short phrase for the delete dialog.
 */
import type { HeldSummary } from '#contract/company/location-trash.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';

function heldCount(count: number, noun: string, swahiliNoun: string): string {
  // Empty parts are filtered out before joining, so 0 records and 3 stock items give '3 stock
  // items' without a separator.
  if (count <= 0) return '';
  const figure = formatNumber(count);
  return lang(`${figure} ${noun}${count === 1 ? '' : 's'}`, `${swahiliNoun} ${figure}`);
}

/** "12 records · 1 stock item", or empty when the location held nothing. */
export function heldText(summary: HeldSummary | undefined): string {
  return [
    heldCount(summary?.totalRecords ?? 0, 'record', 'kumbukumbu'),
    heldCount(summary?.stock.items ?? 0, 'stock item', 'bidhaa'),
  ]
    .filter(Boolean)
    .join(' · ');
}
