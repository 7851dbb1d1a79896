/*
 * Checks what is entered for an expense claim, types the stored claim and lists the moves its
 * status can make. The stored type takes its entered fields from the schema's output, so a change
 * to the schema reaches both. A claim goes from submitted through approved to reimbursed.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalDay, positiveAmount, requiredLongText } from '#contract/field-shapes.ts';
import type { StatusMoves } from '#contract/status-actions.ts';
import type { OfEmployee } from './employee.ts';

export const claimInput = v.object({
  category: v.optional(longText, 'other'),
  amount: positiveAmount,
  description: requiredLongText,
  expenseDate: optionalDay,
  receiptUrl: v.optional(
    v.pipe(
      longText,
      v.regex(
        /^$|^https?:\/\//iu,
        inBoth(['The receipt link must be a web address.', 'Kiungo cha risiti lazima kiwe anwani ya tovuti.']),
      ),
    ),
  ),
});

export type ClaimInput = v.InferOutput<typeof claimInput>;

export interface ExpenseClaim extends ClaimInput, OfEmployee {
  expenseClaimId: string;
  claimNumber: string;
  /** The employee's. Production: our own field. */
  branchId?: string;
  status: 'submitted' | 'approved' | 'rejected' | 'reimbursed';
  submittedByUserId?: string;
  reviewedByUserId?: string;
  rejectionReason?: string;
  reimbursementRef?: string;
  payDate?: string;
}

/**
 * Reimbursing starts from approved alone, so a submitted claim has to be approved first. No move
 * leads out of rejected.
 */
export const claimMoves = {
  approve: { from: ['submitted'], to: 'approved' },
  /** Also takes back an approval, or a payment with its expense. */
  reject: { from: ['submitted', 'approved', 'reimbursed'], to: 'rejected' },
  reimburse: { from: ['approved'], to: 'reimbursed' },
} satisfies StatusMoves<ExpenseClaim>;
