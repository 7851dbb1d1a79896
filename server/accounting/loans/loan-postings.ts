import { isDeepStrictEqual } from 'node:util';
import type { Loan } from '#contract/accounting/loan.ts';
import { normalisePaymentSource, sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { BASE_CURRENCY, toMinorUnits } from '#contract/money.ts';
import type { Source } from '#server/ledger/journal-tables.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { credit, debit, replaceEntry, reverseEntries, type Posting, type PostingLine } from '#server/ledger/posting.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { applyRepayments } from './loan-progress.ts';
import { loanSchedule, openingDebt } from './loan-schedule.ts';

type LoanPosting = Posting & { source: Source };

/** The drawdown, then each repayment. Interest and charges are a cost when they are paid. */
function loanPostings(loan: Loan): LoanPosting[] {
  if (!loan.autoPost || loan.status === 'pending' || loan.status === 'cancelled') return [];
  const { branchId, providerName } = loan;
  const inCents = (amount: number, rate = loan.exchangeRate) => toMinorUnits(amount * rate);
  const liability = loan.liabilityAccountCode || ACCOUNT.longTermLoans;
  const bank = loan.bankAccountCode || ACCOUNT.bank;
  const [received, owed] = [inCents(loanSchedule(loan).netDisbursed), inCents(openingDebt(loan))];

  const drawdown = {
    source: { type: 'loan', id: loan.loanId },
    branchId,
    date: loan.startDate,
    narration: inBoth([`Loan from ${providerName}`, `Mkopo kutoka ${providerName}`]),
    lines: [debit(bank, received), debit(ACCOUNT.bankCharges, owed - received), credit(liability, owed)],
  };
  // A transfer or a cheque goes through the loan's own bank account.
  const paidFrom = (method: string) =>
    /^(cash|mobile_money)$/.test(normalisePaymentSource(method)) ? (sourceAccountCode(method) ?? bank) : bank;
  const repayments = applyRepayments(loan).applied.map(
    ({ repaymentId, paidOn, amount, interest, charges, exchangeRate, currencyCode = loan.currencyCode, ...paid }) => {
      const isForeign = loan.currencyCode !== BASE_CURRENCY && currencyCode === loan.currencyCode;
      const rate = isForeign ? exchangeRate : undefined;
      const onTheDay = (part: number) => inCents(part, rate);
      const [paidOut, interestPaid, chargesPaid] = [onTheDay(amount), onTheDay(interest), onTheDay(charges)];
      // The debt was booked at the rate of the day that the money came.
      const repaid = inCents(amount) - inCents(interest) - inCents(charges);
      const dearer = paidOut - interestPaid - chargesPaid - repaid;
      return {
        source: { type: 'loan_repayment', id: repaymentId },
        branchId,
        date: paidOn,
        narration: inBoth([`Loan repayment to ${providerName}`, `Rejesho la mkopo kwa ${providerName}`]),
        lines: [
          debit(liability, repaid),
          debit(loan.interestAccountCode || ACCOUNT.interestExpense, interestPaid),
          debit(ACCOUNT.bankCharges, chargesPaid),
          debit(dearer > 0 ? ACCOUNT.exchangeLoss : ACCOUNT.exchangeGain, dearer),
          credit(paidFrom(paid.paymentMethod), paidOut),
        ],
      };
    },
  );
  return [drawdown, ...repayments];
}

/** Posts the drawdown of a new loan, or a new repayment. When the ledger declines, the record stands and this says why. */
export function postNew(context: TenantContext, before: Loan | undefined, after: Loan): string | undefined {
  try {
    repostLoan(context, before, after);
    return undefined;
  } catch (error) {
    if (error instanceof Refusal) return inBoth(error.words);
    throw error;
  }
}

/** Whether the books hold other amounts, by an earlier rule, which can still be put right. */
function isOutdated(context: TenantContext, { source, lines }: LoanPosting): boolean {
  const filter = { referenceType: source.type, referenceId: source.id, status: 'posted' } as const;
  const [entry] = listEntries(context, filter);
  if (!entry || !isOpenDay(context, entry.postedAt)) return false;
  const wanted = lines.filter(({ minorUnits }) => minorUnits !== 0);
  const isBooked = ({ accountCode, minorUnits }: PostingLine) =>
    entry.lines.some(
      (line) => line.accountCode === accountCode && toMinorUnits(line.debitAmount - line.creditAmount) === minorUnits,
    );
  return entry.lines.length !== wanted.length || !wanted.every(isBooked);
}

/** After a change. Only entries that differ are touched, so a note can still be changed once a period is locked. */
export function repostLoan(context: TenantContext, before: Loan | undefined, after: Loan): void {
  const [posted, wanted] = [before ? loanPostings(before) : [], loanPostings(after)];
  const among = (postings: LoanPosting[], { source }: LoanPosting) =>
    postings.find((posting) => posting.source.id === source.id);
  for (const posting of posted) if (!among(wanted, posting)) reverseEntries(context, posting.source);
  for (const posting of wanted) {
    if (!isDeepStrictEqual(among(posted, posting), posting) || isOutdated(context, posting))
      replaceEntry(context, posting.source, posting);
  }
}
