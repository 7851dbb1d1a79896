import type { Frequency, InterestMethod } from '../applications/product.ts';

export type LoanStatus = 'active' | 'rescheduled' | 'restructured' | 'completed' | 'defaulted' | 'written_off';

export const PAR_BUCKETS = ['current', 'par1_30', 'par31_90', 'par91_180', 'par181_360', 'parOver360'] as const;
export type ParBucket = (typeof PAR_BUCKETS)[number];

export const PAYMENT_METHODS = ['cash', 'mobile_money', 'bank_transfer', 'cheque'] as const;
export type PaymentMethod = (typeof PAYMENT_METHODS)[number];

/** The ways in which a loan is paid out or settled. */
export type PayoutMethod = Exclude<PaymentMethod, 'cheque'>;

export interface ScheduleLine {
  installmentNumber: number;
  dueDate: string;
  principal: number;
  interest: number;
  fees?: number;
  penalty?: number;
  total: number;
  totalPaid?: number;
  status: 'pending' | 'partial' | 'overdue' | 'paid';
  daysOverdue?: number;
}

/** What has fallen due, and what comes next. It changes with the day. */
export interface LoanPosition {
  /** How late the oldest unpaid instalment is. */
  daysInArrears: number;
  arrearsPrincipal: number;
  arrearsInterest: number;
  parBucket: string;
  /** A fraction: 0.05 is 5%. */
  provisionRate: number;
  dueNowCount: number;
  dueNowAmount: number;
  dueNowSince?: string;
  nextDueDate?: string;
  nextDueAmount?: number;
}

export interface LoanBalances {
  status: LoanStatus;
  totalInstallments: number;
  paidInstallments: number;
  installmentAmount: number;
  maturityDate: string;
  totalRepaid: number;
  outstandingPrincipal: number;
  outstandingInterest?: number;
  /** Charged, and neither paid nor waived. */
  accruedPenalty: number;
  /** The principal that left the books. */
  writtenOffAmount?: number;
  /** What was repaid since then, or while the loan was more than 30 days late. */
  recoveredAmount?: number;
  rescheduledAt?: string;
  writtenOffAt?: string;
}

export interface LoanFacts {
  loanId: string;
  loanNumber: string;
  applicationId: string;
  clientId: string;
  branchId: string;
  productId: string;
  productName: string;
  loanOfficerUserId?: string;
  principalAmount: number;
  interestRatePerAnnum: number;
  interestMethod?: InterestMethod;
  installmentFrequency: Frequency;
  purpose?: string;
  /** The client's first loan is cycle 1. */
  cycleNumber?: number;
  approvedAt?: string;
  approvedBy?: string;
  disbursedAt: string;
  disbursedByUserId?: string;
  disbursementMethod?: PayoutMethod;
  /** What the client was handed. */
  netDisbursed?: number;
  collateralValue?: number;
  recoveryOfficerId?: string;
  lastFollowUpAt?: string;
  promiseToPayAt?: string;
  ptpAmount?: number;
  ptpStatus?: 'pending' | 'kept' | 'broken';
}

export interface Loan extends LoanFacts, LoanBalances, LoanPosition {
  clientName?: string;
  clientPhone?: string;
  clientPhoneNumber?: string;
  phoneNumber?: string;
  schedule?: ScheduleLine[];
}

export interface Payment {
  paymentId: string;
  paymentNumber: string;
  loanId: string;
  loanNumber?: string;
  clientId?: string;
  branchId?: string;
  totalAmount: number;
  principalApplied: number;
  interestApplied: number;
  penaltyApplied: number;
  feesApplied?: number;
  /** A premium that came in with the repayment. It is no part of the loan, nor of `totalAmount`. */
  insuranceApplied?: number;
  /** Nobody enters the last two: the client's bank pays by itself. */
  method: PaymentMethod | 'standing_order' | 'direct_debit';
  paymentDate: string;
  status: 'confirmed' | 'reversed';
  reversalReason?: string;
  reference?: string;
  mobileMoneyTransactionId?: string;
  /** `system` when nobody was named. */
  receivedByUserId?: string;
  notes?: string;
  /** Who last corrected it by hand, when and why. */
  adjustmentType?: string;
  adjustmentReason?: string;
  adjustedBy?: string;
  manualAdjustmentAt?: string;
}

/** What ends the loan today. */
export interface SettlementQuote {
  outstandingPrincipal: number;
  accruedInterestToDate: number;
  accruedPenalty: number;
  outstandingFees: number;
  /** The interest of the days to come, which a settlement waives. */
  interestSaved: number;
  totalSettlementAmount: number;
}

export interface PaymentLink {
  linkId: string;
  amount: number;
  status: 'pending' | 'paid' | 'failed' | 'cancelled' | 'expired' | 'needs_review';
  note?: string;
  createdAt?: string;
}

/** Repayments are due on it, and it can be settled or rescheduled. */
export function isLive({ status }: { status: string }): boolean {
  return status === 'active' || status === 'rescheduled';
}
