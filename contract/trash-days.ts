import { DAY_MS } from './durations.ts';
import { clamp } from './numbers.ts';

/** How long a trash that empties itself keeps an entry. */
export const TRASH_DAYS = 30;

export function trashDaysLeft(deletedAt: string, keptDays = TRASH_DAYS, now = Date.now()): number {
  const daysGone = (now - Date.parse(deletedAt)) / DAY_MS;
  return clamp(Math.ceil(keptDays - daysGone), 0, keptDays);
}
