/*
 * Turns summed insights into six tiles with their text already formatted. The totals give the
 * values and the days give the series, while resultSummary words the two result tiles. The
 * dashboard and the home figures both draw on it, so they show the same text for the same
 * insights.
 */
import { Coins, Eye, MousePointerClick, Target, TrendingUp, Wallet, type LucideIcon } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { metricCatalogue, scopeCurrency } from '../figures/figure-scope.ts';
import { clickRate, type Insights, percentText, roasText, trendCurrency } from '../figures/figures.ts';
import { resultSummary } from '../figures/results.ts';
import { formatCompact, formatSpends } from '../frame/ads-money.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';

export interface FigureTile {
  label: string;
  icon: LucideIcon;
  value: string;
  caption?: string;
  /**
   * One plain number a day, in the order of `days`; absent where there is no daily line to draw.
   */
  series?: number[] | undefined;
  /**
   * Makes the drawer add the counts by result type and the note on goals.
   */
  isOfResults?: boolean;
}

export function figureTiles({ totals, days }: Insights) {
  const summary = resultSummary(metricCatalogue.data, totals);
  // The series keeps to one currency even when the value names several: with 40 USD and 9,000 TZS
  // it follows the shillings, and a day with only dollars counts as 0.
  const currency = trendCurrency(totals);
  // Unless the totals come down to a single result, both result tiles go without a series.
  const daily = summary.single ? days.map((day) => resultSummary(metricCatalogue.data, day)) : undefined;
  // `satisfies` checks each tile but keeps the exact keys, so callers can read `spend` or `roas`
  // without allowing for undefined.
  return {
    spend: {
      label: lang('Ad spend', 'Matumizi ya matangazo'),
      icon: Wallet,
      value: formatSpends(totals.spends, scopeCurrency()),
      series: days.map(({ spends }) => spends[currency] ?? 0),
    },
    impr: {
      label: ADS_WORDS.impressions(),
      icon: Eye,
      value: formatCompact(totals.impressions),
      series: days.map(({ impressions }) => impressions),
    },
    ctr: {
      label: 'CTR',
      icon: MousePointerClick,
      value: percentText(clickRate(totals)),
      caption: lang(
        `${formatNumber(totals.clicks)} ${totals.clicks === 1 ? 'click' : 'clicks'}`,
        `mibofyo ${formatNumber(totals.clicks)}`,
      ),
      series: days.map(clickRate),
    },
    results: {
      label: summary.label,
      icon: Target,
      value: summary.value,
      series: daily?.map(({ count }) => count),
      isOfResults: true,
    },
    cpr: {
      label: summary.costLabel,
      icon: Coins,
      value: summary.costText,
      series: daily?.map(({ cost }) => cost),
      isOfResults: true,
    },
    roas: { label: 'ROAS', icon: TrendingUp, value: roasText(totals) },
  } satisfies Record<string, FigureTile>;
}
