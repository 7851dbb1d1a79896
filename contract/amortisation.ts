import { addDays, addMonths } from './calendar-day.ts';

export interface Debt {
  amount: number;
  /** For one period: 0.02 is 2%. */
  rate: number;
  periods: number;
  /** The first periods, in which only interest is paid. */
  gracePeriods?: number;
  /** How many usual periods the first one lasts, when the first instalment is due sooner or later. */
  firstPeriod?: number;
  method: 'flat' | 'equal_principal' | 'reducing_balance' | 'interest_only';
  /** To cents, or to whole shillings. */
  round: (amount: number) => number;
}

export interface Period {
  periodNumber: number;
  isGrace: boolean;
  openingBalance: number;
  principal: number;
  interest: number;
  closingBalance: number;
}

/** Count each date from the same day, so that a loan due on the 31st returns to the 31st after February. */
export function addPeriods(day: string, periods: number, periodsAYear: number): string {
  if (periodsAYear <= 12) return addMonths(day, (periods * 12) / periodsAYear);
  return addDays(day, periods * Math.round(365 / periodsAYear));
}

/** The principal that an instalment repays, given the interest that it carries. */
function principalRule({ amount, rate, periods, gracePeriods = 0, method, round }: Debt): (interest: number) => number {
  const repayingPeriods = periods - gracePeriods;
  if (method === 'interest_only') return () => 0;
  if (method !== 'reducing_balance' || rate === 0) return () => amount / repayingPeriods;
  const instalment = round((amount * rate) / (1 - (1 + rate) ** -repayingPeriods));
  return (interest) => instalment - interest;
}

/** Splits a debt into its periods' principal and interest. */
export function amortise(debt: Debt): Period[] {
  const { amount, rate, periods, gracePeriods = 0, firstPeriod = 1, method, round } = debt;
  const principalFor = principalRule(debt);
  const rows: Period[] = [];

  for (let periodNumber = 1; periodNumber <= periods; periodNumber += 1) {
    const openingBalance = rows.at(-1)?.closingBalance ?? amount;
    const isGrace = periodNumber <= gracePeriods;
    const usual = (method === 'flat' ? amount : openingBalance) * rate;
    const interest = round(periodNumber === 1 ? usual * firstPeriod : usual);
    const planned = isGrace ? 0 : Math.min(round(principalFor(round(usual))), openingBalance);
    // The last instalment takes whatever rounding has left.
    const principal = periodNumber === periods ? openingBalance : planned;
    const closingBalance = round(openingBalance - principal);
    rows.push({ periodNumber, isGrace, openingBalance, principal, interest, closingBalance });
  }
  return rows;
}
