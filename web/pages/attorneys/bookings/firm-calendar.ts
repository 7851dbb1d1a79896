/*
 * Holds the month on show and the calendar data for it, shared by whoever imports them.
 */
import { signal } from '@preact/signals';
import { endOfMonth, startOfMonth, today } from '#contract/calendar-day.ts';
import { follow } from '#core/requests/changes.ts';
import { createResource } from '#core/requests/resource.ts';
import { firm } from '../firm-data.ts';

/** Its first day. */
export const shownMonth = signal(startOfMonth(today()));

/** The month's first and last moment on the device's clock. */
function monthWindow(firstDay: string) {
  // A time without a zone is read as local: at UTC+3, January 2026 starts at
  // 2025-12-31T21:00:00.000Z.
  return {
    from: new Date(`${firstDay}T00:00`).toISOString(),
    to: new Date(`${endOfMonth(firstDay)}T23:59:59.999`).toISOString(),
  };
}

/**
 * peek reads the month without subscribing to it, so reloading is left to showMonth.
 */
export const firmCalendar = follow(
  createResource(() => firm.call('GET /attorneys/calendar', { query: monthWindow(shownMonth.peek()) })),
  '/attorneys',
  '/teamwork',
);

export function showMonth(firstDay: string): void {
  // The month must be set before the reload, because the request reads it when it runs.
  shownMonth.value = firstDay;
  void firmCalendar.reload();
}
