/*
 * Turns leads and deals into the numbers behind the dashboard's charts. The functions keep no
 * state, and the day and the exchange rate come in as arguments, so a caller decides both. Widths
 * are for drawing and are raised to a minimum, so the counts and shares are the figures to print.
 */
import { calendarDay, lastSixMonths } from '#contract/calendar-day.ts';
import type { Lead } from '#contract/crm/lead.ts';
import type { Deal } from '#contract/crm/pipeline-requests.ts';
import { sumBy, toAmount } from '#contract/money.ts';
import { wholePercentOf } from '#contract/numbers.ts';

/**
 * The rows come out in this order. Lost leads have no row.
 */
const FUNNEL = [
  ['lead', 'info'],
  ['qualified', 'info'],
  ['proposal', 'warning'],
  ['negotiation', 'danger'],
  ['won', 'success'],
] as const;

/** A share counts the lost leads too. A width is measured against the fullest row, and never quite vanishes. */
export function funnelRows(leads: readonly Pick<Lead, 'status'>[]) {
  const rows = FUNNEL.map(([status, tone]) => ({
    status,
    tone,
    count: leads.filter((lead) => lead.status === status).length,
  }));
  // There are always five rows, so Math.max has something to compare; without leads it gives 0.
  const fullest = Math.max(...rows.map(({ count }) => count));
  // One lead beside a fullest row of 100 is drawn 8 wide instead of 1, and an empty row 2 wide.
  return rows.map((row) => ({
    ...row,
    share: wholePercentOf(row.count, leads.length),
    width: Math.max(wholePercentOf(row.count, fullest), row.count > 0 ? 8 : 2),
  }));
}

export function sourceRows(leads: readonly Pick<Lead, 'source'>[]) {
  // Leads without a source share one group.
  const rows = Array.from(
    Map.groupBy(leads, ({ source }) => source || ''),
    ([source, { length }]) => ({ source, count: length }),
  ).toSorted((first, second) => second.count - first.count);
  // The sort has put the largest count first, so every width is measured against it: counts of 40
  // and 2 give 100 and 10, the latter raised from 5.
  return rows.map((row) => ({ ...row, width: Math.max(wholePercentOf(row.count, rows[0]?.count ?? 0), 10) }));
}

/** In shillings, by the month in which each deal was made. */
export function monthlyValues(deals: readonly Deal[], day: string, rateOf: (deal: Deal) => number) {
  return lastSixMonths(day).map((month) => {
    // Year and month are compared together, such as 2026-06, so the same month of another year
    // does not match.
    const made = deals.filter(({ createdAt }) => calendarDay(createdAt).startsWith(month.slice(0, 7)));
    // dealValue steps in when value is missing or 0. Each deal is converted before adding, since
    // the currencies may differ.
    return { month, value: sumBy(made, (deal) => toAmount(deal.value || deal.dealValue) * rateOf(deal)) };
  });
}
