import { today } from '#contract/calendar-day.ts';
import { percentOf } from '#contract/numbers.ts';
import type { StatusMoves } from '#contract/status-actions.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import { policyNumber } from '../lending-policy.ts';
import { lending } from '../lending-roles.ts';
import { installmentCount, type RepaymentPlan, repaymentPlan } from '../loans/loan-schedule.ts';
import type { ApplicationStatus, Appraisal, ApprovalLevel, LoanApplication } from './application.ts';
import type { LoanProduct } from './product.ts';

export const PURPOSES = ['business', 'agriculture', 'education', 'medical', 'housing', 'consumption', 'other'] as const;

/** A change of one of these undoes an appraisal and an approval. */
export const TERM_FIELDS = [
  'clientId',
  'productId',
  'requestedAmount',
  'requestedDuration',
  'requestedDurationUnit',
] as const;

const REVIEWED: readonly ApplicationStatus[] = ['appraised', 'under_review', 'approved'];
const CLOSED: readonly ApplicationStatus[] = ['disbursed', 'rejected', 'cancelled', 'withdrawn'];

export const isReviewed = ({ status }: LoanApplication) => REVIEWED.includes(status);

/** Its terms can no longer change. */
export const isClosed = ({ status }: LoanApplication) => CLOSED.includes(status);

export const applicationMoves = {
  submit: { from: ['draft'], to: 'submitted', permission: lending.right('manage_clients') },
  appraise: {
    from: ['submitted', 'under_appraisal', 'appraised'],
    to: 'appraised',
    permission: lending.right('appraise_loan'),
  },
  approve: { from: ['appraised', 'under_review'], to: 'approved', permission: lending.right('approve_loan') },
  reject: {
    from: ['submitted', 'under_appraisal', 'appraised', 'under_review'],
    to: 'rejected',
    permission: lending.right('approve_loan'),
  },
  disburse: { from: ['approved'], to: 'disbursed', permission: lending.right('disburse_loan') },
} satisfies StatusMoves<LoanApplication>;

/** Lowest first. */
export const APPROVAL_LEVELS: readonly ApprovalLevel[] = [
  'loan_officer',
  'branch_manager',
  'credit_committee',
  'director',
  'ceo',
  'board',
];

type ProductLimits = Pick<LoanProduct, 'loanOfficerLimit' | 'branchManagerLimit'>;

/** The level above the highest one whose ceiling the amount passes. A ceiling of 0 is unset. */
export function approvalLevelFor(amount: number, settings: TenantSettings, product: ProductLimits): ApprovalLevel {
  const limit = (level: string) => policyNumber(settings, `mfPolicy${level}`);
  const passes = (...ceilings: (number | null | undefined)[]) => ceilings.some((most) => most && amount > most);
  if (passes(limit('BoardRequiredAbove'))) return 'board';
  if (passes(limit('DirectorMax'))) return 'ceo';
  if (passes(limit('CreditCommitteeMax'))) return 'director';
  if (passes(limit('BranchManagerMax'), product.branchManagerLimit)) return 'credit_committee';
  if (passes(limit('LoanOfficerMax'), product.loanOfficerLimit)) return 'branch_manager';
  return 'loan_officer';
}

export function guarantorsNeeded({ requiresGuarantor, minGuarantors }: LoanProduct): number {
  return requiresGuarantor ? Math.max(1, minGuarantors ?? 0) : 0;
}

export type AskedTerms = Pick<LoanApplication, 'requestedAmount' | 'requestedDuration' | 'requestedDurationUnit'>;

/** The loan as it would be if paid out today. */
export function planOf(product: LoanProduct, asked: AskedTerms): RepaymentPlan {
  const {
    requestedAmount: amount,
    requestedDuration: duration,
    requestedDurationUnit: durationUnit = 'months',
  } = asked;
  return repaymentPlan(product, { amount, duration, durationUnit, startDate: today() });
}

/** What a client is taken to be able to repay a month: two fifths of the income. */
export const repaymentCapacity = (monthlyIncome: number | null | undefined) => Math.round((monthlyIncome ?? 0) * 0.4);

/** The share of a month's income, in percent, that this loan and the client's other debts would take. */
export function debtToIncome(
  product: LoanProduct,
  asked: AskedTerms,
  { monthlyIncome, monthlyDebtPayments }: Pick<Appraisal, 'monthlyIncome' | 'monthlyDebtPayments'>,
): number {
  const months = installmentCount(asked.requestedDuration, asked.requestedDurationUnit ?? 'months', 'monthly');
  const eachMonth = planOf(product, asked).totalRepayable / months + monthlyDebtPayments;
  return Math.round(percentOf(eachMonth, monthlyIncome) * 10) / 10;
}
