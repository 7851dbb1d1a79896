import type { LoanCharge, LoanSchedule, LoanTerms, ScheduleRow } from '#contract/accounting/loan.ts';
import { addDays, addMonths } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';

const PERIODS_A_YEAR = { weekly: 52, fortnightly: 26, monthly: 12, quarterly: 4, half_yearly: 2, yearly: 1 };

export function chargesOf({ charges, principal }: LoanTerms, timing: LoanCharge['timing']): number {
  const due = charges.filter((charge) => charge.timing === timing);
  return roundMoney(sumBy(due, ({ amount = 0, percentOfPrincipal = 0 }) => amount + percentOfPrincipal * principal));
}

/** The principal with the charges that were added to it. */
export function openingDebt(loan: LoanTerms): number {
  return roundMoney(loan.principal + chargesOf(loan, 'capitalised'));
}

/** Each date is counted from the first, so that a loan due on the 31st returns to the 31st after February. */
function dueDate({ firstRepaymentDate, startDate, repaymentFrequency }: LoanTerms, periodNumber: number): string {
  const [anchor, steps] = firstRepaymentDate ? [firstRepaymentDate, periodNumber - 1] : [startDate, periodNumber];
  const perYear = PERIODS_A_YEAR[repaymentFrequency];
  return perYear > 12 ? addDays(anchor, (steps * 364) / perYear) : addMonths(anchor, (steps * 12) / perYear);
}

/** The principal that an instalment repays, given the interest that it carries. */
function principalRule(loan: LoanTerms, debt: number, rate: number): (interest: number) => number {
  const repayingPeriods = loan.termPeriods - loan.gracePeriods;
  if (loan.interestMethod === 'interest_only') return () => 0;
  if (loan.interestMethod !== 'reducing_balance' || rate === 0) return () => debt / repayingPeriods;
  const instalment = roundMoney((debt * rate) / (1 - (1 + rate) ** -repayingPeriods));
  return (interest) => instalment - interest;
}

function scheduleRows(loan: LoanTerms): ScheduleRow[] {
  const debt = openingDebt(loan);
  const rate = loan.annualRate / PERIODS_A_YEAR[loan.repaymentFrequency];
  const principalFor = principalRule(loan, debt, rate);
  const charges = chargesOf(loan, 'periodic');
  const rows: ScheduleRow[] = [];

  for (let periodNumber = 1; periodNumber <= loan.termPeriods; periodNumber += 1) {
    const openingBalance = rows.at(-1)?.closingBalance ?? debt;
    const isGrace = periodNumber <= loan.gracePeriods;
    const interest = roundMoney((loan.interestMethod === 'flat' ? debt : openingBalance) * rate);
    const planned = isGrace ? 0 : Math.min(roundMoney(principalFor(interest)), openingBalance);
    // The last instalment takes whatever rounding has left.
    const principal = periodNumber === loan.termPeriods ? openingBalance : planned;
    rows.push({
      periodNumber,
      isGrace,
      dueDate: dueDate(loan, periodNumber),
      openingBalance,
      principal,
      interest,
      charges,
      total: roundMoney(principal + interest + charges),
      closingBalance: roundMoney(openingBalance - principal),
    });
  }
  return rows;
}

/** The rate for one period at which the instalments are worth what was received, found by halving. */
function internalRate(received: number, rows: ScheduleRow[]): number {
  let [low, high] = [0, 10];
  while (high - low > 1e-10) {
    const rate = (low + high) / 2;
    if (sumBy(rows, (row) => row.total / (1 + rate) ** row.periodNumber) > received) low = rate;
    else high = rate;
  }
  return low;
}

export function loanSchedule(loan: LoanTerms): LoanSchedule {
  const rows = scheduleRows(loan);
  const upfront = chargesOf(loan, 'upfront');
  const netDisbursed = roundMoney(loan.principal - upfront);
  const totalInterest = roundMoney(sumBy(rows, (row) => row.interest));
  const totalCharges = roundMoney(upfront + chargesOf(loan, 'capitalised') + sumBy(rows, (row) => row.charges));
  const yearlyGrowth = (1 + internalRate(netDisbursed, rows)) ** PERIODS_A_YEAR[loan.repaymentFrequency];
  return {
    currencyCode: loan.currencyCode,
    rows,
    unavailableReason: rows.length === 0 ? 'Give the number of repayments to see a schedule.' : undefined,
    principal: loan.principal,
    netDisbursed,
    totalRepayable: rows.length > 0 ? roundMoney(sumBy(rows, (row) => row.total)) : openingDebt(loan),
    totalInterest,
    totalCharges,
    totalCostOfBorrowing: roundMoney(totalInterest + totalCharges),
    effectiveAnnualRatePercent: roundMoney((yearlyGrowth - 1) * 100),
  };
}
