/*
 * Checks `repaymentPlan` with figures worked out by hand. One table varies the pricing and
 * compares instalment totals and the payout, the other varies the frequency and compares count,
 * due dates and the sum repaid.
 */
import { describe, expect, it } from 'vitest';
import { sumBy } from '#contract/money.ts';
import { type LoanAsk, type Pricing, repaymentPlan } from './loan-schedule.ts';

/**
 * 24% a year is 2% a month: 12,000 on 600,000. With 200,000 of principal that makes 212,000, and
 * the 2% fee taken upfront leaves a payout of 588,000.
 */
const FLAT: Pricing = {
  interestRatePerAnnum: 24,
  interestMethod: 'flat_rate',
  repaymentFrequency: 'monthly',
  processingFeeType: 'percentage',
  processingFeeValue: 2,
  feeCollectionMethod: 'upfront',
};
/**
 * The payout is on the 31st, so monthly due dates must fit shorter months. The last is 30 April,
 * not the 28th, although February cut the first one short.
 */
const ASK: LoanAsk = { amount: 600_000, duration: 3, durationUnit: 'months', startDate: '2026-01-31' };
const REDUCING = { interestMethod: 'declining_balance' } as const;

describe('a repayment plan', () => {
  it.each<[string, Partial<Pricing>, Partial<LoanAsk>, number[], number]>([
    ['flat', {}, {}, [212_000, 212_000, 212_000], 588_000],
    ['with its fee spread', { feeCollectionMethod: 'amortized' }, {}, [216_000, 216_000, 216_000], 600_000],
    ['without interest', { ...REDUCING, interestRatePerAnnum: 0 }, { amount: 100 }, [33, 33, 34], 98],
    ['with a flat fee', { processingFeeType: 'flat', processingFeeValue: 5000 }, { duration: 1 }, [612_000], 595_000],
    ['reducing', REDUCING, { amount: 1_200_000, duration: 6 }, Array<number>(6).fill(214_231), 1_176_000],
  ])('%s', (_case, pricing, ask, totals, received) => {
    const plan = repaymentPlan({ ...FLAT, ...pricing }, { ...ASK, ...ask });
    expect(plan.installments.map(({ total }) => total)).toEqual(totals);
    expect(plan.received).toBe(received);
  });

  // Three months are 6.5 periods of two weeks, which round to 7, and 91.25 days, which round to
  // 91.
  it.each<[Pricing['repaymentFrequency'], number, string, string]>([
    ['monthly', 3, '2026-02-28', '2026-04-30'],
    ['bi_weekly', 7, '2026-02-14', '2026-05-09'],
    ['weekly', 13, '2026-02-07', '2026-05-02'],
    ['daily', 91, '2026-02-01', '2026-05-02'],
  ])('repaid %s has %i instalments, which return all of principal and fee', (repaymentFrequency, count, ...days) => {
    const { installments } = repaymentPlan(
      { ...FLAT, ...REDUCING, repaymentFrequency, feeCollectionMethod: 'amortized' },
      ASK,
    );
    expect(installments).toHaveLength(count);
    expect([installments[0]?.dueDate, installments.at(-1)?.dueDate]).toEqual(days);
    // The 12,000 fee does not divide evenly by 7, 13 or 91, so this sum would show any shilling
    // lost to rounding.
    expect(sumBy(installments, ({ principal, fees }) => principal + fees)).toBe(612_000);
  });
});
