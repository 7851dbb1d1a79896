import { platformOf } from '#contract/ads-manager/campaign.ts';
import {
  addCounts,
  type Counts,
  type InsightPeriod,
  type InsightRow,
  type Metric,
  rowResults,
} from '#contract/ads-manager/insight.ts';
import { addDays, daysBetween } from '#contract/calendar-day.ts';
import { currencyCode } from '#contract/money.ts';

/** Insight rows added up. Currencies and result types stay apart. */
export interface Figures {
  spends: Counts;
  impressions: number;
  clicks: number;
  results: Counts;
  metrics: Counts;
  /** What the platform gives for the whole window, since it is no sum of days: the people reached, and how often. */
  window: Counts;
  rowCount: number;
}

export interface DayFigures extends Figures {
  date: string;
}

export interface Insights {
  totals: Figures;
  /** Oldest first, without gaps. */
  days: DayFigures[];
  byPlatform: Map<string, Figures>;
  /** Campaigns, ad sets and ads. */
  byEntity: Map<string, Figures>;
  rowCount: number;
}

const MOST_FILLED_DAYS = 800;

const noFigures = (): Figures => ({
  spends: {},
  impressions: 0,
  clicks: 0,
  results: {},
  metrics: {},
  window: {},
  rowCount: 0,
});

function addRow(sum: Figures, row: InsightRow): void {
  const currency = currencyCode(row.currency).toUpperCase();
  sum.spends[currency] = (sum.spends[currency] ?? 0) + (Number(row.spendTzs) || 0);
  sum.impressions += Number(row.impressions) || 0;
  sum.clicks += Number(row.clicks) || 0;
  addCounts(sum.results, rowResults(row));
  addCounts(sum.metrics, row.metrics);
  sum.rowCount += 1;
}

function sumsBy(rows: readonly InsightRow[], keyOf: (row: InsightRow) => string | undefined): Map<string, Figures> {
  const sums = new Map<string, Figures>();
  for (const row of rows) {
    const key = keyOf(row);
    if (!key) continue;
    const sum = sums.get(key) ?? noFigures();
    sums.set(key, sum);
    addRow(sum, row);
  }
  return sums;
}

/** Gaps are filled with zero rows for 800 days; a day that has figures is always kept. */
function fillDays(byDay: ReadonlyMap<string, Figures>): DayFigures[] {
  const dates = [...byDay.keys()].filter((date) => /^\d{4}-\d\d-\d\d$/.test(date)).sort();
  const [first = '', last = ''] = [dates[0], dates.at(-1)];
  const span = first ? Math.min(daysBetween(first, last) + 1, MOST_FILLED_DAYS) : 0;
  const walked = Array.from({ length: span }, (_, index) => addDays(first, index));
  return [...new Set([...walked, ...dates])].map((date) => ({ ...(byDay.get(date) ?? noFigures()), date }));
}

/** The same spend is reported at every level, so each platform is counted at the highest that it gives. */
function countedOnce(rows: readonly InsightRow[]): InsightRow[] {
  return [...Map.groupBy(rows, platformOf).values()].flatMap((own) => {
    const byLevel = Map.groupBy(own, ({ scope }) => scope?.level);
    return byLevel.get('account') ?? byLevel.get('campaign') ?? byLevel.get('adset') ?? own;
  });
}

export function sumInsights(rows: readonly InsightRow[] = [], periods: readonly InsightPeriod[] = []): Insights {
  const counted = countedOnce(rows);
  const byEntity = sumsBy(rows, ({ scope }) => (scope?.level === 'account' ? undefined : scope?.entityId));
  for (const { scope, reach, frequency } of periods) {
    const figures = byEntity.get(scope?.entityId ?? '');
    if (figures && reach) figures.window = { reach, ...(frequency && { frequency }) };
  }
  return {
    totals: sumsBy(counted, () => 'all').get('all') ?? noFigures(),
    days: fillDays(sumsBy(counted, ({ date }) => date?.slice(0, 10))),
    byPlatform: sumsBy(counted, platformOf),
    byEntity,
    rowCount: counted.length,
  };
}

/** Days of a figure that has no sum, such as the people reached, are not added up: without one for all of them it is unknown. */
export function metricValue({ key, additive }: Pick<Metric, 'key' | 'additive'>, figures: Figures): number | undefined {
  const { window, metrics, rowCount } = figures;
  return window[key] ?? (additive === false && rowCount > 1 ? undefined : metrics[key]);
}

export const spentCurrencies = ({ spends }: Figures) => Object.keys(spends).filter((code) => spends[code]);

/** Absent when the spend is in several currencies, and so has no one amount. */
export function soleSpend(figures: Figures): { amount: number; currency: string } | undefined {
  const spent = spentCurrencies(figures);
  const currency = spent[0] ?? Object.keys(figures.spends)[0];
  return currency && spent.length < 2 ? { amount: figures.spends[currency] ?? 0, currency } : undefined;
}

/** The currency that a trend is drawn in: shillings where any were spent. */
export function trendCurrency(totals: Figures): string {
  const spent = spentCurrencies(totals);
  return spent.includes('TZS') ? 'TZS' : (spent[0] ?? 'TZS');
}

export const clickRate = ({ clicks, impressions }: Figures) => (impressions ? (clicks / impressions) * 100 : 0);

export const percentText = (rate: number) => `${rate.toFixed(2)}%`;

export function roasText(figures: Figures): string {
  const [spend, value] = [soleSpend(figures)?.amount, figures.metrics.purchaseValue];
  return spend && value ? (value / spend).toFixed(2) : '—';
}
