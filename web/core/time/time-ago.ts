/*
 * Words an elapsed time in its largest whole unit, from minutes to days, in English or Swahili.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#contract/durations.ts';
import { lang } from '../language.ts';

const swahiliAgo = (unit: string, count: number) => `${unit} ${count} ${count === 1 ? 'iliyopita' : 'zilizopita'}`;

export function elapsedInWords(elapsedMs: number): string {
  // Rounds down: 90 minutes divided by an hour gives 1, hence "1h ago".
  const whole = (unit: number) => Math.floor(elapsedMs / unit);
  if (elapsedMs < MINUTE_MS) return lang('just now', 'sasa hivi');
  if (elapsedMs < HOUR_MS) return lang(`${whole(MINUTE_MS)}m ago`, swahiliAgo('dakika', whole(MINUTE_MS)));
  if (elapsedMs < DAY_MS) return lang(`${whole(HOUR_MS)}h ago`, swahiliAgo('saa', whole(HOUR_MS)));
  return lang(`${whole(DAY_MS)}d ago`, swahiliAgo('siku', whole(DAY_MS)));
}

/** Empty for a moment that is unreadable or still to come. */
export function timeAgo(moment: string): string {
  const elapsed = Date.now() - Date.parse(moment);
  // An unreadable moment parses to NaN, which fails this comparison just as a future one does.
  return elapsed >= 0 ? elapsedInWords(elapsed) : '';
}
