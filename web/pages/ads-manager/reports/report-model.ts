/*
 * Turns insights into one report object, and that object into CSV rows and a file name.
 * buildReport sends totals, platforms, campaigns and days through the same line function, so
 * figures are rounded and worded alike in each breakdown. The CSV side reads the finished report
 * and calculates no figures of its own.
 */
import { platformLabel } from '#contract/ads-manager/account.ts';
import { type Campaign, platformOf } from '#contract/ads-manager/campaign.ts';
import type { MetricCatalogue } from '#contract/ads-manager/insight.ts';
import type { CsvCell } from '#contract/files/csv.ts';
import { roundMoney } from '#contract/money.ts';
import {
  clickRate,
  type Figures,
  type Insights,
  roasText,
  soleSpend,
  spentCurrencies,
  trendCurrency,
} from '../figures/figures.ts';
import { resultSummary } from '../figures/results.ts';
import { formatSpends } from '../frame/ads-money.ts';

interface ReportSources {
  insights: Insights;
  campaigns: readonly Campaign[];
  catalogue: Partial<MetricCatalogue> | undefined;
  zeroCurrency: string;
  scope: string;
  rangeLabel: string;
}

export function buildReport({ insights, campaigns, catalogue, zeroCurrency, scope, rangeLabel }: ReportSources) {
  // resultCount is a number only where resultSummary reports a single result; otherwise the text
  // takes its place. Without impressions ctr is the text '0', not '0.00'.
  function line(figures: Figures) {
    const { single, count, text, costText } = resultSummary(catalogue, figures);
    return {
      figures,
      spendLabel: formatSpends(figures.spends, zeroCurrency),
      results: text,
      resultCount: single ? count : text,
      cpr: costText,
      roas: roasText(figures),
      impr: Math.round(figures.impressions),
      clicks: Math.round(figures.clicks),
      ctr: figures.impressions ? clickRate(figures).toFixed(2) : '0',
    };
  }
  // Judged on the totals and not day by day, so the daily spend column holds one kind of value.
  // With two currencies in the period, even a day that spent in one keeps its label.
  const isMixed = spentCurrencies(insights.totals).length > 1;
  const currency = trendCurrency(insights.totals);
  // Campaigns end up sorted by impressions, highest first, and the report page relies on that when
  // it cuts the list.
  return {
    scope,
    rangeLabel,
    totals: line(insights.totals),
    platforms: [...insights.byPlatform].map(([key, figures]) => ({ key, name: platformLabel(key), ...line(figures) })),
    campaigns: campaigns
      .flatMap((campaign) => {
        // A campaign without insights is left out, not listed with zeros: the empty array vanishes
        // in flatMap.
        const figures = insights.byEntity.get(campaign.campaignId);
        return figures
          ? [{ name: campaign.name, platform: platformLabel(platformOf(campaign)), ...line(figures) }]
          : [];
      })
      .sort((first, second) => second.impr - first.impr),
    // A plain number would add currencies, so days in several keep their label.
    daily: insights.days.map((day) => {
      // The spread has to come first, so that the label made with the trend currency replaces the
      // one from line. A day without spend becomes 0 unless the period is mixed.
      const own = line(day);
      return {
        ...own,
        date: day.date,
        spendLabel: formatSpends(day.spends, currency),
        spend: isMixed ? own.spendLabel : roundMoney(soleSpend(day)?.amount ?? 0),
      };
    }),
  };
}

export type AdsReport = ReturnType<typeof buildReport>;

/**
 * Each header row must keep the order of the cells mapped beneath it. Empty arrays separate the
 * blocks, and campaigns and days are written uncut.
 */
export function reportCsvRows({ scope, rangeLabel, totals, platforms, campaigns, daily }: AdsReport): CsvCell[][] {
  return [
    ['Ads Manager Report'],
    ['Workspace / client', scope],
    ['Date range', rangeLabel],
    [],
    ['Totals'],
    ['Spend', totals.spendLabel],
    ['Results', totals.results],
    ['Cost per result', totals.cpr],
    ['ROAS', totals.roas],
    ['Impressions', totals.impr],
    ['Clicks', totals.clicks],
    ['CTR %', totals.ctr],
    [],
    ['Platform', 'Spend', 'Impressions', 'Clicks', 'CTR %', 'Results', 'CPR'],
    ...platforms.map((row) => [row.name, row.spendLabel, row.impr, row.clicks, row.ctr, row.results, row.cpr]),
    [],
    ['Campaign', 'Platform', 'Spend', 'Results', 'CPA', 'ROAS'],
    ...campaigns.map((row) => [row.name, row.platform, row.spendLabel, row.results, row.cpr, row.roas]),
    [],
    ['Date', 'Spend', 'Results', 'Impressions', 'Clicks'],
    ...daily.map((row) => [row.date, row.spend, row.resultCount, row.impr, row.clicks]),
  ];
}

/**
 * Each run of other characters becomes one hyphen, so '1 Jan - 7 Jan' gives
 * ads-report-1-jan-7-jan.csv.
 */
export const reportFileName = ({ rangeLabel }: AdsReport) =>
  `ads-report-${(rangeLabel || 'all').replaceAll(/[^a-z\d]+/gi, '-').toLowerCase()}.csv`;
