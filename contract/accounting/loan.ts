import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { amount, documentDay, fraction, requiredText, trimmedText, wholeNumber } from '../field-shapes.ts';

const text = v.optional(trimmedText, '');
const periods = v.optional(wholeNumber(0, 1200), 0);

const charge = v.object({
  label: requiredText(),
  amount: v.optional(amount),
  percentOfPrincipal: v.optional(fraction),
  timing: v.optional(v.picklist(['upfront', 'capitalised', 'periodic']), 'upfront'),
});

export const loanInput = v.object({
  providerName: requiredText(inBoth(['Who lent the money?', 'Nani alikukopesha?'])),
  reference: text,
  providerContact: text,
  purpose: text,
  principal: v.pipe(amount, v.gtValue(0, inBoth(['How much was borrowed?', 'Ulikopa kiasi gani?']))),
  currencyCode: v.optional(v.pipe(v.string(), v.toUpperCase(), v.regex(/^[A-Z]{3}$/u)), 'TZS'),
  /** Shillings for one unit of its currency, on the day that the money came. */
  exchangeRate: v.optional(v.pipe(amount, v.gtValue(0))),
  /** 0.18 is 18% a year. */
  annualRate: v.optional(fraction, 0),
  interestMethod: v.optional(
    v.picklist(['reducing_balance', 'equal_principal', 'flat', 'interest_only']),
    'reducing_balance',
  ),
  repaymentFrequency: v.optional(
    v.picklist(['weekly', 'fortnightly', 'monthly', 'quarterly', 'half_yearly', 'yearly']),
    'monthly',
  ),
  termPeriods: periods,
  /** The first periods of the term, in which no principal is repaid. */
  gracePeriods: periods,
  startDate: v.optional(documentDay, ''),
  firstRepaymentDate: v.optional(documentDay, ''),
  status: v.optional(v.picklist(['pending', 'active', 'settled', 'cancelled']), 'active'),
  charges: v.optional(v.array(charge), []),
  autoPost: v.optional(v.boolean(), false),
  liabilityAccountCode: text,
  bankAccountCode: text,
  interestAccountCode: text,
  notes: text,
});

export const repaymentInput = v.object({
  amount: v.pipe(amount, v.minValue(0.01, inBoth(['How much was paid?', 'Umelipa kiasi gani?']))),
  paidOn: v.optional(documentDay, ''),
  paymentMethod: text,
  reference: text,
  /** Shillings for one unit of the loan's currency, on the day that it was paid. */
  exchangeRate: v.optional(v.pipe(amount, v.gtValue(0))),
  /** Absent on a lump sum. */
  periodNumber: v.optional(wholeNumber(1)),
});

export type LoanCharge = v.InferOutput<typeof charge>;
export type LoanTerms = v.InferOutput<typeof loanInput>;
export type LoanInput = v.InferInput<typeof loanInput>;

export interface Repayment extends v.InferOutput<typeof repaymentInput> {
  repaymentId: string;
  /** The loan's when it was paid. Its rate says nothing once the loan turns out to be in another currency. */
  currencyCode?: string;
}

export interface Loan extends LoanTerms {
  loanId: string;
  branchId: string;
  exchangeRate: number;
  repayments: Repayment[];
  /** Its interest follows the length of the first period. Not so on a loan whose repayments began before that rule. */
  countsFirstPeriod?: boolean;
}

export interface ScheduleRow {
  periodNumber: number;
  isGrace: boolean;
  dueDate: string;
  openingBalance: number;
  principal: number;
  interest: number;
  charges: number;
  total: number;
  closingBalance: number;
}

export interface LoanSchedule {
  currencyCode: string;
  rows: ScheduleRow[];
  unavailableReason?: string | undefined;
  principal: number;
  netDisbursed: number;
  totalRepayable: number;
  totalInterest: number;
  totalCharges: number;
  totalCostOfBorrowing: number;
  effectiveAnnualRatePercent: number;
}

export interface LoanProgress {
  periodsPaid: number;
  balanceOutstanding: number;
  overduePeriods: number;
  overdueAmount: number;
  percentComplete: number;
  totalPaid: number;
  remainingToPay: number;
}

export interface LoanDetail {
  loan: Loan;
  schedule: LoanSchedule;
  progress?: LoanProgress;
  /** After a save that could not be posted to the ledger. The record is saved all the same. */
  postingError?: string | undefined;
}

export interface LoanRegister {
  loans: (Pick<LoanDetail, 'loan'> & Partial<LoanDetail>)[];
  /** Of the active loans, in shillings. */
  summary?: { activeCount: number; totalPrincipal: number; totalRepaid: number };
}

export interface LoanEvent {
  kind: 'drawdown' | 'repayment' | 'overdue' | 'settled';
  title: string;
  at: string;
  amount?: number;
  detail: string;
}
