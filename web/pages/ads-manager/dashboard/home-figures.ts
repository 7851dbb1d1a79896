/*
 * Sums up the ads for use outside the dashboard, as a headline, a pill, a ticker and a next step.
 * It formats through figureTiles and reads the same filters and dates as the dashboard.
 */
import { Target } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { HomeFigures } from '#shell/page-declaration.ts';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { accounts } from '../ads-data.ts';
import { insightsInView } from '../figures/figure-period.ts';
import { metricCatalogue } from '../figures/figure-scope.ts';
import { costPerResultWord, resultShort } from '../figures/results.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { figureTiles } from './figure-tiles.ts';

export function nextStep(): NextStep | undefined {
  // Data that has not loaded gives undefined, which also differs from 0. The prompt to connect
  // thus shows only once the list is known to be empty, and does not flash up during loading.
  if (accounts().data?.length !== 0) return undefined;
  return {
    text: lang(
      'Connect Meta, Google, X or LinkedIn to run ads from here.',
      'Unganisha Meta, Google, X au LinkedIn ili utangaze kutoka hapa.',
    ),
    label: lang('Connect a platform', 'Unganisha jukwaa'),
    run: () => showSection('accounts'),
  };
}

export function figures(): HomeFigures {
  // Uses the plain function, since a hook such as useInsightsInView works only while a component
  // renders. Until data arrives, the labels are returned with undefined values.
  const insights = insightsInView().data;
  const tiles = insights && figureTiles(insights);
  const results = insights && resultShort(metricCatalogue.data, insights.totals.results);
  return {
    headline: { label: lang('Ad spend', 'Matumizi ya matangazo'), value: tiles?.spend.value },
    pill: { label: '', value: results, icon: Target, tone: 'pos' },
    ticker: [
      { label: ADS_WORDS.impressions(), value: tiles?.impr.value },
      { label: 'CTR', value: tiles?.ctr.value },
      { label: costPerResultWord(), value: tiles?.cpr.value },
      { label: 'ROAS', value: tiles?.roas.value },
    ],
    nextStep: nextStep(),
  };
}
