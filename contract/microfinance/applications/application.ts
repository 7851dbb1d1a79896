/*
 * Describes the records behind a loan application: its appraisal, the application itself, its
 * guarantors and its collateral. The appraisal is a type of its own because it is sent as a
 * complete body when an officer appraises, then appears on the application as optional fields.
 * Agreed terms are kept on the application too, so that later changes to the product needn't alter
 * what was approved. Guarantors and collateral point back by id.
 */
import type { AgreedTerms, DurationUnit } from './product.ts';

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

export type ApprovalLevel = 'loan_officer' | 'branch_manager' | 'credit_committee' | 'director' | 'ceo' | 'board';
export type Purpose = 'business' | 'agriculture' | 'education' | 'medical' | 'housing' | 'consumption' | 'other';

/**
 * These two lists exist at run time as well, and the types of `officerRecommendation` and
 * `riskGrade` are read from them, so choices and types stay in step.
 */
export const RECOMMENDATIONS = ['approve', 'reduce', 'decline'] as const;
export const RISK_GRADES = ['low', 'medium', 'high'] as const;

/**
 * Everything but the notes is required here, so an appraisal can't be sent half filled.
 */
export interface Appraisal {
  monthlyIncome: number;
  /** What the client already pays other lenders each month. */
  monthlyDebtPayments: number;
  /** From 0 to 100. */
  cashFlowScore: number;
  recommendedAmount: number;
  officerRecommendation: (typeof RECOMMENDATIONS)[number];
  riskGrade: (typeof RISK_GRADES)[number];
  appraisalNotes?: string;
}

/**
 * `Partial` makes the appraisal's fields optional, since a draft has none yet. Check for them
 * before calculating, even where the status suggests an appraisal.
 */
export interface LoanApplication extends Partial<Appraisal> {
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
  /**
   * May be absent; the repayment plan and the debt ratio then count the duration in months.
   */
  requestedDurationUnit?: DurationUnit;
  purposeCategory?: Purpose;
  purpose?: string;
  requiredApprovalLevel?: ApprovalLevel;
  expectedProfit?: number;
  createdByUserId?: string;
  createdAt?: string;
  submittedAt?: string;
  appraisedAt?: string;
  appraisedByUserId?: string;
  /** In percent of the monthly income, this loan included. */
  dtiRatio?: number;
  approvedAt?: string;
  approvedByUserId?: string;
  decidedAt?: string;
  rejectedAt?: string;
  rejectionReason?: string;
  decisionNotes?: string;
  /** Kept at the approval. One from before this was kept follows its product. */
  agreedTerms?: AgreedTerms;
  /** Set by the payout. */
  loanId?: string;
}

export interface Guarantor {
  guarantorId: string;
  applicationId: string;
  loanId?: string;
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
  /**
   * `otp` is missing from the body that records consent, which takes a photo or a signature with
   * its evidence. Consent by code goes through the send and verify routes instead.
   */
  consentMethod?: 'photo' | 'signature' | 'otp';
  consentAt?: string;
  consentEvidenceUrl?: string;
}

export interface Collateral {
  collateralId: string;
  applicationId?: string;
  loanId?: string;
  clientId?: string;
  status: string;
  type: string;
  description: string;
  estimatedValue: number;
  /**
   * Null is allowed as well as absence, here and in the three fields below, so test for both.
   */
  forcedSaleValue?: number | null;
  ownerName?: string | null;
  registrationNumber?: string | null;
  location?: string | null;
  /** The latest valuer's figure. */
  valuationAmount?: number;
  /** The day of that figure. */
  valuedAt?: string;
  photoUrl?: string;
  photoUrls?: string[];
}
