/*
 * Moves compliance renewals whose day has passed to their next date. For each one it works out the
 * next day from the frequency, replaces the pending reminders and notes the move on the matter's
 * timeline.
 */
import type { BillingCycle } from '#contract/accounting/recurring-schedule.ts';
import type { Compliance } from '#contract/attorneys/case-records.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay, daysBetween, formatDayFirst, startOfDay, today } from '#contract/calendar-day.ts';
import { DAY_MS } from '#contract/durations.ts';
import { billingDayFrom, dayOfMonth } from '#server/accounting/recurring/billing-cycle.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { matters } from '../firm-records.ts';
import { matterStatuses } from '../firm-terms-area.ts';
import { compliances, noteOnTimeline } from './case-file-records.ts';
import { complianceDate } from './court-dates.ts';
import { cancelReminders, planReminders } from './reminders.ts';

/**
 * Translates the frequency of a renewal into the billing cycle that computes its next date. A
 * frequency without an entry, such as `once`, does not come round again.
 */
const CYCLES: Partial<Record<Required<Compliance>['renewalFrequency'], BillingCycle>> = {
  monthly: 'monthly',
  quarterly: 'quarterly',
  biannual: 'semiannual',
  annual: 'yearly',
};

/** Once its day is over, a renewal that comes round again waits for the next one, of which its client is reminded too. */
export function moveRenewalsOn(context: TenantContext): void {
  // An empty date sorts before `'0'`, while a written date starts with a digit, so the lower bound
  // leaves out profiles without a date.
  for (const profile of compliances.list(context, { renewalAt: { from: '0', to: startOfDay(today()) } })) {
    const { complianceId, matterId, renewalAt = '', renewalFrequency = 'once', engagementSubtype } = profile;
    const billingCycle = CYCLES[renewalFrequency];
    const day = calendarDay(renewalAt);
    // A renewal due today is not over yet. One in a closed matter stays where it is, and is picked
    // up by a later run if the matter is opened again.
    if (
      !billingCycle ||
      day >= today() ||
      matterStatuses.find(context, matters.find(context, matterId)?.status)?.closes
    )
      continue;
    // The day of the month is fixed at the first move. Without it, a monthly renewal of the 31st
    // that lands on 28 February would go on from the 28th.
    const renewalDay = profile.renewalDay ?? dayOfMonth(day);
    const next = billingDayFrom(day, today(), { billingCycle, billingDay: renewalDay });
    // Shifts by whole days, so the time of day stays: 09:00 UTC on 10 January 2025 plus 90 days is
    // 09:00 UTC on 10 April.
    const moved = new Date(Date.parse(renewalAt) + daysBetween(day, next) * DAY_MS).toISOString();
    cancelReminders(context, complianceId, 'deadline_moved');
    // The update runs first, and the reminders are planned from the record that it returns.
    planReminders(context, complianceDate(compliances.update(context, complianceId, { renewalAt: moved, renewalDay })));
    const [past, ahead] = [formatDayFirst(day), formatDayFirst(next)];
    noteOnTimeline(context, matterId, {
      kind: 'update',
      title: inBoth([
        `${engagementSubtype || 'Renewal'}: ${past} has passed, the next date is ${ahead}`,
        `${engagementSubtype || 'Uhuishaji'}: ${past} imepita, tarehe ijayo ni ${ahead}`,
      ]),
    });
  }
}
