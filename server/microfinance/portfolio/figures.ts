/*
 * Calculates the portfolio, dashboard and trend figures from records that the caller has already
 * loaded; nothing here reads the store. The current portfolio uses the balances held on live
 * loans, while the trend is rebuilt from loans and repayments for each month end. Days are
 * compared as text, which works because year-month-day strings sort in date order. The caller must
 * pass payments that belong to the loans given, or income and repayments will not match them.
 */
import { calendarDay, endOfMonth, lastSixMonths, startOfMonth } from '#contract/calendar-day.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { isLive, type Loan, type ParBucket, type Payment } from '#contract/microfinance/loans/loan.ts';
import type { Dashboard, DashboardFigures, Portfolio } from '#contract/microfinance/reports/portfolio.ts';
import { roundMoney, sumBy } from '#contract/money.ts';

/** Money received, or interest that became principal without any. */
export type Repaid = Pick<Payment, 'loanId' | 'branchId' | 'paymentDate' | 'totalAmount' | 'principalApplied'>;

/** The records that a set of figures is about. */
export interface Business {
  loans: Loan[];
  /** Of these loans, without what was reversed. */
  payments: Repaid[];
  approved: LoanApplication[];
  pending: LoanApplication[];
}

const principalOwed = (loans: readonly Loan[]) => roundMoney(sumBy(loans, (loan) => loan.outstandingPrincipal));

/**
 * Loans that are not live are left out before anything is summed. A client with two live loans
 * counts as two active loans and one active borrower.
 */
export function portfolioOf(loans: readonly Loan[]): Portfolio {
  const live = loans.filter(isLive);
  const grossLoanPortfolio = principalOwed(live);
  const inBucket = (bucket: ParBucket) => principalOwed(live.filter(({ parBucket }) => parBucket === bucket));
  // The whole balance of a late loan counts as at risk, not just its arrears. With 1,000
  // outstanding and 50 of it on a loan 31 days late, the result after 30 days is 5; a loan exactly
  // 30 days late is not included. An empty portfolio gives 0 and skips the division.
  const atRiskAfter = (days: number) =>
    grossLoanPortfolio &&
    roundMoney((principalOwed(live.filter((loan) => loan.daysInArrears > days)) * 100) / grossLoanPortfolio);
  // The provision is rounded once, on the sum, so small fractions from single loans are not lost
  // or added one by one.
  return {
    grossLoanPortfolio,
    activeLoans: live.length,
    activeBorrowers: new Set(live.map(({ clientId }) => clientId)).size,
    par30Ratio: atRiskAfter(30),
    par90Ratio: atRiskAfter(90),
    requiredProvision: Math.round(sumBy(live, (loan) => loan.outstandingPrincipal * loan.provisionRate)),
    buckets: {
      current: inBucket('current'),
      par1_30: inBucket('par1_30'),
      par31_90: inBucket('par31_90'),
      par91_180: inBucket('par91_180'),
      par181_360: inBucket('par181_360'),
      parOver360: inBucket('parOver360'),
    },
  };
}

const paidOutSince = (loans: Loan[], day: string) => loans.filter((loan) => calendarDay(loan.disbursedAt) >= day);
const paidSince = (payments: Repaid[], day: string) => payments.filter(({ paymentDate }) => paymentDate >= day);

function expectedProfit({ loans, payments }: Business, day: string) {
  const [yearStart, yearEnd] = [`${day.slice(0, 4)}-01-01`, `${day.slice(0, 4)}-12-31`];
  const lines = loans.filter(isLive).flatMap(({ schedule = [] }) => schedule);
  // An instalment's principal is paid last, so whatever is unpaid beyond it is income.
  const toCome = (some: typeof lines) =>
    sumBy(some, ({ total, totalPaid = 0, principal }) => Math.max(0, total - totalPaid - principal));
  // Income is what was received beyond principal, plus what was held back at payout: 1,000 lent
  // with 950 handed over earns 50. A transfer of 40 from interest to principal has no money in it,
  // so it gives 0 - 40 and takes back income counted earlier.
  const earned =
    sumBy(paidSince(payments, yearStart), (payment) => payment.totalAmount - payment.principalApplied) +
    sumBy(paidOutSince(loans, yearStart), (loan) => loan.principalAmount - (loan.netDisbursed ?? loan.principalAmount));
  // The active figure covers the full remaining schedules. The yearly one adds income already
  // earned this year to unpaid lines due by 31 December, including those overdue from before.
  return {
    expectedProfitActive: toCome(lines),
    expectedProfitYear: earned + toCome(lines.filter(({ dueDate }) => dueDate <= yearEnd)),
  };
}

export function figuresOf(business: Business, day: string): DashboardFigures {
  const { loans, payments, approved, pending } = business;
  const live = loans.filter(isLive);
  const late = live.filter(({ daysInArrears }) => daysInArrears > 0);
  const paidOut = paidOutSince(loans, startOfMonth(day));
  // A partly paid instalment stays in the count, and only its unpaid part goes into the amount
  // due.
  const dueToday = live.flatMap(({ schedule = [] }) =>
    schedule.filter((line) => line.dueDate === day && line.status !== 'paid'),
  );
  return {
    approvedAwaitingAmount: sumBy(approved, ({ requestedAmount }) => requestedAmount),
    approvedAwaitingCount: approved.length,
    pendingApplicationsAmount: sumBy(pending, ({ requestedAmount }) => requestedAmount),
    pendingApplicationsCount: pending.length,
    disbursedMonthAmount: sumBy(paidOut, ({ principalAmount }) => principalAmount),
    disbursedMonthCount: paidOut.length,
    collectedMonthAmount: sumBy(paidSince(payments, startOfMonth(day)), ({ totalAmount }) => totalAmount),
    collectedTodayAmount: sumBy(paidSince(payments, day), ({ totalAmount }) => totalAmount),
    dueTodayAmount: sumBy(dueToday, ({ total, totalPaid = 0 }) => total - totalPaid),
    dueTodayCount: dueToday.length,
    loansInArrears: late.length,
    arrearsAmount: sumBy(late, (loan) => loan.arrearsPrincipal + loan.arrearsInterest),
    ...expectedProfit(business, day),
  };
}

export function trendOf({ loans, payments }: Business, day: string): Dashboard['trend'] {
  // The payout day is worked out once for each loan here and not again for each of the six months.
  const paidOutOn = new Map(loans.map((loan) => [loan, calendarDay(loan.disbursedAt)]));
  return lastSixMonths(day).map((month) => {
    const end = endOfMonth(month);
    // A loan is held from the month it was paid out until the month it is written off. Lent 1,000
    // in January with 200 principal repaid in February, it shows as 1,000 and then 800.
    const held = loans.filter(
      (loan) => (paidOutOn.get(loan) ?? '') <= end && !(loan.writtenOffAt && loan.writtenOffAt <= end),
    );
    // Repayments on a loan no longer held must go with it, or they would be subtracted from a sum
    // that does not contain its principal.
    const heldIds = new Set(held.map(({ loanId }) => loanId));
    const repaid = payments.filter(({ loanId, paymentDate }) => paymentDate <= end && heldIds.has(loanId));
    const amount = sumBy(held, (loan) => loan.principalAmount) - sumBy(repaid, (one) => one.principalApplied);
    return { month, amount: roundMoney(amount) };
  });
}
