import { addPeriods, amortise } from '#contract/amortisation.ts';
import { sumBy } from '#contract/money.ts';
import type { DurationUnit, Frequency, LoanProduct } from '../applications/product.ts';

const PERIODS_A_YEAR: Record<Frequency, number> = { daily: 365, weekly: 52, bi_weekly: 26, monthly: 12 };
export const UNITS_A_YEAR: Record<DurationUnit, number> = { days: 365, weeks: 52, months: 12 };

/** Two years of daily repayments, or sixty of monthly ones. */
export const MOST_INSTALLMENTS = 730;

export type Pricing = Pick<
  LoanProduct,
  | 'interestRatePerAnnum'
  | 'interestMethod'
  | 'repaymentFrequency'
  | 'processingFeeType'
  | 'processingFeeValue'
  | 'feeCollectionMethod'
>;

export interface LoanAsk {
  amount: number;
  duration: number;
  durationUnit: DurationUnit;
  /** The day of the payout. The first instalment falls due one period later. */
  startDate: string;
}

export interface PlannedInstallment {
  installmentNumber: number;
  dueDate: string;
  principal: number;
  interest: number;
  fees: number;
  total: number;
  /** The principal still owed once it is paid. */
  balance: number;
}

export interface RepaymentPlan {
  installments: PlannedInstallment[];
  installmentAmount: number;
  totalInterest: number;
  processingFee: number;
  totalRepayable: number;
  /** What the client is handed: the principal, less a fee that is taken upfront. */
  received: number;
}

/** A fee or a cost in whole shillings: a `flat` value as it is, any other as a percentage of `base`. */
export function chargeOn(base: number, type: string | null | undefined, value: number | null | undefined): number {
  return Math.round(type === 'flat' ? (value ?? 0) : (base * (value ?? 0)) / 100);
}

/** Three months of weekly repayments are 13. */
export function installmentCount(duration: number, unit: DurationUnit, frequency: Frequency): number {
  return Math.max(1, Math.round((duration * PERIODS_A_YEAR[frequency]) / UNITS_A_YEAR[unit]));
}

/** The one rule behind the estimate, the calculator and the loan itself, in whole shillings. */
export function repaymentPlan(pricing: Pricing, ask: LoanAsk): RepaymentPlan {
  const periodsAYear = PERIODS_A_YEAR[pricing.repaymentFrequency];
  const periods = installmentCount(ask.duration, ask.durationUnit, pricing.repaymentFrequency);
  const amount = Math.round(ask.amount);
  const processingFee = chargeOn(amount, pricing.processingFeeType, pricing.processingFeeValue);
  const spreadFee = pricing.feeCollectionMethod === 'amortized' ? processingFee : 0;
  const feesUpTo = (period: number) => Math.round((spreadFee * period) / periods);

  const installments = amortise({
    amount,
    periods,
    rate: (pricing.interestRatePerAnnum || 0) / 100 / periodsAYear,
    method: pricing.interestMethod === 'flat_rate' ? 'flat' : 'reducing_balance',
    round: Math.round,
  }).map(({ periodNumber, principal, interest, closingBalance }) => {
    const fees = feesUpTo(periodNumber) - feesUpTo(periodNumber - 1);
    return {
      installmentNumber: periodNumber,
      dueDate: addPeriods(ask.startDate, periodNumber, periodsAYear),
      principal,
      interest,
      fees,
      total: principal + interest + fees,
      balance: closingBalance,
    };
  });

  return {
    installments,
    installmentAmount: installments[0]?.total ?? 0,
    totalInterest: sumBy(installments, ({ interest }) => interest),
    processingFee,
    totalRepayable: sumBy(installments, ({ total }) => total),
    received: amount - (processingFee - spreadFee),
  };
}
