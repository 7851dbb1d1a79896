/*
 * Works out how full the storage is, as a whole percentage with a matching tone.
 */
import { wholePercentOf } from '#contract/numbers.ts';
import type { StorageUsage } from '#contract/tenants/usage.ts';
import type { Tone } from '#ui/theme/tone.ts';

const DEFAULT_QUOTA_MB = 2048;

function toneOf(percent: number): Tone {
  if (percent >= 90) return 'danger';
  return percent >= 70 ? 'warning' : 'success';
}

export function storageLevel({ totalUsedMb = 0, totalQuotaMb }: StorageUsage) {
  // A quota of zero counts as absent too, so the percentage is not taken of zero.
  const quotaMb = totalQuotaMb || DEFAULT_QUOTA_MB;
  const percent = wholePercentOf(totalUsedMb, quotaMb);
  return { usedMb: totalUsedMb, quotaMb, percent, tone: toneOf(percent) };
}
