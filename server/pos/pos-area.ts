/*
 * Serves the cash desk's report, its one setting and the routes for correcting debt payments.
 * Reading the report also writes: pending sales past the window are cancelled first, so the lists
 * built afterwards show them as cancelled. The report and the setting check the member's role
 * inside their handlers, while approving and rejecting carry `admin: true` on the route.
 * Corrections themselves are left to `proposeCorrection` and `decideCorrection`.
 */
import * as v from 'valibot';
import { mayReadPosReports } from '#contract/auth/role-access.ts';
import { addDays, calendarDay, today } from '#contract/calendar-day.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { wholeNumber } from '#contract/field-shapes.ts';
import type { DebtPayment, PosReport } from '#contract/pos/pos-records.ts';
import { defineArea } from '#server/platform/area.ts';
import { inView } from '#server/platform/company/branch-scope.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { correctionInput, decideCorrection, proposeCorrection } from './corrections.ts';
import { amendments, debtPayments, expenses, sales } from './till-records.ts';

const deskSettings = defineCompanyValue<{ autoCancelMinutes: number | null }>(
  'pos-desk-settings',
  {
    autoCancelMinutes: null,
  },
  { module: 'pos' },
);

const deskInput = v.object({ autoCancelMinutes: v.nullable(wholeNumber(0)) });

function requireManager({ member }: MemberContext): void {
  if (!mayReadPosReports(member))
    refuse(403, 'pos_admin_only', [
      'The POS reports are for owners and managers.',
      'Ripoti za POS ni za wamiliki na mameneja.',
    ]);
}

/** This server has no clock of its own, so overdue sales are cancelled when the desk is next looked at. */
function cancelOverdueSales(context: MemberContext): void {
  const minutes = deskSettings.read(context).autoCancelMinutes;
  // Null, which is the default, and zero both switch the cancelling off.
  if (!minutes) return;
  for (const { invoiceId, soldAt } of sales.list(context, { status: 'pending' })) {
    // A sale exactly as old as the window is cancelled: with 30 minutes, 29 are too few and 30 are
    // enough.
    if (Date.now() - Date.parse(soldAt) < minutes * MINUTE_MS) continue;
    // `recordSale` books completed sales alone, so cancelling a pending one has no ledger entry or
    // stock issue to undo.
    sales.update(context, invoiceId, { status: 'cancelled', cancelReason: `auto_cancel_after_${minutes}m` });
  }
}

function readReport(context: MemberContext & RequestParts): PosReport {
  // Comes before the cancelling, so that a refused caller changes no sales.
  requireManager(context);
  cancelOverdueSales(context);
  const { from = today(), to = today(), branchId } = context.query;
  // Both end days count, so the defaults give the whole of today.
  const inPeriod = (moment: string) => calendarDay(moment) >= from && calendarDay(moment) <= to;
  const visible = <Row extends object>(rows: Row[]) => inView(context, rows, branchId).toReversed();

  const pending = visible(amendments.list(context, { status: 'pending' }));
  // `proposeCorrection` keeps one pending amendment for a payment, so the first match is the one.
  const payments = visible(debtPayments.list(context)).map((payment): DebtPayment => ({
    ...payment,
    pendingAmendment: pending.find(({ collectionId }) => collectionId === payment.collectionId),
  }));
  // A moment's calendar day can differ from the date its text starts with, depending on the time
  // zone. The store is therefore asked for a day more on either side, and the filter trims that to
  // the exact days.
  const periodSales = visible(sales.list(context, { soldAt: { from: addDays(from, -1), to: addDays(to, 1) } })).filter(
    ({ soldAt }) => inPeriod(soldAt),
  );
  const saleIds = new Set(periodSales.map(({ invoiceId }) => invoiceId));

  // `debtPayments` holds what was paid in the period, whatever the age of the sale; `debtActivity`
  // holds what was paid at any time on sales of the period. One payment can be in both.
  return {
    sales: periodSales
      .toSorted((first, second) => second.soldAt.localeCompare(first.soldAt))
      .map(({ soldAt, ...sale }) => ({ ...sale, createdAt: soldAt })),
    debtPayments: payments.filter(({ paidAt }) => inPeriod(paidAt)),
    debtActivity: payments.filter(({ invoiceId }) => saleIds.has(invoiceId)),
    expenses: visible(expenses.list(context)).filter(({ spentAt }) => inPeriod(spentAt)),
    amendments: pending,
    members: Object.fromEntries(members.list(context).map(({ userId, fullName }) => [userId, fullName])),
    ...deskSettings.read(context),
  };
}

export const posArea = defineArea({
  modules: ['pos'],
  routes: [
    serve('GET /pos/report', readReport),

    serve('PUT /pos/desk-settings', { body: deskInput }, (context) => {
      requireManager(context);
      // Zero is stored as null, so "off" has one form in the store and in the report.
      return deskSettings.merge(context, { autoCancelMinutes: context.body.autoCancelMinutes || null });
    }),

    serve('POST /pos/debts/payments/:collectionId/amendments', { body: correctionInput }, (context) => ({
      amendment: proposeCorrection(context, context.params.collectionId, context.body),
    })),

    serve('POST /pos/debts/amendments/:amendmentId/approve', { admin: true }, (context) => ({
      amendment: decideCorrection(context, context.params.amendmentId, 'approved'),
    })),

    serve('POST /pos/debts/amendments/:amendmentId/reject', { admin: true }, (context) => ({
      amendment: decideCorrection(context, context.params.amendmentId, 'rejected'),
    })),
  ],
});
