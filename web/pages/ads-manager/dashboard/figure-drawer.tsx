/*
 * Opens a drawer with the details behind one dashboard tile. The value and daily series come from
 * the tile and the result counts from the totals, while the date range and the metric names are
 * read from shared state.
 */
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { rangeText } from '../figures/figure-period.ts';
import { metricCatalogue } from '../figures/figure-scope.ts';
import { type Figures, spentCurrencies } from '../figures/figures.ts';
import { resultLabel, withResults } from '../figures/results.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { type InfoRow, openInfoDrawer } from '../frame/info-drawer.tsx';
import type { FigureTile } from './figure-tiles.ts';

/**
 * Counts only currencies with spend other than zero: 0 USD and 500 TZS give "TZS", 5 USD and 500
 * TZS give the wording for mixed currencies, and no spend at all gives "TZS".
 */
export function currencyMode(totals: Figures): string {
  const spent = spentCurrencies(totals);
  return spent.length > 1 ? ADS_WORDS.mixedCurrencies() : (spent[0] ?? 'TZS');
}

export function openFigureDrawer({ label, value, series, isOfResults }: FigureTile, totals: Figures) {
  // Built outside the function given to openInfoDrawer, so the counts and labels stay as they were
  // when the drawer was opened.
  const byType = withResults(totals.results).map(([type, count]): InfoRow => [
    resultLabel(metricCatalogue.data, type),
    formatNumber(count),
  ]);
  // The raw values are the last 14 days at most; a tile without a series, such as ROAS, passes
  // undefined.
  return openInfoDrawer(() => ({
    kind: lang('Dashboard metric', 'Kipimo cha dashibodi'),
    title: label,
    rows: [
      [ADS_WORDS.currentValue(), value],
      [ADS_WORDS.dateRange(), rangeText()],
      [WORDS.currency(), currencyMode(totals)],
      ...(isOfResults ? byType : []),
    ],
    raw: series?.slice(-14),
    rawLabel: lang('Daily values', 'Thamani za kila siku'),
    children: isOfResults && (
      <p class="muted">
        {lang(
          'Each campaign counts the result of the goal it was set up for: link clicks for "Visit my site", conversations for "Talk to me", leads for "Get contacts", purchases for "Buy online", people reached for "Be seen", ThruPlays for "Watch my video". Different goals are listed apart, never added together.',
          'Kila kampeni huhesabu matokeo ya lengo lake: mibofyo ya kiungo, mazungumzo, wateja watarajiwa, manunuzi, watu waliofikiwa au video zilizotazamwa. Malengo tofauti huorodheshwa peke yake, hayajumlishwi.',
        )}
      </p>
    ),
  }));
}
