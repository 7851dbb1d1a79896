/*
 * Serves the borrowed loans over HTTP: listing, reading, creating, editing, and adding or deleting
 * a repayment. A write takes the loan as stored, saves the new state, brings the ledger into line
 * and leaves an audit record. New loans and repayments go through postNew, whose outcome is
 * returned as postingError; edits and deletions go through repostLoan, which compares the loan
 * before and after. Schedule and progress are not stored but worked out for each answer.
 */
import { loanInput, repaymentInput, type Loan, type LoanRegister, type LoanTerms } from '#contract/accounting/loan.ts';
import { today } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { newId } from '#server/platform/store/ids.ts';
import { postNew, repostLoan } from './loan-postings.ts';
import { loanActivity, loanProgress } from './loan-progress.ts';
import { chargesOf, loanSchedule } from './loan-schedule.ts';

const loans = defineCollection<Loan, 'loanId'>({
  name: 'accounting-loans',
  module: 'accounting',
  noun: 'loan',
  idField: 'loanId',
  byBranch: true,
});

/**
 * Depends on today, since a row becomes overdue as the days pass without any write to the loan.
 */
const detailOf = (loan: Loan) => ({ loan, schedule: loanSchedule(loan), progress: loanProgress(loan, today()) });

/**
 * Checks the terms and fills in the start date and exchange rate, for a new loan and for an edit
 * alike. An edit that leaves out the start date keeps the stored one, and it is settled first
 * because the first repayment is compared with it.
 */
function checked(context: MemberContext, terms: LoanTerms, stored?: Loan) {
  const startDate = terms.startDate || stored?.startDate || today();
  // The first condition lets a loan without grace through even when its term is 0.
  if (terms.gracePeriods > 0 && terms.gracePeriods >= terms.termPeriods) {
    refuse(400, 'grace_must_be_shorter_than_the_term', [
      'The grace must be shorter than the term.',
      'Muda wa neema lazima uwe mfupi kuliko muda wa mkopo.',
    ]);
  }
  // Equal is refused too, as nothing would then be received and no rate could be found for it.
  if (chargesOf(terms, 'upfront') >= terms.principal) {
    refuse(400, 'upfront_charges_must_be_less_than_the_loan', [
      'The upfront charges must be less than the loan.',
      'Makato ya awali lazima yawe chini ya mkopo.',
    ]);
  }
  if (terms.firstRepaymentDate && terms.firstRepaymentDate < startDate) {
    refuse(400, 'first_repayment_is_before_the_drawdown', [
      'The first repayment cannot be before the drawdown.',
      'Rejesho la kwanza haliwezi kuwa kabla ya kupokea mkopo.',
    ]);
  }
  // While the currency stays the same, an edit without a rate keeps the one that the loan was
  // booked at. A changed currency makes the old rate meaningless, so a new one is looked up.
  const keepsRate = stored?.currencyCode === terms.currencyCode;
  return {
    ...terms,
    startDate,
    exchangeRate:
      terms.exchangeRate ?? (keepsRate ? stored.exchangeRate : shillingsPerUnit(context, terms.currencyCode)),
  };
}

/**
 * Hands the loan back so that the call can wrap a write or stand inside an answer.
 */
function audited(context: MemberContext, action: string, loan: Loan): Loan {
  recordAudit(context, {
    entityType: 'loan',
    kind: 'borrowed_loan',
    entityId: loan.loanId,
    action,
    summary: loan.providerName,
  });
  return loan;
}

function register(context: MemberContext): LoanRegister {
  const rows = listInView(context, loans).toReversed().map(detailOf);
  const active = rows.filter(({ loan }) => loan.status === 'active');
  // The list holds loans of every status, the summary the active ones. Amounts are turned into
  // shillings at each loan's own rate, also what was repaid, whatever rate a repayment had.
  return {
    loans: rows,
    summary: {
      activeCount: active.length,
      totalPrincipal: roundMoney(sumBy(active, ({ loan }) => loan.principal * loan.exchangeRate)),
      totalRepaid: roundMoney(sumBy(active, ({ loan, progress }) => progress.totalPaid * loan.exchangeRate)),
    },
  };
}

export const loansArea = defineArea({
  modules: ['accounting'],
  closedToCashiers: true,
  routes: [
    serve('GET /accounting/loans', register),
    serve('GET /accounting/loans/:loanId', (context) => detailOf(getInScope(context, loans, context.params.loanId))),
    serve('GET /accounting/loans/:loanId/activity', (context) => {
      const loan = getInScope(context, loans, context.params.loanId);
      return { activity: loanActivity(loan, today()), progress: loanProgress(loan, today()) };
    }),

    serve('POST /accounting/loans', { body: loanInput }, (context) => {
      const loan = audited(
        context,
        'created',
        loans.insert(context, { ...checked(context, context.body), repayments: [] }),
      );
      // The loan is already saved when it is posted, so a locked period shows up as postingError
      // beside a loan that is kept.
      return reply(201, { ...detailOf(loan), postingError: postNew(context, undefined, loan) });
    }),

    serve('PUT /accounting/loans/:loanId', { body: loanInput }, (context) => {
      const stored = getInScope(context, loans, context.params.loanId);
      const loan = loans.update(context, stored.loanId, checked(context, context.body, stored));
      // Here a locked period fails the whole request, unlike on creation, and no audit record is
      // written.
      repostLoan(context, stored, loan);
      return detailOf(audited(context, 'updated', loan));
    }),

    serve('POST /accounting/loans/:loanId/repayments', { body: repaymentInput }, (context) => {
      const stored = getInScope(context, loans, context.params.loanId);
      // A settled loan still takes repayments, because the lender may ask for more afterwards.
      if (stored.status === 'pending' || stored.status === 'cancelled') {
        refuse(409, 'loan_not_drawn', [
          'Only a loan that has been drawn can be repaid.',
          'Ni mkopo uliopokelewa pekee unaoweza kurejeshwa.',
        ]);
      }
      // The currency comes after the body, so a repayment is in the currency of its loan whatever
      // was sent.
      const repayment = {
        ...context.body,
        repaymentId: newId('repayment'),
        paidOn: context.body.paidOn || today(),
        currencyCode: stored.currencyCode,
      };
      const repayments = [...stored.repayments, repayment];
      // The trial loan already holds the new repayment, and loanSchedule would take it for one
      // repaid under whole first periods. The flag prevents that on the first repayment; it stands
      // before the stored loan so that a stored flag wins.
      const isSettled =
        loanProgress({ countsFirstPeriod: stored.repayments.length === 0, ...stored, repayments }, today())
          .remainingToPay === 0;
      // The flag is saved together with the first repayment, so the schedule does not shift once
      // the list is no longer empty. A repayment that leaves something to pay does not change the
      // status.
      const loan = loans.update(context, stored.loanId, {
        repayments,
        status: isSettled ? 'settled' : stored.status,
        ...(stored.repayments.length === 0 && { countsFirstPeriod: true }),
      });
      return reply(201, {
        ...detailOf(audited(context, 'repaid', loan)),
        postingError: postNew(context, stored, loan),
      });
    }),

    serve('DELETE /accounting/loans/:loanId/repayments/:repaymentId', (context) => {
      const stored = getInScope(context, loans, context.params.loanId);
      const repayments = stored.repayments.filter(({ repaymentId }) => repaymentId !== context.params.repaymentId);
      // Equal lengths mean that no repayment had this id.
      if (repayments.length === stored.repayments.length) {
        refuse(404, 'repayment_not_found', ['This repayment was not found.', 'Rejesho hili halikupatikana.']);
      }
      // Reckoned as an active loan, since a settled one may count as owing nothing whatever the
      // schedule says. A loan that was paid off early becomes active again if the schedule still
      // has something open.
      const owesAgain =
        stored.status === 'settled' &&
        loanProgress({ ...stored, repayments, status: 'active' }, today()).remainingToPay > 0;
      const loan = loans.update(context, stored.loanId, {
        repayments,
        status: owesAgain ? 'active' : stored.status,
      });
      repostLoan(context, stored, loan);
      return detailOf(audited(context, 'repayment_deleted', loan));
    }),
  ],
});
