/*
 * Builds the firm's reports on hearings, work in progress, utilization, trust money and referrals,
 * and lists time entries and expenses. Figures are worked out from the records on each request,
 * and nothing is written. Each route needs the right to read reports, and those that show money
 * also pass through moneyReport. The time entry list stands outside that check and therefore picks
 * its fields, leaving out the rate. Rows are limited to matters or referrals the member can see,
 * so two members may get different totals.
 */
import type { TimeEntry } from '#contract/attorneys/case-records.ts';
import { type Matter, trustBalance } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { inSight, visibleMatters, withCaseNames } from '../case-access.ts';
import { type Billed, expenses, timeEntries, trustIntents } from '../cases/case-file-records.ts';
import { hearingsBetween } from '../cases/court-dates.ts';
import { FIRM_AREA } from '../firm-records.ts';
import { proceedingTypes } from '../firm-terms-area.ts';
import { seesMoney } from '../money/case-invoices.ts';
import { workOn } from '../money/case-work.ts';
import { heldInLedger } from '../money/trust.ts';
import { asBooked, fees, partners, referrals } from '../referrals/referral-records.ts';

/**
 * Dates are compared as text, so an open end becomes '0000' or '9999', which lie on either side of
 * ordinary years. A request without dates thus covers everything.
 */
const between = ({ from = '0000', to = '9999' }) => ({ from, to });
const total = <Row>(rows: readonly Row[], figure: (row: Row) => number) => roundMoney(sumBy(rows, figure));
/**
 * The rate is per hour: 90 minutes at 120,000 is 90 × 120,000 / 60 = 180,000. Each entry is
 * rounded before it is added up, so a total equals the sum of the values of its entries.
 */
const valueOf = ({ minutes, rateSnapshot }: TimeEntry) => roundMoney((minutes * rateSnapshot) / 60);

/** The report, for a member who may see money. */
function moneyReport<Context extends MemberContext, Reply>(build: (context: Context) => Reply) {
  // Returns a handler, so the member's right is checked on each request and before build reads any
  // records.
  return (context: Context) =>
    seesMoney(context)
      ? build(context)
      : refuse(403, 'forbidden', [
          'Your role does not let you see the firm’s money.',
          'Jukumu lako halikuruhusu kuona fedha za kampuni.',
        ]);
}

function unbilledOn(context: MemberContext, { matterId, matterNo, title }: Matter) {
  // Work has to be billable and still unbilled to count. Time and expenses share this test.
  const isDue = (work: { billable: boolean; billingStatus: string }) =>
    work.billable && work.billingStatus === 'unbilled';
  // Takes the matter's time and expenses together. An hour at 100,000 and an expense of 20,000,
  // both due, give a totalWipTzs of 120,000.
  const work = workOn(context, matterId);
  const time = work.timeEntries.filter(isDue);
  const unbilledTimeValueTzs = total(time, valueOf);
  const unbilledExpenseTzs = total(work.expenses.filter(isDue), ({ amountTzs }) => amountTzs);
  return {
    matterNo,
    title,
    unbilledMinutes: total(time, ({ minutes }) => minutes),
    unbilledTimeValueTzs,
    unbilledExpenseTzs,
    totalWipTzs: roundMoney(unbilledTimeValueTzs + unbilledExpenseTzs),
  };
}

function workInProgress(context: MemberContext) {
  // A matter whose time was entered at a rate of zero has no value but does have minutes, so it
  // keeps its row. The totals below add up the rows that remain.
  const matters = visibleMatters(context)
    .map((matter) => unbilledOn(context, matter))
    .filter((row) => row.totalWipTzs > 0 || row.unbilledMinutes > 0);
  return {
    matters,
    totals: {
      totalWipTzs: total(matters, (row) => row.totalWipTzs),
      unbilledMinutes: total(matters, (row) => row.unbilledMinutes),
    },
  };
}

/** Without what was written off, which is entered again as it should be. */
const countedIn = (context: MemberContext) => {
  // The test of sight is made once here and reused for each row. Callers filter whole lists with
  // the function returned.
  const isVisible = inSight(context);
  return (work: Billed & { matterId: string }) => !work.isWrittenOff && isVisible(work);
};

function utilization(context: MemberContext & { query: { from?: string; to?: string } }) {
  // Billed and unbilled entries both count, as this measures work done and not what is still due.
  const worked = timeEntries.list(context, { startedAt: between(context.query) }).filter(countedIn(context));
  // Members without entries in the period get no row. One with 60 billable minutes at 100,000 and
  // 30 that are not billable shows 90 minutes, 60 of them billable, and a value of 100,000.
  const lawyers = [...Map.groupBy(worked, ({ userId }) => userId)].map(([userId, entries]) => {
    const billable = entries.filter((entry) => entry.billable);
    return {
      userId,
      entryCount: entries.length,
      minutes: total(entries, ({ minutes }) => minutes),
      billableMinutes: total(billable, ({ minutes }) => minutes),
      billableValueTzs: total(billable, valueOf),
    };
  });
  return { lawyers };
}

function trustSummary(context: MemberContext) {
  const movements = Map.groupBy(trustIntents.list(context), ({ matterId }) => matterId);
  const held = heldInLedger(context);
  // Starting from the visible matters keeps trust money of other matters out of the totals. A
  // matter without trust movements is dropped, while one whose balance came back to zero stays.
  const matters = visibleMatters(context).flatMap(({ matterId, matterNo, title }) => {
    const intents = movements.get(matterId);
    if (!intents) return [];
    // A movement that is not in the ledger counts as zero. The available sum comes from the firm's
    // own movements instead, so the two figures can differ.
    const accountingHeldTzs = total(intents, ({ trustIntentId }) => held.get(trustIntentId) ?? 0);
    return { matterNo, title, availableTzs: trustBalance(intents), accountingHeldTzs };
  });
  return {
    matters,
    totalAvailableTzs: total(matters, (row) => row.availableTzs),
    accountingHeldTzs: total(matters, (row) => row.accountingHeldTzs),
  };
}

function referralReturns(context: MemberContext) {
  const visible = referrals.list(context).filter(inSight(context));
  // Read through asBooked, so that a fee paid in Accounting counts as paid here although its own
  // record does not say so.
  const allFees = fees.list(context).map((fee) => asBooked(context, fee));
  function figuresOf(own: typeof visible) {
    // Fees are matched by referral and not by their own partnerId. When a referral has moved to
    // another partner, a fee settled before the move is therefore counted under the new one.
    const ids = new Set(own.map(({ referralId }) => referralId));
    const feesIn = (...statuses: string[]) =>
      total(allFees, ({ referralId, status, amountTzs }) =>
        ids.has(referralId) && statuses.includes(status) ? amountTzs : 0,
      );
    // Invoiced fees are still outstanding and are added to the accrued ones. Cancelled fees are in
    // neither sum.
    return {
      referrals: own.length,
      outgoing: own.filter(({ direction }) => direction === 'out').length,
      incoming: own.filter(({ direction }) => direction === 'in').length,
      completed: own.filter(({ status }) => status === 'completed').length,
      accruedFeeTzs: feesIn('accrued', 'invoiced'),
      paidFeeTzs: feesIn('paid'),
    };
  }
  // Partners without visible referrals are listed too, with zeros.
  return {
    totals: figuresOf(visible),
    partners: partners.list(context, {}, { orderBy: 'firmName' }).map(({ partnerId, firmName }) => ({
      firmName,
      ...figuresOf(visible.filter((referral) => referral.partnerId === partnerId)),
    })),
  };
}

const reading = { permission: firmRoles.right('reports.read') };

export const firmReportsArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/reports/hearings-week', reading, (context) => {
      const { from, to } = between(context.query);
      // A hearing without a kind is labelled as 'hearing'. If the firm has no such term, the label
      // is undefined and the hearing is still listed.
      const kindLabel = (kind = 'hearing') => proceedingTypes.find(context, kind)?.label;
      return {
        hearings: hearingsBetween(context, from, to).map((hearing) => ({
          ...hearing,
          kindLabel: kindLabel(hearing.kind),
        })),
      };
    }),
    serve('GET /attorneys/reports/wip', reading, moneyReport(workInProgress)),
    serve('GET /attorneys/reports/lawyer-utilization', reading, moneyReport(utilization)),
    serve('GET /attorneys/reports/trust-summary', reading, moneyReport(trustSummary)),
    serve('GET /attorneys/reports/referral-roi', reading, moneyReport(referralReturns)),
    serve('GET /attorneys/time-entries', reading, (context) => ({
      timeEntries: timeEntries
        .list(context, {}, { orderBy: 'startedAt', descending: true })
        .filter(countedIn(context))
        .map(({ matterId, narrative, minutes, billable, startedAt }) =>
          withCaseNames(context, { matterId, narrative, minutes, billable, workedAt: startedAt }),
        ),
    })),
    serve(
      'GET /attorneys/expenses',
      reading,
      moneyReport((context: MemberContext) => ({
        expenses: expenses
          .list(context, {}, { orderBy: 'incurredAt', descending: true })
          .filter(countedIn(context))
          .map((expense) => withCaseNames(context, expense)),
      })),
    ),
  ],
});
