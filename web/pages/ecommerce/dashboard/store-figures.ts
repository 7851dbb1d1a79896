/*
 * Turns order rows into the store's figures: revenue, counts by status, series by day or month,
 * and the conversion rate. The functions are pure, and callers pass in today's date.
 */
import { addDays, calendarDay, lastSixMonths } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';
import type { OrderRow } from '../orders/order-row.ts';

const DAYS_SHOWN = 30;

/**
 * A negative `earned` counts as 0, so one order cannot lower the sum of the others.
 */
export const revenueOf = (orders: readonly OrderRow[]) => sumBy(orders, ({ earned }) => Math.max(earned, 0));

export const stands = ({ status }: OrderRow) => status.toLowerCase() !== 'cancelled';

/** Each period is a day, or a month written 2026-03. */
function seriesOver(periods: string[], orders: readonly OrderRow[]) {
  // The length of the first period sets the grouping: 10 characters keep the day, 7 cut
  // '2026-03-01' to '2026-03'.
  const byPeriod = Map.groupBy(orders, ({ createdAt }) => calendarDay(createdAt).slice(0, periods[0]?.length));
  // A period without orders gets an empty group, so the arrays stay aligned.
  const groups = periods.map((period) => byPeriod.get(period) ?? []);
  return { periods, revenue: groups.map(revenueOf), counts: groups.map((group) => group.filter(stands).length) };
}

export function monthlySeries(orders: readonly OrderRow[], today: string) {
  return seriesOver(
    lastSixMonths(today).map((firstDay) => firstDay.slice(0, 7)),
    orders,
  );
}

export function dailySeries(orders: readonly OrderRow[], today: string) {
  // Runs from 29 days ago (index 0) to today (index 29).
  return seriesOver(
    Array.from({ length: DAYS_SHOWN }, (_, index) => addDays(today, index + 1 - DAYS_SHOWN)),
    orders,
  );
}

export const countOf = (orders: readonly OrderRow[], status: string) =>
  orders.filter((order) => order.status.toLowerCase() === status).length;

/** A customer who orders again counts once, so that the rate never passes 100%. */
export function conversionRate(orders: readonly OrderRow[], customerCount: number): string {
  // An order with neither customer id nor name counts as a buyer of its own.
  const buyers = new Set(
    orders.filter(stands).map(({ customerId, customerName, id }) => customerId || customerName || id),
  ).size;
  return customerCount > 0 ? `${percentOf(Math.min(buyers, customerCount), customerCount).toFixed(1)}%` : '—';
}
