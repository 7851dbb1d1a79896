const UNITS = [
  [1e12, 'T'],
  [1e9, 'B'],
  [1e6, 'M'],
] as const;

/** 999, 12K, 2.5M, 25M */
export function formatShort(value: number): string {
  const size = Math.abs(value);
  const unit = UNITS.find(([least]) => size >= least);
  if (unit) return `${(value / unit[0]).toFixed(size >= unit[0] * 10 ? 0 : 1)}${unit[1]}`;
  return size >= 1000 ? `${(value / 1000).toFixed(0)}K` : String(Math.round(value));
}

/** About five round values that span zero and every value, lowest first. */
export function axisTicks(values: readonly number[]): number[] {
  const lowest = Math.min(0, ...values);
  const highest = Math.max(0, ...values);
  // Steps finer than the short format can tell apart would repeat a label: 1K, 2K, 2K.
  const rough = Math.max((highest - lowest) / 4, Math.max(highest, -lowest) > 1000 ? 1000 : 1);
  const magnitude = 10 ** Math.floor(Math.log10(rough));
  const step = magnitude * ([1, 2, 5].find((factor) => factor * magnitude >= rough) ?? 10);
  const first = Math.floor(lowest / step);
  const last = Math.max(Math.ceil(highest / step), first + 1);
  return Array.from({ length: last - first + 1 }, (_, index) => (first + index) * step);
}

export function seriesColor(chosen: { color?: string }, index: number): string {
  return chosen.color ?? `var(--series-${(index % 8) + 1})`;
}
