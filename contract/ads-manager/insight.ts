export type Counts = Record<string, number>;

export interface InsightRow {
  /** A row of the level `account` holds an account's totals. */
  scope?: { entityId?: string; level?: string };
  date?: string;
  platform?: string;
  currency?: string;
  /** Despite its name, in the row's currency. */
  spendTzs?: number;
  impressions?: number;
  clicks?: number;
  /** By catalogue key; a result's count is under `r:` and its type. */
  metrics?: Counts;
  /** Only on rows from before result types. */
  conversions?: number;
  leads?: number;
}

/** People reached over the whole window, which is never a sum of days. */
export interface InsightPeriod {
  scope?: { entityId?: string };
  reach?: number;
  frequency?: number;
}

export interface Metric {
  key: string;
  label: string;
  labelSw?: string;
  hint?: string;
  group: string;
  platforms: string[];
  additive?: boolean;
  format?: 'money' | 'decimal';
}

export interface MetricCatalogue {
  metrics: Metric[];
  resultTypes?: { key: string; label: string; labelSw?: string; costLabel?: string; costLabelSw?: string }[];
  /** The result types whose cost is given for 1,000. */
  perThousand?: string[];
}

export function addCounts(sum: Counts, counts: Counts = {}): Counts {
  for (const key in counts) sum[key] = (sum[key] ?? 0) + (Number(counts[key]) || 0);
  return sum;
}

export function rowResults({ metrics, conversions, leads }: InsightRow): Counts {
  if (!metrics) {
    const count = conversions || leads;
    return count ? { conversions: count } : {};
  }
  const results: Counts = {};
  for (const key in metrics) if (key.startsWith('r:')) results[key.slice(2)] = Number(metrics[key]) || 0;
  return results;
}
