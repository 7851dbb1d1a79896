export function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}

/** 25 for 1 of 4. A share of nothing is 0, never NaN. */
export function percentOf(part: number, whole: number): number {
  return whole ? (part / whole) * 100 : 0;
}

export function wholePercentOf(part: number, whole: number): number {
  return Math.round(percentOf(part, whole));
}
