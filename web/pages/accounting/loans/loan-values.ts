/*
 * Translates between a loan record and the values its form edits. loanValues fills every field, so
 * the form has no undefined ones, and loanOf turns the edited values back into the body that is
 * saved. Rates and charge percentages change scale on the way, 0.18 in the record being 18 in the
 * form, so the two functions have to change together.
 */
import { toFraction, toPercent } from '#contract/accounting/document-totals.ts';
import type { Loan, LoanCharge, LoanInput, LoanTerms } from '#contract/accounting/loan.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { type CurrencyValues, currencyValues } from '#features/currency/document-currency-fields.tsx';

export interface ChargeValues extends Pick<LoanCharge, 'label' | 'timing'> {
  /**
   * Null means the field was left blank, which is distinct from a typed 0.
   */
  amount: number | null;
  percent: number | null;
}

/** The form takes percentages where the record keeps fractions. */
export interface LoanValues extends Omit<LoanTerms, 'annualRate' | 'charges' | keyof CurrencyValues>, CurrencyValues {
  ratePercent: number | null;
  charges: ChargeValues[];
}

/**
 * The loose comparison catches null as well as undefined, yet lets 0 through: an interest-free
 * loan shows 0, not a blank.
 */
const percentOf = (fraction: number | undefined) => (fraction == null ? null : toPercent(fraction));

/** What a new loan starts with. A stored one keeps its blanks: a loan kept out of the books must not enter them unasked. */
const newLoan = (): Partial<Loan> => ({
  termPeriods: 12,
  startDate: today(),
  autoPost: true,
  liabilityAccountCode: '2500',
  bankAccountCode: '1100',
  interestAccountCode: '6610',
});

/**
 * The defaults of a new loan apply only when no argument is given. A stored loan without a term
 * gets 0 rather than 12, and one without autoPost gets false rather than true.
 */
export function loanValues(loan: Partial<Loan> = newLoan()): LoanValues {
  return {
    providerName: loan.providerName ?? '',
    reference: loan.reference ?? '',
    providerContact: loan.providerContact ?? '',
    purpose: loan.purpose ?? '',
    principal: loan.principal ?? 0,
    ...currencyValues(loan),
    ratePercent: percentOf(loan.annualRate),
    interestMethod: loan.interestMethod ?? 'reducing_balance',
    repaymentFrequency: loan.repaymentFrequency ?? 'monthly',
    termPeriods: loan.termPeriods ?? 0,
    gracePeriods: loan.gracePeriods ?? 0,
    startDate: loan.startDate ?? '',
    firstRepaymentDate: loan.firstRepaymentDate ?? '',
    status: loan.status ?? 'active',
    charges: (loan.charges ?? []).map(({ label, amount, percentOfPrincipal, timing }) => ({
      label,
      amount: amount ?? null,
      percent: percentOf(percentOfPrincipal),
      timing: timing ?? 'upfront',
    })),
    autoPost: loan.autoPost ?? false,
    liabilityAccountCode: loan.liabilityAccountCode ?? '',
    bankAccountCode: loan.bankAccountCode ?? '',
    interestAccountCode: loan.interestAccountCode ?? '',
    notes: loan.notes ?? '',
  };
}

/** A charge without a label, or with neither figure, is dropped. */
export function loanOf({ ratePercent, charges, exchangeRate, hasOwnRate: _ownRate, ...terms }: LoanValues): LoanInput {
  // The exchange rate was taken out of terms so that it can be added back for a foreign currency
  // only. A blank annual rate is sent as undefined while 0 stays 0. In a charge, however, 0 and
  // blank alike become undefined.
  return {
    ...terms,
    ...(terms.currencyCode !== BASE_CURRENCY && { exchangeRate }),
    annualRate: ratePercent === null ? undefined : toFraction(ratePercent),
    charges: charges
      .filter(({ label, amount, percent }) => label.trim() && (amount !== null || percent !== null))
      .map(({ label, amount, percent, timing }) => ({
        label,
        timing,
        amount: amount || undefined,
        percentOfPrincipal: percent ? toFraction(percent) : undefined,
      })),
  };
}
