import { isCounted } from '#contract/fleet/fleet-rules.ts';
import type { SalesAgreement, SalesPayment } from '#contract/fleet/sales/sales-records.ts';
import { isLive, pos } from '#contract/fleet/sales/sales-rules.ts';
import { sumBy } from '#contract/money.ts';
import { percentOf } from '#contract/numbers.ts';

/** Half a shilling or less is not collected. */
const NOTHING_LEFT = 0.5;

type Agreements = readonly SalesAgreement[];

export const salesOutstanding = (all: Agreements) => sumBy(all.filter(isLive), (agreement) => pos(agreement).balance);
export const salesArrears = (all: Agreements) => sumBy(all.filter(isLive), (agreement) => pos(agreement).arrearsAmount);

export function lateAgreements(all: Agreements): SalesAgreement[] {
  return all.filter((agreement) => isLive(agreement) && (pos(agreement).arrearsAmount ?? 0) > NOTHING_LEFT);
}

/** The share of the outstanding balance that is on contracts more than so many days late, to one decimal. */
export function parRatio(all: Agreements, days: number): number {
  const atRisk = all.filter((agreement) => (pos(agreement).daysPastDue ?? 0) > days);
  return Math.round(percentOf(salesOutstanding(atRisk), salesOutstanding(all)) * 10) / 10;
}

export const arrearsIn = (all: Agreements, bucket: string) =>
  salesArrears(all.filter((agreement) => pos(agreement).agingBucket === bucket));

/** The posted receipts of a day (YYYY-MM-DD) or a month (YYYY-MM). */
/** Money that was held for the buyer did not come in again. */
export const isFromHeld = (payment: SalesPayment) => Boolean(payment.fromAgreementId || payment.isFromHeld);

export function collectedIn(payments: readonly SalesPayment[], period: string): number {
  return sumBy(payments, (payment) =>
    payment.status === 'posted' && payment.paidAt.startsWith(period) && !isFromHeld(payment) ? payment.amount : 0,
  );
}

export interface Due {
  agreement: SalesAgreement;
  amount: number;
  lines: number;
  oldest: string;
}

function dueOf(agreement: SalesAgreement, until: string): Due {
  const due = { agreement, amount: 0, lines: 0, oldest: '' };
  for (const { dueDate, amount, paidAmount = 0 } of agreement.schedule ?? []) {
    if (amount - paidAmount <= NOTHING_LEFT) continue;
    // Unpaid lines are in the order of their dates, and a daily contract has hundreds still to come.
    if (dueDate > until) break;
    due.amount += amount - paidAmount;
    due.lines += 1;
    due.oldest ||= dueDate;
  }
  return due;
}

/** What each live contract owes up to a day, the longest overdue first. */
export function duesUntil(all: Agreements, until: string): Due[] {
  return all
    .filter(isLive)
    .map((agreement) => dueOf(agreement, until))
    .filter(({ lines }) => lines > 0)
    .toSorted((one, other) => Number(one.oldest > other.oldest) - Number(one.oldest < other.oldest));
}

export function proposedPayment(agreement: SalesAgreement): number {
  const { arrearsAmount = 0, penaltyOutstanding = 0, nextDueAmount, depositOutstanding = 0 } = pos(agreement);
  return Math.round(arrearsAmount + penaltyOutstanding || nextDueAmount || depositOutstanding);
}

export function salesBuyers(all: Agreements) {
  const byBuyer = Map.groupBy(all, ({ customerId, customerName, customerPhone }) =>
    [customerId, customerName?.toLowerCase(), customerPhone].join('|'),
  );
  return [...byBuyer].flatMap(([key, contracts]) => {
    const [first, last] = [contracts[0], contracts.at(-1)];
    if (!first || !last) return [];
    const worstDaysLate = Math.max(...contracts.map((agreement) => pos(agreement).daysPastDue ?? 0));
    return {
      key,
      first,
      last,
      contracts: contracts.filter(isCounted).length,
      balance: salesOutstanding(contracts),
      worstDaysLate,
    };
  });
}
