/*
 * Puts a loan in place for tests by inserting its client, product and approved application
 * straight into the collections, then paying it out through the real payOutLoan. No request is
 * sent and no appraisal is made, which is why the application is inserted as already approved.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { payOutLoan } from '../loans/payout.ts';
import { applications, clients, products } from '../records.ts';

export interface LoanChoices {
  amount?: number;
  duration?: number;
  /**
   * How many days before today the loan is paid out; 0 when left out.
   */
  daysAgo?: number;
  lastName?: string;
  product?: Partial<LoanProduct>;
}

/** By default 600,000 for 3 months at 2% a month flat, with a 2% upfront fee and a penalty of 5,000 an instalment. */
export function approvedApplication(context: TenantContext, choices: LoanChoices = {}) {
  const { clientId } = clients.insert(context, {
    clientNumber: nextNumber(context, 'TEST-'),
    status: 'active',
    firstName: 'Asha',
    lastName: choices.lastName ?? 'Mrisho',
    phoneNumber: '255754111222',
  });
  // A product found by the chosen productId is used as it stands, and the other product choices do
  // not change it. Otherwise one is inserted, with the choices laid over these defaults.
  const { productId } =
    products.find(context, choices.product?.productId) ??
    products.insert(context, {
      name: 'Biashara',
      isActive: true,
      interestRatePerAnnum: 24,
      interestMethod: 'flat_rate',
      repaymentFrequency: 'monthly',
      minAmount: 0,
      maxAmount: 10_000_000,
      minDuration: 1,
      maxDuration: 24,
      durationUnit: 'months',
      processingFeeType: 'percentage',
      processingFeeValue: 2,
      penaltyType: 'flat_per_installment',
      penaltyValue: 5000,
      ...choices.product,
    });
  return applications.insert(context, {
    applicationNumber: nextNumber(context, 'TEST-'),
    status: 'approved',
    clientId,
    productId,
    requestedAmount: choices.amount ?? 600_000,
    requestedDuration: choices.duration ?? 3,
    requestedDurationUnit: choices.product?.durationUnit,
  });
}

export function paidOutLoan(context: TenantContext, choices: LoanChoices = {}): Loan {
  const { applicationId } = approvedApplication(context, choices);
  return payOutLoan(context, applicationId, { method: 'cash', day: addDays(today(), -(choices.daysAgo ?? 0)) });
}

/** Three instalments of 212,000 like the default's, but a fortnight apart, so that the first is late by exact days. */
export function lateBy(days: number): LoanChoices {
  const product = { repaymentFrequency: 'bi_weekly', durationUnit: 'weeks', interestRatePerAnnum: 52 } as const;
  // 52% a year is 1% a week, so 6 weeks add 36,000 to 600,000, and 636,000 / 3 = 212,000. The
  // first instalment falls due 14 days after payout: lateBy(40) pays out 54 days ago.
  return { product, duration: 6, daysAgo: 14 + days };
}
