/*
 * Holds the rules that decide how a loan application moves from status to status, who must approve
 * it and how many guarantors it needs. The functions work purely on the values passed in: an
 * application's status, an amount with its policy and product limits, or a product's guarantor
 * settings. The status lists, the moves and the approval ladder are plain constants, so a new
 * status or level has to be fitted into them as well as into the types.
 */
import type { StatusMoves } from '#contract/status-actions.ts';
import type { ApplicationStatus, ApprovalLevel, LoanApplication } from './application.ts';
import type { LendingPolicy } from './lending-policy.ts';
import { lending } from './lending-roles.ts';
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

/**
 * An application in one of these has an appraisal that a change of terms would undo.
 * `under_appraisal` is left out because its appraisal isn't finished.
 */
const REVIEWED: readonly ApplicationStatus[] = ['appraised', 'under_review', 'approved'];
const CLOSED: readonly ApplicationStatus[] = ['disbursed', 'rejected', 'cancelled', 'withdrawn'];

export const isReviewed = ({ status }: LoanApplication) => REVIEWED.includes(status);

/** Its terms can no longer change. */
export const isClosed = ({ status }: LoanApplication) => CLOSED.includes(status);

/**
 * `satisfies` checks the table against the status type yet keeps the literal names for callers.
 * `appraised` is among the sources of `appraise`, so an appraisal can be redone, but an approved
 * application can be neither appraised nor rejected from here.
 */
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
export function approvalLevelFor(amount: number, policy: LendingPolicy, product: ProductLimits): ApprovalLevel {
  // Null, undefined and 0 are falsy, so an unset ceiling is skipped. An amount equal to a ceiling
  // is still within it.
  const passes = (...ceilings: (number | null | undefined)[]) => ceilings.some((most) => most && amount > most);
  // The order matters: the highest ceiling is tried first and the first one passed decides. With
  // an officer maximum of 1,000, a manager maximum of 5,000 and nothing else set, 5,000 goes to
  // the branch manager and 5,001 to the credit committee.
  if (passes(policy.mfPolicyBoardRequiredAbove)) return 'board';
  if (passes(policy.mfPolicyDirectorMax)) return 'ceo';
  if (passes(policy.mfPolicyCreditCommitteeMax)) return 'director';
  // The policy and the product can both set this ceiling. Passing either is enough, so the
  // stricter one wins.
  if (passes(policy.mfPolicyBranchManagerMax, product.branchManagerLimit)) return 'credit_committee';
  if (passes(policy.mfPolicyLoanOfficerMax, product.loanOfficerLimit)) return 'branch_manager';
  return 'loan_officer';
}

export function guarantorsNeeded({ requiresGuarantor, minGuarantors }: LoanProduct): number {
  // A product that requires a guarantor needs at least one, even when its minimum is missing or 0.
  // Without the requirement the minimum is ignored, so a stored 3 still gives 0.
  return requiresGuarantor ? Math.max(1, minGuarantors ?? 0) : 0;
}
