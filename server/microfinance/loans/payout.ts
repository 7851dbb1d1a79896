/*
 * Turns an approved application into a loan, and lets the application go or claims it again when
 * that loan is removed or restored. payOutLoan checks the application, the day, the client and the
 * terms before it writes anything, then plays the loan book without events and stores its lines
 * and balances on the new loan. The application's status, the security links, the ledger postings
 * and the client's message follow, since they need the created loan. The application's loanId ties
 * the two records: reopenApplication clears it, and closeApplicationAgain sets it once more.
 */
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import type { Collateral, LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { AgreedTerms, LoanProduct } from '#contract/microfinance/applications/product.ts';
import { installmentCount, MOST_INSTALLMENTS, repaymentPlan } from '#contract/microfinance/loans/loan-schedule.ts';
import { isLive, type Loan, type PayoutMethod } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { notifyClient, shillings } from '../client-messages.ts';
import { applications, clients, collateral, guarantors, products } from '../records.ts';
import { chargeClosedDays } from './arrears.ts';
import { type LoanTerms, playBook } from './loan-book.ts';
import { balancesOf, presentLoan } from './loan-position.ts';
import { postPayout } from './loan-postings.ts';
import { loans } from './loan-records.ts';

interface Payout {
  method: PayoutMethod;
  /** For money that was handed over earlier. The schedule and the books start from that day. */
  day?: string | undefined;
}

/**
 * Copies the lending terms out of the product, so that later edits to the product don't reach a
 * loan that holds the copy. Missing optional terms become null, except that an unstated fee
 * collection counts as upfront.
 */
export function agreedTermsOf(product: LoanProduct): AgreedTerms {
  return {
    interestRatePerAnnum: product.interestRatePerAnnum,
    interestMethod: product.interestMethod,
    repaymentFrequency: product.repaymentFrequency,
    processingFeeType: product.processingFeeType ?? null,
    processingFeeValue: product.processingFeeValue ?? null,
    feeCollectionMethod: product.feeCollectionMethod ?? 'upfront',
    penaltyType: product.penaltyType ?? null,
    penaltyValue: product.penaltyValue ?? null,
    penaltyGraceDays: product.penaltyGraceDays ?? null,
    insuranceFeeType: product.insuranceFeeType ?? null,
    insuranceFeeValue: product.insuranceFeeValue ?? null,
    legalFeeType: product.legalFeeType ?? null,
    legalFeeValue: product.legalFeeValue ?? null,
  };
}

/**
 * Terms already agreed on the application win over the product's present ones, which serve as the
 * fallback. The amount is rounded to a whole number, so 250000.4 becomes 250000, and a duration
 * without a unit is read as months.
 */
function termsOf(product: LoanProduct, application: LoanApplication, startDate: string): LoanTerms {
  return {
    amount: Math.round(application.requestedAmount),
    duration: application.requestedDuration,
    durationUnit: application.requestedDurationUnit ?? 'months',
    startDate,
    ...(application.agreedTerms ?? agreedTermsOf(product)),
  };
}

/**
 * A term with exactly MOST_INSTALLMENTS instalments still passes. The count depends on the
 * repayment frequency as well as the duration, so the same duration can pass with one product and
 * be refused with another.
 */
export function requireWorkableTerm({ duration, durationUnit, repaymentFrequency }: LoanTerms): void {
  if (installmentCount(duration, durationUnit, repaymentFrequency) > MOST_INSTALLMENTS) {
    refuse(400, 'term_too_long', [
      `A loan can have at most ${MOST_INSTALLMENTS} instalments.`,
      `Mkopo unaweza kuwa na marejesho ${MOST_INSTALLMENTS} au chini.`,
    ]);
  }
}

/**
 * A valuation replaces the client's estimate even when it is 0, because only null or undefined
 * falls through to estimatedValue. Items valued at 300000 and merely estimated at 200000 add up to
 * 500000.
 */
export function pledgedValue(items: readonly Collateral[]): number {
  return sumBy(items, (item) => item.valuationAmount ?? item.estimatedValue);
}

function linkSecurity(context: TenantContext, { applicationId, clientId }: LoanApplication, loanId: string): void {
  for (const { guarantorId } of guarantors.list(context, { applicationId })) {
    guarantors.update(context, guarantorId, { loanId });
  }
  // Collateral takes the clientId along with the loanId, while guarantors take the loanId alone.
  for (const { collateralId } of collateral.list(context, { applicationId })) {
    collateral.update(context, collateralId, { loanId, clientId });
  }
}

/** Turns an approved application into a loan, once. The caller has checked the member's right and branch. */
export function payOutLoan(context: TenantContext, applicationId: string, { method, day = today() }: Payout): Loan {
  const application = applications.get(context, applicationId);
  // Tested ahead of the general status check, so that a second payout gets its own message instead
  // of the one about approval.
  if (application.status === 'disbursed')
    refuse(409, 'already_disbursed', ['This loan has already been paid out.', 'Mkopo huu umeshatolewa.']);
  if (application.status !== 'approved')
    refuse(409, 'invalid_status', [
      'Only an approved application is paid out.',
      'Ni ombi lililoidhinishwa pekee linalotolewa fedha.',
    ]);
  // Days are text in year-month-day order, so comparing them as text compares them in time. Today
  // itself is allowed.
  if (day > today())
    refuse(400, 'future_date', [
      'A payout cannot be dated in the future.',
      'Mkopo hauwezi kutolewa kwa tarehe ya baadaye.',
    ]);
  const { clientId, status, loanOfficerUserId } = clients.get(context, application.clientId);
  if (status === 'blacklisted')
    refuse(409, 'client_blacklisted', ['This client is on the blacklist.', 'Mteja huyu yuko kwenye orodha nyeusi.']);
  if (status === 'pending_kyc')
    refuse(409, 'kyc_pending', ["Approve this client's KYC first.", 'Idhinisha KYC ya mteja huyu kwanza.']);

  const product = products.get(context, application.productId);
  const terms = termsOf(product, application, day);
  // Must come before the plan and the book are worked out, so that an overlong schedule is refused
  // instead of built.
  requireWorkableTerm(terms);
  const { received } = repaymentPlan(terms, terms);
  // A fee equal to the loan is refused too, because the client would then receive 0. Otherwise
  // this same figure is stored as netDisbursed.
  if (received <= 0)
    refuse(409, 'fee_exceeds_loan', [
      'The upfront fee would take the whole loan.',
      'Ada ya awali ingemaliza mkopo wote.',
    ]);

  const book = playBook(terms, []);
  // The fields are worked out before the loan exists. So cycleNumber counts the client's earlier
  // loans and adds one, giving 3 after two loans, and the collateral is found by application
  // because it has no link to this loan yet. An empty loan officer falls back to whoever created
  // the application. A payout dated earlier is stamped 09:00 UTC on its day, while one for today
  // gets the present time.
  const loan = createRecord(context, loans, {
    ...balancesOf(book),
    terms,
    events: [],
    lines: book.lines,
    loanNumber: nextNumber(context, 'LN-', 5),
    applicationId,
    clientId,
    branchId: application.branchId,
    productId: product.productId,
    productName: product.name,
    loanOfficerUserId: loanOfficerUserId || application.createdByUserId,
    principalAmount: terms.amount,
    interestRatePerAnnum: terms.interestRatePerAnnum,
    interestMethod: terms.interestMethod,
    installmentFrequency: terms.repaymentFrequency,
    purpose: application.purposeCategory,
    cycleNumber: loans.count(context, { clientId }) + 1,
    approvedAt: application.approvedAt,
    approvedBy: application.approvedByUserId,
    disbursedAt: day === today() ? now().toISOString() : `${day}T09:00:00.000Z`,
    disbursedByUserId: context.userId,
    disbursementMethod: method,
    netDisbursed: received,
    collateralValue: pledgedValue(collateral.list(context, { applicationId })),
  });

  const { loanId, loanNumber, installmentAmount } = loan;
  // This status is what makes a second call for the same application stop at the first check.
  changeRecord(context, applications, applicationId, { status: 'disbursed', loanId }, { action: 'disbursed' });
  linkSecurity(context, application, loanId);
  postPayout(context, loan);
  const text = `Mkopo ${loanNumber} wa ${shillings(terms.amount)} umetolewa. Rejesho ni ${shillings(installmentAmount)}, la kwanza tarehe ${formatDayFirst(book.lines[0]?.dueDate)}.`;
  notifyClient(context, 'loan_disbursed', clientId, text);
  // Answers with the loan that chargeClosedDays returns, not with the one created above, so the
  // caller sees the position after that step.
  return presentLoan(context, chargeClosedDays(context, loan));
}

type OfApplication = Pick<Loan, 'applicationId' | 'loanId' | 'status'>;

/** A running loan that is deleted was a slip, so that its application waits for the right payout. */
export function reopenApplication(context: TenantContext, { applicationId, loanId, status }: OfApplication): void {
  const application = applications.find(context, applicationId);
  // An application that points to another loan, or is gone, stays untouched, and so does that of a
  // loan which is no longer live. Guarantors and collateral keep their loanId until linkSecurity
  // runs again.
  if (!isLive({ status }) || application?.loanId !== loanId) return;
  changeRecord(context, applications, application.applicationId, { status: 'approved', loanId: undefined });
}

/**
 * Undoes reopenApplication for a loan that counts again. It does nothing when the application
 * still points to this loan, and refuses when another loan has taken its place, since one
 * application can hold only one loanId.
 */
export function closeApplicationAgain(context: TenantContext, { applicationId, loanId }: OfApplication): void {
  const application = applications.find(context, applicationId);
  if (!application || application.loanId === loanId) return;
  if (application.loanId)
    refuse(409, 'paid_out_again', [
      `${application.applicationNumber} has been paid out again since. Delete that loan first.`,
      `${application.applicationNumber} limetolewa mkopo tena. Futa mkopo huo kwanza.`,
    ]);
  changeRecord(context, applications, application.applicationId, { status: 'disbursed', loanId });
  // Another payout may have moved the guarantors and collateral to its own loan in the meantime,
  // so they are linked to this one again.
  linkSecurity(context, application, loanId);
}
