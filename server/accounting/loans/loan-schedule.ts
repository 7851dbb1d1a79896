/*
 * Works out a loan's repayment schedule and what the borrowing costs. The terms give an opening
 * debt, a length for the first period and a rate per period; amortise turns these into rows, to
 * which due dates and periodic charges are added. The totals and the effective yearly rate are
 * then drawn from those rows. Money is rounded at each step, so the totals are sums of rounded
 * rows.
 */
import type { Loan, LoanCharge, LoanSchedule, LoanTerms, ScheduleRow } from '#contract/accounting/loan.ts';
import { addPeriods, amortise } from '#contract/amortisation.ts';
import { inBoth } from '#contract/both-languages.ts';
import { daysBetween } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';

const PERIODS_A_YEAR = { weekly: 52, fortnightly: 26, monthly: 12, quarterly: 4, half_yearly: 2, yearly: 1 };

/**
 * A charge may have a fixed amount, a share of the principal or both, and the two add up. The
 * share is a fraction: 0.02 of 1,200,000 is 24,000.
 */
export function chargesOf({ charges, principal }: LoanTerms, timing: LoanCharge['timing']): number {
  const due = charges.filter((charge) => charge.timing === timing);
  return roundMoney(sumBy(due, ({ amount = 0, percentOfPrincipal = 0 }) => amount + percentOfPrincipal * principal));
}

/** The principal with the charges that were added to it. */
export function openingDebt(loan: LoanTerms): number {
  return roundMoney(loan.principal + chargesOf(loan, 'capitalised'));
}

/**
 * Each date is counted from the anchor and not from the date before it. That way a loan of 31
 * January falls due on 29 February and then on 31 March again, instead of staying on the 29th.
 */
function dueDate({ firstRepaymentDate, startDate, repaymentFrequency }: LoanTerms, periodNumber: number): string {
  const [anchor, steps] = firstRepaymentDate ? [firstRepaymentDate, periodNumber - 1] : [startDate, periodNumber];
  return addPeriods(anchor, steps, PERIODS_A_YEAR[repaymentFrequency]);
}

/** From 15 September to a first repayment on 15 December are three months, in which interest grows. */
function firstPeriodOf({ firstRepaymentDate, startDate, repaymentFrequency }: LoanTerms): number {
  if (!firstRepaymentDate || !startDate) return 1;
  // Steps back from the first repayment in whole periods while they still fit after the start,
  // then adds the days left over as a share of the period they lie in. Monthly from 15 September
  // to 30 September no whole period fits, and 15 of 31 days give about 0.48.
  const before = (periods: number) => addPeriods(firstRepaymentDate, -periods, PERIODS_A_YEAR[repaymentFrequency]);
  let whole = 0;
  while (before(whole + 1) >= startDate) whole += 1;
  return whole + daysBetween(startDate, before(whole)) / daysBetween(before(whole + 1), before(whole));
}

/**
 * Capitalised charges are part of the amount and so bear interest; periodic ones are added to each
 * row's total and leave the balance alone.
 */
function scheduleRows(loan: LoanTerms, firstPeriod: number): ScheduleRow[] {
  const charges = chargesOf(loan, 'periodic');
  return amortise({
    amount: openingDebt(loan),
    rate: loan.annualRate / PERIODS_A_YEAR[loan.repaymentFrequency],
    periods: loan.termPeriods,
    gracePeriods: loan.gracePeriods,
    firstPeriod,
    method: loan.interestMethod,
    round: roundMoney,
  }).map((period) => ({
    ...period,
    dueDate: dueDate(loan, period.periodNumber),
    charges,
    total: roundMoney(period.principal + period.interest + charges),
  }));
}

/** The rate for one period at which the instalments are worth what was received, found by halving. */
function internalRate(received: number, rows: ScheduleRow[], firstPeriod: number): number {
  // The worth of the instalments falls as the rate rises, so a worth above what was received means
  // the rate must be higher. A free loan without charges ends at 0, and so does one without rows.
  let [low, high] = [0, 10];
  while (high - low > 1e-10) {
    const rate = (low + high) / 2;
    if (sumBy(rows, (row) => row.total / (1 + rate) ** (row.periodNumber - 1 + firstPeriod)) > received) low = rate;
    else high = rate;
  }
  return low;
}

/** A loan that was being repaid before the first period's length counted keeps the schedule that it was repaid by. */
export function loanSchedule(loan: LoanTerms & Partial<Pick<Loan, 'countsFirstPeriod' | 'repayments'>>): LoanSchedule {
  // A stored flag wins over the guess from the repayments.
  const firstPeriod = (loan.countsFirstPeriod ?? !loan.repayments?.length) ? firstPeriodOf(loan) : 1;
  const rows = scheduleRows(loan, firstPeriod);
  const upfront = chargesOf(loan, 'upfront');
  const netDisbursed = roundMoney(loan.principal - upfront);
  const totalInterest = roundMoney(sumBy(rows, (row) => row.interest));
  const totalCharges = roundMoney(upfront + chargesOf(loan, 'capitalised') + sumBy(rows, (row) => row.charges));
  // The rate for one period is compounded over a year: 1% a month gives 1.01 ** 12, or 12.68%.
  const yearlyGrowth = (1 + internalRate(netDisbursed, rows, firstPeriod)) ** PERIODS_A_YEAR[loan.repaymentFrequency];
  return {
    currencyCode: loan.currencyCode,
    rows,
    unavailableReason:
      rows.length === 0
        ? inBoth(['Give the number of repayments to see a schedule.', 'Weka idadi ya marejesho ili uone ratiba.'])
        : undefined,
    principal: loan.principal,
    netDisbursed,
    totalRepayable: rows.length > 0 ? roundMoney(sumBy(rows, (row) => row.total)) : openingDebt(loan),
    totalInterest,
    totalCharges,
    totalCostOfBorrowing: roundMoney(totalInterest + totalCharges),
    effectiveAnnualRatePercent: roundMoney((yearlyGrowth - 1) * 100),
  };
}
