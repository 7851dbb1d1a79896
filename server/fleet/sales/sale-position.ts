/*
 * Works out where a sale stands today from its stored terms and its posted receipts, and writes
 * nothing. `withPosition` does the work for one contract, with the schedule, balance and status
 * coming from the shared instalment rules. `current` feeds it a single contract and
 * `withPositions` a whole list. The other sale files read contracts through these and save the
 * resulting status only in `followPosition`.
 */
import type { Position, ScheduleLine } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import type { SalesAgreement } from '#contract/fleet/sales/sales-records.ts';
import { roundMoney } from '#contract/money.ts';
import { standingOf, statusOf, type Terms } from '#server/accounting/instalments/position.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { recordsOf } from '../fleet-store.ts';

export type Agreement = RecordOf<'sales_agreement'>;

export const agreements = recordsOf('sales_agreement');
export const payments = recordsOf('sales_payment');
export const units = recordsOf('sales_vehicle');

/**
 * These two are decisions, not results of the receipts, so `withPosition` keeps them as stored.
 */
export const isCalledOff = ({ status }: SalesAgreement) => status === 'cancelled' || status === 'repossessed';

/**
 * The contract price is all that is payable, with no separate processing fee. Terms missing from
 * the contract count as 0.
 */
export function termsOf(agreement: SalesAgreement): Terms {
  const { depositAmount = 0, contractPrice = 0, schedule = [], lateFeeAdjustment } = agreement;
  const { lateFeePercent = 0, lateFeeGraceDays = 0, defaultAfterDays = 0 } = agreement;
  return {
    depositAmount,
    processingFee: 0,
    totalPayable: contractPrice,
    schedule,
    lateFeePercent,
    lateFeeGraceDays,
    defaultAfterDays,
    lateFeeAdjustment,
  };
}

/** The receipts that count, oldest first: those of one contract, or of all. */
export function postedPayments(context: TenantContext, agreementId?: string) {
  // The order matters to callers that take the last receipt or the ones before a given receipt.
  // Days compare correctly as text, and receipts of the same day keep the order of the list.
  return payments
    .list(context, { agreementId, status: 'posted' })
    .map((payment) => ({ penaltyAmount: 0, ...payment }))
    .toSorted((first, second) => first.paidAt.localeCompare(second.paidAt));
}

function agingBucket({ daysPastDue }: Position): string {
  if (daysPastDue === 0) return 'current';
  // Day 30 gives index 0 and day 31 index 1, while day 91 gives index 3, past the end of the list,
  // and so falls to the last bucket.
  return ['1_30', '31_60', '61_90'][Math.floor((daysPastDue - 1) / 30)] ?? '90_plus';
}

/**
 * The order of the tests decides: a line of 250,000 with 100,000 paid is overdue once its day has
 * passed, and partial only until then.
 */
function lineStatus({ amount, paidAmount = 0, dueDate }: ScheduleLine, day: string): string {
  if (paidAmount >= amount) return 'paid';
  if (dueDate < day) return 'overdue';
  if (paidAmount > 0) return 'partial';
  return dueDate === day ? 'due' : 'scheduled';
}

/** A contract falls into arrears without being written to, so its position and status are worked out for every reader. */
export function withPosition(agreement: Agreement, paid: ReturnType<typeof postedPayments>) {
  const terms = termsOf(agreement);
  const day = today();
  const calledOff = isCalledOff(agreement);
  const { schedule, position } = standingOf(terms, paid, calledOff);
  // The spread comes first, so the status and schedule worked out here replace the stored ones.
  // `paid` must be oldest first, as its last entry is taken for the latest receipt.
  return {
    ...agreement,
    status: calledOff ? agreement.status : statusOf(terms, position, paid.at(-1)),
    schedule: schedule.map((line) => Object.assign(line, { status: lineStatus(line, day) })),
    position: {
      ...position,
      agingBucket: agingBucket(position),
      settlementAmount: roundMoney(position.balance + position.penaltyOutstanding),
    },
  };
}

export type CurrentAgreement = ReturnType<typeof withPosition>;

export function current(context: TenantContext, agreementId: string): CurrentAgreement {
  return withPosition(agreements.get(context, agreementId), postedPayments(context, agreementId));
}

export function withPositions(context: TenantContext, rows: readonly Agreement[]): CurrentAgreement[] {
  // One read of the receipts serves all contracts. A contract that has none gets an empty list.
  const paidOn = Map.groupBy(postedPayments(context), (payment) => payment.agreementId);
  return rows.map((agreement) => withPosition(agreement, paidOn.get(agreement.agreementId) ?? []));
}
