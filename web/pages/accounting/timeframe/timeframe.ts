import { signal } from '@preact/signals';

/** The days that every list and figure of the page is narrowed to, both included. None means all time. */
export const activeRange = signal<{ start: string; end: string } | undefined>(undefined);

/** A record without a date stays in every timeframe. */
export function isInTimeframe(date: string | undefined): boolean {
  const range = activeRange.value;
  const day = date?.slice(0, 10);
  return !range || !day || (day >= range.start && day <= range.end);
}
