import { addDays, calendarDay, startOfMonth, today } from '../calendar-day.ts';
import type { Guest } from './guest.ts';

const DAYS_BACK: Partial<Record<string, number>> = { yesterday: 1, '7d': 6, '30d': 29 };

/** A guest without a readable date of adding is in no window. */
export function addedIn(window: string | undefined): (guest: Guest) => boolean {
  if (!window || window === 'all') return () => true;
  const first = window === 'month' ? startOfMonth(today()) : addDays(today(), -(DAYS_BACK[window] ?? 0));
  return ({ createdAt }) => {
    const day = calendarDay(createdAt);
    return window === 'yesterday' ? day === first : day >= first;
  };
}
