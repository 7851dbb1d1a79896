/*
 * Serves the routes by which members follow up late loans: listing and showing cases, opening and
 * editing them, and logging actions and promises to pay. Routes that name a case fetch it within
 * the caller's scope before anything is written. Logging an action writes to three records, the
 * loan, the case and the action itself, and a promise is built on top of that logging. The
 * assigned officer is kept on the case and on the loan, so code that changes one has to change the
 * other.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import {
  day,
  longText,
  optionalDay,
  optionalLongText,
  positiveAmount,
  requiredLongText,
  requiredText,
  shortText,
} from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import {
  type ActionDetails,
  CASE_STATUSES,
  type CollectionCase,
  PRIORITIES,
} from '#contract/microfinance/loans/collection.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { shillings } from '../client-messages.ts';
import { arrearsOf, presentLoan, repaidSince } from '../loans/loan-position.ts';
import { loans } from '../loans/loan-records.ts';
import { caseActions, cases, openCase, requireNoOpenCase } from './cases.ts';

const permission = lending.right('follow_arrears');

const handling = {
  assignedOfficerUserId: requiredText(inBoth(['Pick the assigned officer.', 'Chagua afisa aliyepangiwa.'])),
  priority: v.picklist(PRIORITIES),
};

const actionFields = {
  actionType: shortText,
  actionDate: day,
  performedByUserId: shortText,
  description: requiredLongText,
  followUpRequired: v.boolean(),
  contactPerson: v.optional(shortText),
  contactPhone: v.optional(shortText),
  outcome: optionalLongText,
  followUpDate: optionalDay,
  followUpNotes: optionalLongText,
};

const promiseInput = v.object({ amount: positiveAmount, promisedDate: day, notes: longText });

/** A case shows its loan's figures of today, and not those of the day on which it was opened. */
function withArrears(record: CollectionCase, loan: Loan): CollectionCase {
  const { clientName, daysInArrears } = loan;
  return { ...record, clientName, daysInArrears, arrearsAmount: arrearsOf(loan) };
}

/** The case of a loan that lies in the trash is out of sight with it. */
function listCases(context: MemberContext, status: string | undefined): CollectionCase[] {
  // An absent or empty status keeps the whole list, while a status that no case has gives an empty
  // list and not a refusal.
  return listInView(context, cases, {}, { descending: true })
    .filter((record) => !status || record.status === status)
    .flatMap((record) => {
      // A missing loan is an expected outcome here, so it is looked up with find. The empty array
      // then makes flatMap drop the case from the list.
      const loan = loans.find(context, record.loanId);
      return loan ? [withArrears(record, presentLoan(context, loan))] : [];
    });
}

function logAction(context: MemberContext, { caseId, loanId, clientId, status }: CollectionCase, done: ActionDetails) {
  // The empty default sorts before any day, so the first action on a loan always sets its last
  // follow-up.
  const { lastFollowUpAt = '' } = loans.get(context, loanId);
  // Days are compared as text, and only a later one moves the loan's mark. An action of the 1st
  // that is entered after one of the 5th leaves it at the 5th.
  if (done.actionDate > lastFollowUpAt) loans.update(context, loanId, { lastFollowUpAt: done.actionDate });
  // Only an open case advances. One that is at promise_to_pay or resolved keeps its status when a
  // further action is logged.
  if (status === 'open') cases.update(context, caseId, { status: 'in_progress' });
  // The ids stand after the spread, so they are those of the fetched case whatever the action
  // carries.
  return createRecord(context, caseActions, { ...done, caseId, loanId, clientId });
}

/**
 * A promise leaves two traces: an action in the history of the case, and four fields on the loan
 * that hold the current promise. Both refusals come before the first write, so a refused promise
 * changes nothing.
 */
function recordPromise(context: MemberContext, record: CollectionCase, promise: v.InferOutput<typeof promiseInput>) {
  const { amount, promisedDate, notes } = promise;
  if (promisedDate < today())
    refuse(400, 'past_date', ['A promise is for today or a later day.', 'Ahadi ni ya leo au siku ya baadaye.']);
  if (record.status === 'resolved')
    refuse(409, 'invalid_status', ['This case is resolved.', 'Kesi hii imeshatatuliwa.']);
  // This has to run before the case is set to promise_to_pay. For an open case it writes
  // in_progress, judging by the record as it was passed in, and would overwrite the new status if
  // it came last.
  logAction(context, record, {
    actionType: 'promise_to_pay',
    actionDate: today(),
    performedByUserId: context.userId,
    description: shillings(amount),
    outcome: notes,
    followUpRequired: true,
    followUpDate: promisedDate,
  });
  const promisedOn = today();
  // A baseline for the promise. Since promisedOn is only a day, it cannot by itself tell money
  // repaid earlier today from money repaid after the promise was made.
  const repaidWhenPromised = repaidSince(loans.get(context, record.loanId), promisedOn);
  const promised = { promiseToPayAt: promisedDate, ptpAmount: amount, promisedOn, repaidWhenPromised };
  // A second promise replaces these fields, so the earlier one is then found only among the
  // actions.
  loans.update(context, record.loanId, promised);
  return changeRecord(context, cases, record.caseId, { status: 'promise_to_pay' });
}

export const casesArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/collections/cases', (context) => ({ cases: listCases(context, context.query.status) })),
    serve('GET /mf/collections/cases/:caseId', (context) => {
      const record = getInScope(context, cases, context.params.caseId);
      const loan = presentLoan(context, loans.get(context, record.loanId));
      // Sorted by the day of the action and not by the order of entry, then reversed to put the
      // latest first.
      const actions = caseActions.list(context, { caseId: record.caseId }, { orderBy: 'actionDate' }).toReversed();
      return { case: withArrears(record, loan), loan, actions };
    }),
    serve(
      'POST /mf/collections/cases',
      { permission, body: v.object({ ...handling, loanId: v.string() }) },
      (context) => {
        const { loanId, ...assigned } = context.body;
        return openCase(context, getInScope(context, loans, loanId), assigned);
      },
    ),
    serve(
      'PUT /mf/collections/cases/:caseId',
      { permission, body: v.object({ ...handling, status: v.picklist(CASE_STATUSES), editReason: requiredLongText }) },
      (context) => {
        const { editReason, ...changes } = context.body;
        const { caseId, loanId, status } = getInScope(context, cases, context.params.caseId);
        // Bringing a resolved case back is held to the same rule as opening one. The case itself
        // is still stored as resolved at this point, so the check can only find another one.
        if (status === 'resolved' && changes.status !== 'resolved') requireNoOpenCase(context, loanId);
        // Written on each edit, even when the officer stays the same, to keep the loan in step
        // with the case as openCase does.
        loans.update(context, loanId, { recoveryOfficerId: changes.assignedOfficerUserId });
        return changeRecord(context, cases, caseId, changes, { reason: editReason });
      },
    ),
    serve('POST /mf/collections/cases/:caseId/promises', { permission, body: promiseInput }, (context) =>
      recordPromise(context, getInScope(context, cases, context.params.caseId), context.body),
    ),

    serve(
      'POST /mf/collections/actions',
      { permission, body: v.object({ ...actionFields, caseId: v.string() }) },
      (context) => logAction(context, getInScope(context, cases, context.body.caseId), context.body),
    ),
    serve(
      'PUT /mf/collections/actions/:actionId',
      { permission, body: v.object({ ...actionFields, editReason: requiredLongText }) },
      (context) => {
        const { editReason, ...changes } = context.body;
        const { actionId, caseId } = caseActions.get(context, context.params.actionId);
        // Called for its check alone. Actions are not kept by branch, so whether the caller may
        // touch one is decided by its case.
        getInScope(context, cases, caseId);
        return changeRecord(context, caseActions, actionId, changes, { reason: editReason });
      },
    ),
  ],
});
