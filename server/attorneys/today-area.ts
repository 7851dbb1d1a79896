/*
 * Gathers what a firm needs to see at the start of a day into one answer: hearings, appointments,
 * coming renewals, open cases and unpaid invoices. Each part comes from its own records and is
 * narrowed here, by status, by sight of the case or by the right to see money.
 */
import type { RenewalDue, TodaySummary } from '#contract/attorneys/firm-requests.ts';
import { isOpenCase } from '#contract/attorneys/matter.ts';
import { addDays, endOfDay, startOfDay, today } from '#contract/calendar-day.ts';
import { roundMoney } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { appointmentsBetween } from './bookings/appointments.ts';
import { inSight, visibleMatters, withCaseNames } from './case-access.ts';
import { compliances } from './cases/case-file-records.ts';
import { hearingsBetween, isOfClosedCase } from './cases/court-dates.ts';
import { FIRM_AREA } from './firm-records.ts';
import { unpaidCaseInvoices, seesMoney } from './money/case-invoices.ts';

const RENEWAL_DAYS = 30;

function renewalsDue(context: TenantContext, from: string): RenewalDue[] {
  // The window runs from the start of today to the end of the thirtieth day ahead: on 1 March it
  // closes at the end of 31 March. A renewal date before today is not listed.
  const to = endOfDay(addDays(today(), RENEWAL_DAYS));
  return compliances
    .list(context, { renewalAt: { from, to } }, { orderBy: 'renewalAt' })
    .filter(inSight(context))
    .filter((profile) => !isOfClosedCase(context, profile))
    .map((profile) => {
      // The title of the case is passed on under the name title.
      const { matterTitle, ...renewal } = withCaseNames(context, profile);
      return { ...renewal, title: matterTitle };
    });
}

function unpaidInvoices(context: MemberContext): TodaySummary {
  // An empty object leaves both figures out of the answer, so a hidden sum cannot be taken for
  // zero.
  if (!seesMoney(context)) return {};
  const unpaid = unpaidCaseInvoices(context);
  // Each amount is converted at the rate of its own invoice: 100 at 2,500 plus 50,000 at 1 makes
  // 300,000. Rounding once, on the sum, keeps small differences from adding up.
  const owed = unpaid.reduce((sum, { outstandingAmount, exchangeRate }) => sum + outstandingAmount * exchangeRate, 0);
  return { unpaidInvoiceCount: unpaid.length, unpaidInvoiceOutstandingTzs: roundMoney(owed) };
}

export const firmTodayArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/today', (context) => {
      const from = startOfDay(today());
      const to = endOfDay(today());
      return {
        hearingsToday: hearingsBetween(context, from, to).filter(({ status }) => status !== 'vacated'),
        appointmentsToday: appointmentsBetween(context, from, to).filter(({ status }) => status !== 'cancelled'),
        renewalsDue: renewalsDue(context, from),
        openMattersCount: visibleMatters(context).filter(isOpenCase).length,
        ...unpaidInvoices(context),
      };
    }),
  ],
});
