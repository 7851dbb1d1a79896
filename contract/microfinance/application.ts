/*
 * Describes a loan application and what secures it: the guarantors who answer for it and the
 * collateral pledged. The records refer to one another by id rather than by nesting, and an
 * application's `status` is the value that the status moves read and change. Fields marked
 * optional may be absent from a record, so readers have to allow for that.
 */
import type { DurationUnit } from './product.ts';

export type ApplicationStatus =
  | 'draft'
  | 'submitted'
  | 'under_appraisal'
  | 'appraised'
  | 'under_review'
  | 'approved'
  | 'disbursed'
  | 'rejected'
  | 'cancelled'
  | 'withdrawn';

/**
 * The same names, in rising order, make up `APPROVAL_LEVELS`. A union has no order of its own, so
 * compare levels through that list.
 */
export type ApprovalLevel = 'loan_officer' | 'branch_manager' | 'credit_committee' | 'director' | 'ceo' | 'board';
export type Purpose = 'business' | 'agriculture' | 'education' | 'medical' | 'housing' | 'consumption' | 'other';

export interface LoanApplication {
  applicationId: string;
  applicationNumber: string;
  branchId: string;
  status: ApplicationStatus;
  clientId: string;
  clientName?: string;
  groupId?: string | null;
  productId: string;
  productName?: string;
  requestedAmount: number;
  requestedDuration: number;
  requestedDurationUnit?: DurationUnit;
  purposeCategory?: Purpose;
  purpose?: string;
  requiredApprovalLevel?: ApprovalLevel;
  expectedProfit?: number;
  createdByUserId?: string;
  createdAt?: string;
  submittedAt?: string;
  approvedAt?: string;
  approvedByUserId?: string;
  decidedAt?: string;
  rejectedAt?: string;
  rejectionReason?: string;
  decisionNotes?: string;
  /** Set by the payout. */
  loanId?: string;
}

export interface Guarantor {
  guarantorId: string;
  applicationId: string;
  loanId?: string;
  /**
   * A plain string, unlike an application's status, so the compiler won't catch a misspelt value
   * in a comparison.
   */
  status: string;
  declineReason?: string;
  firstName: string;
  lastName: string;
  nationalId: string;
  nationalIdType: string;
  phoneNumber: string;
  relationship: string;
  occupation: string;
  employer?: string | null;
  monthlyIncome?: number | null;
  /** What the guarantor pledges. */
  collateralDescription?: string | null;
  collateralValue?: number | null;
}

export interface Collateral {
  collateralId: string;
  applicationId?: string;
  loanId?: string;
  /**
   * The three links are all optional, so a piece of collateral can be tied to an application, a
   * loan or a client, or to several of them.
   */
  clientId?: string;
  status: string;
  type: string;
  description: string;
  estimatedValue: number;
  /** The latest valuer's figure. */
  valuationAmount?: number;
  photoUrl?: string;
  photoUrls?: string[];
}
