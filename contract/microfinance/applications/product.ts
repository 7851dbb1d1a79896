export const FREQUENCIES = ['monthly', 'weekly', 'bi_weekly', 'daily'] as const;
export const DURATION_UNITS = ['months', 'weeks', 'days'] as const;
export const INTEREST_METHODS = ['flat_rate', 'declining_balance'] as const;

export type Frequency = (typeof FREQUENCIES)[number];
export type DurationUnit = (typeof DURATION_UNITS)[number];
export type InterestMethod = (typeof INTEREST_METHODS)[number];
export type ChargeType = 'flat' | 'percentage';

/**
 * `flat` is charged once for each spell of arrears and `flat_per_installment` for each late instalment. The
 * percentages are charged for each month begun, on the late instalment or on the principal in it.
 */
export type PenaltyType = 'flat' | 'flat_per_installment' | 'percentage_arrears' | 'percentage_principal';

export interface PenaltyTerms {
  penaltyType?: PenaltyType | null;
  penaltyValue?: number | null;
  penaltyGraceDays?: number | null;
}

/** Paid to outside parties. They are disclosed to the client, and are no part of the payout or the instalments. */
export interface OutsideCosts {
  insuranceFeeType?: ChargeType | null;
  insuranceFeeValue?: number | null;
  legalFeeType?: ChargeType | null;
  legalFeeValue?: number | null;
}

/** What a client is promised when a loan is approved, whatever becomes of the product. */
export type AgreedTerms = PenaltyTerms &
  OutsideCosts &
  Pick<
    LoanProduct,
    | 'interestRatePerAnnum'
    | 'interestMethod'
    | 'repaymentFrequency'
    | 'processingFeeType'
    | 'processingFeeValue'
    | 'feeCollectionMethod'
  >;

export interface LoanProduct extends PenaltyTerms, OutsideCosts {
  productId: string;
  name: string;
  description?: string | null;
  productType?: string;
  isActive: boolean;
  /** In percent: 24 is 2% a month. */
  interestRatePerAnnum: number;
  interestMethod: InterestMethod;
  repaymentFrequency: Frequency;
  minAmount: number;
  maxAmount: number;
  minDuration: number;
  maxDuration: number;
  durationUnit: DurationUnit;
  processingFeeType?: ChargeType | null;
  processingFeeValue?: number | null;
  feeCollectionMethod?: 'upfront' | 'amortized';
  requiresCollateral?: boolean;
  collateralTypes?: string[];
  requiresGuarantor?: boolean;
  minGuarantors?: number;
  /** A limit of 0 is unset. */
  loanOfficerLimit?: number | null;
  branchManagerLimit?: number | null;
}
