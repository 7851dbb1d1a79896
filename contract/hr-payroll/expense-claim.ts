import * as v from 'valibot';
import type { OfEmployee } from './employee.ts';
import { optionalDay, positiveAmount, requiredText, text } from './input-fields.ts';

export const claimInput = v.object({
  category: v.optional(text, 'other'),
  amount: positiveAmount,
  description: requiredText,
  expenseDate: optionalDay,
  receiptUrl: v.optional(v.pipe(text, v.regex(/^$|^https?:\/\//iu, 'The receipt link must be a web address.'))),
});

export type ClaimInput = v.InferOutput<typeof claimInput>;

export interface ExpenseClaim extends ClaimInput, OfEmployee {
  expenseClaimId: string;
  claimNumber: string;
  status: 'submitted' | 'approved' | 'rejected' | 'reimbursed';
  submittedByUserId?: string;
  reviewedByUserId?: string;
  rejectionReason?: string;
  reimbursementRef?: string;
}
