/*
 * Serves the loan routes: listing and reading, waiving a penalty, rescheduling, updating arrears
 * and deleting. The handlers load the loan within the member's branches, and a waiver or
 * rescheduling is checked and then handed to addEvent as a new event, not written into the
 * balances. The changed loan is presented as of today in the answer. The trash hooks take a loan's
 * entries and repayments out together and rebuild both on its return.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { optionalLongText, positiveAmount, wholeNumber } from '#contract/field-shapes.ts';
import { DURATION_UNITS } from '#contract/microfinance/applications/product.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { isLive, type Loan } from '#contract/microfinance/loans/loan.ts';
import { defineArea } from '#server/platform/area.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { givenReason } from '../change-log.ts';
import { shillings } from '../client-messages.ts';
import { resolveCasesOnceCurrent } from '../collections/cases.ts';
import { clients } from '../records.ts';
import { defineTrashable } from '../trash.ts';
import { chargeClosedDays, updateArrears } from './arrears.ts';
import { unpaid } from './book-lines.ts';
import { addEvent, requireLive, takeOverLoan } from './loan-history.ts';
import { presentLoan, presentLoans, scheduleOf } from './loan-position.ts';
import { postPayout, postRepayment, postTransfers, postWriteOff, removePostings } from './loan-postings.ts';
import { loanInPath, loans, payments, type StoredLoan } from './loan-records.ts';
import { closeApplicationAgain, reopenApplication, requireWorkableTerm } from './payout.ts';

const rescheduleInput = v.object({
  duration: wholeNumber(1),
  durationUnit: v.picklist(DURATION_UNITS),
  interestRatePerAnnum: v.pipe(v.number(), v.minValue(0), v.maxValue(1000)),
  reason: givenReason,
});

/** A loan's repayments go to the trash with it, and its entries leave the books until it returns. */
const trashLoan = defineTrashable(loans, {
  permission: lending.right('delete_loan'),
  beforeTrash(context, loan) {
    // Read before anything is trashed, because removePostings needs the payments to find their
    // entries.
    const repayments = payments.list(context, { loanId: loan.loanId });
    removePostings(context, loan, repayments);
    for (const { paymentId } of repayments) payments.trash(context, paymentId);
    reopenApplication(context, loan);
  },
  afterPurge(context, loanId) {
    // The repayments went to the trash with the loan, so they are looked for there; without this
    // they would outlive it.
    for (const { paymentId } of payments.listTrash(context, { loanId })) payments.remove(context, paymentId);
  },
  afterRestore(context, loan) {
    // Checked ahead of the postings, so that no entry is written for a loan whose borrower is
    // still gone.
    if (!clients.find(context, loan.clientId))
      refuse(409, 'client_deleted', ["Restore this loan's client first.", 'Rejesha kwanza mteja wa mkopo huu.']);
    closeApplicationAgain(context, loan);
    postPayout(context, loan);
    postWriteOff(context, loan);
    postTransfers(context, loan);
    for (const { paymentId, status } of payments.listTrash(context, { loanId: loan.loanId })) {
      const payment = payments.restore(context, paymentId);
      // A reversed repayment comes back as a record but gets no entry. Booking it would lower the
      // loan by money that was given back.
      if (status === 'confirmed') postRepayment(context, loan, payment);
    }
    // Entries are posted again at the branch that first booked them, so the takeover has to follow
    // them. Charging comes last and only for a live loan.
    takeOverLoan(context, loan);
    if (isLive(loan)) chargeClosedDays(context, loan);
  },
});

function hasStatus(loan: Loan, status: string | undefined): boolean {
  // Arrears is not a status that a loan holds: it means a live loan with days in arrears, so a
  // written-off loan is not among them.
  if (status === 'arrears') return isLive(loan) && loan.daysInArrears > 0;
  return !status || loan.status === status;
}

/** A loan is found by its own number and product, and by its client's name and numbers. */
function loanMatcher(context: MemberContext, typed = ''): (loan: Loan) => boolean {
  const text = typed.trim().toLowerCase();
  if (!text) return () => true;
  // Client number and national id are not searched on the presented loan, so the clients are
  // searched once beforehand and their ids kept in a set.
  const numbered = clients.list(context, {}, { search: { text, fields: ['clientNumber', 'nationalId'] } });
  const clientIds = new Set(numbered.map(({ clientId }) => clientId));
  return ({ clientId, loanNumber, clientName, clientPhone, productName }) =>
    clientIds.has(clientId) ||
    [loanNumber, clientName, clientPhone, productName].join(' ').toLowerCase().includes(text);
}

function listLoans(context: MemberContext, query: Partial<Record<string, string>>): Loan[] {
  const { clientId, status, search = query.q } = query;
  const matches = loanMatcher(context, search);
  // Loans are presented before they are filtered, since days in arrears and the client's name
  // exist only on the presented loan.
  const found = presentLoans(context, listInView(context, loans, { clientId }, { descending: true })).filter(
    (loan) => hasStatus(loan, status) && matches(loan),
  );
  // The longest in arrears come first; loans with equal days keep the order in which they were
  // listed.
  if (status === 'arrears') found.sort((first, second) => second.daysInArrears - first.daysInArrears);
  // Cut only after filtering and sorting, so limit=20 gives the first 20 that match, not the
  // matches among 20. Without a limit the whole list goes out.
  return query.limit ? found.slice(0, pagingOf(query).limit) : found;
}

function waivePenalty(context: MemberContext, loan: StoredLoan, reason: string, amount = loan.accruedPenalty) {
  if (loan.accruedPenalty === 0)
    refuse(409, 'no_penalty', ['This loan has no penalty to remove.', 'Mkopo huu hauna faini ya kuondoa.']);
  // Without an amount the whole penalty is waived, so only a typed amount can be too large, such
  // as 6,000 against 5,000.
  if (amount > loan.accruedPenalty) {
    refuse(409, 'waiver_too_large', [
      `The penalty is only ${shillings(loan.accruedPenalty)}.`,
      `Faini ni ${shillings(loan.accruedPenalty)} tu.`,
    ]);
  }
  const byDueDate: Record<string, number> = {};
  let left = amount;
  // The waiver is used up line by line in schedule order: 4,000 over penalties of 3,000 and 2,000
  // gives 3,000 and 1,000. Shares are keyed by due date, which relies on no two lines with a
  // penalty having the same one.
  for (const line of loan.lines) {
    const share = Math.min(left, unpaid([line], 'penalty'));
    if (share > 0) byDueDate[line.dueDate] = share;
    left -= share;
  }
  const waiver = { kind: 'waiver', day: today(), amount, byDueDate } as const;
  return addEvent(context, loan, waiver, { action: 'penalty_waived', reason });
}

function reschedule(context: MemberContext, loan: StoredLoan, input: v.InferOutput<typeof rescheduleInput>) {
  // The reason goes to the change log only; what is left of the input becomes the new terms.
  const { reason, ...asked } = input;
  const terms = { ...asked, startDate: today() };
  requireLive(loan);
  // Checked as merged with the present terms, since the input replaces only duration, unit, rate
  // and start.
  requireWorkableTerm({ ...loan.terms, ...terms });
  // The percentage is written into the event, so a later change of the policy does not alter what
  // this rescheduling cost.
  const feePercent = policyNumber(readSettings(context), 'mfPolicyRestructuringFee');
  const event = { kind: 'reschedule', day: terms.startDate, terms, feePercent, creditsInterest: true } as const;
  // Whoever does it twice on one day has put a slip right, and owes one fee.
  const events = loan.events.filter(({ kind, day }) => !(kind === 'reschedule' && day === event.day));
  // The event list given here already lacks an earlier rescheduling of the same day, so the new
  // one takes its place instead of building on it.
  const rescheduled = addEvent(context, { ...loan, events }, event, { action: 'rescheduled', reason });
  // Has to use the loan that addEvent returned; the one passed in still shows the arrears from
  // before.
  resolveCasesOnceCurrent(context, rescheduled, inBoth(['The loan was rescheduled', 'Mkopo umepangwa upya']));
  return rescheduled;
}

export const loansArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/loans', (context) => ({ loans: listLoans(context, context.query) })),
    serve('GET /mf/loans/:loanId', (context) => presentLoan(context, loanInPath(context))),
    serve('GET /mf/loans/:loanId/schedule', (context) => ({
      schedule: scheduleOf(loanInPath(context).lines),
    })),

    serve(
      'POST /mf/loans/:loanId/waive-penalty',
      {
        permission: lending.right('waive_penalty'),
        body: v.object({ reason: givenReason, amount: v.optional(positiveAmount) }),
      },
      (context) =>
        presentLoan(context, waivePenalty(context, loanInPath(context), context.body.reason, context.body.amount)),
    ),
    serve(
      'POST /mf/loans/:loanId/reschedule',
      { permission: lending.right('reschedule_loan'), body: rescheduleInput },
      (context) => presentLoan(context, reschedule(context, loanInPath(context), context.body)),
    ),
    serve('POST /mf/loans/:loanId/update-arrears', { permission: lending.right('follow_arrears') }, (context) =>
      updateArrears(context, loanInPath(context)),
    ),

    serve('DELETE /mf/loans/:loanId', { body: v.object({ reason: optionalLongText }) }, (context) =>
      trashLoan(context, context.params.loanId, context.body.reason),
    ),
  ],
});
