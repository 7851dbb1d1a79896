import type { BillingCycle, RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { addDays, addMonths, endOfMonth, startOfMonth } from '#contract/calendar-day.ts';

const MONTHS: Partial<Record<BillingCycle, number>> = { monthly: 1, quarterly: 3, semiannual: 6, yearly: 12 };
const DAYS: Partial<Record<BillingCycle, number>> = { weekly: 7, biweekly: 14 };

type Cycle = Pick<RecurringSchedule, 'billingCycle' | 'customDays' | 'billingDay'>;

export function dayOfMonth(day: string): number {
  return Number(day.slice(8));
}

export function billingDayAfter(day: string, { billingCycle, customDays = 1, billingDay }: Cycle): string {
  const months = MONTHS[billingCycle];
  if (!months) return addDays(day, DAYS[billingCycle] ?? customDays);
  const month = addMonths(startOfMonth(day), months);
  return addDays(month, Math.min(billingDay, dayOfMonth(endOfMonth(month))) - 1);
}

/** Steps on from `day` until `earliest` is reached, passing over the billing days in between. */
export function billingDayFrom(day: string, earliest: string, cycle: Cycle): string {
  let next = day;
  while (next < earliest) next = billingDayAfter(next, cycle);
  return next;
}
