/*
 * Offers the routes for listing, receiving, correcting and reversing repayments, and for quoting
 * and making an early settlement. Handlers look up the loan or payment within the member's reach,
 * then pass the checked body to the repayment functions, which keep the rules about money. The
 * schemas decide which fields a caller may set, so a correction of paperwork has no way to alter
 * an amount, a date or a method.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { amount, day, longText, optionalLongText, requiredLongText, shortText } from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { PAYMENT_METHODS } from '#contract/microfinance/loans/loan.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import { serve } from '#server/platform/serve.ts';
import { changeRecord, givenReason } from '../change-log.ts';
import { presentLoan } from './loan-position.ts';
import { loanInPath, loans, payments } from './loan-records.ts';
import { markCorrected, receiveRepayment, reverseRepayment, settleLoan, settlementOn } from './repayments.ts';

const permission = lending.right('record_payment');

/**
 * Shared by ordinary repayments and settlements, so both accept the same methods and the same
 * shape of amount.
 */
const moneyReceived = { amount, method: v.picklist(PAYMENT_METHODS), reference: v.optional(shortText) };

const settlement = v.object({ ...moneyReceived, day: v.optional(day) });

/**
 * A repayment must state its day, whereas a settlement may leave it out and then counts as
 * today's.
 */
const paymentInput = v.object({
  ...moneyReceived,
  loanId: v.string(),
  paymentDate: day,
  receivedByUserId: v.optional(shortText, 'system'),
  notes: optionalLongText,
});

/** Amount, date and method belong to the books, and are corrected by a reversal. */
const paperworkInput = v.object({
  reference: shortText,
  mobileMoneyTransactionId: shortText,
  receivedByUserId: v.optional(shortText),
  notes: longText,
  editReason: requiredLongText,
});

const NEWEST_FIRST = { orderBy: 'paymentDate', descending: true } as const;

export const repaymentsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/payments', (context) => ({ payments: listInView(context, payments, {}, NEWEST_FIRST) })),

    serve('POST /mf/payments', { permission, body: paymentInput }, (context) => {
      // The loanId serves to find the loan and is kept out of the receipt, because the payment
      // takes its loanId from the loan that was found.
      const { loanId, ...receipt } = context.body;
      const { payment, loan } = receiveRepayment(context, getInScope(context, loans, loanId), receipt);
      return { payment, loan: presentLoan(context, loan) };
    }),
    serve('PUT /mf/payments/:paymentId', { permission, body: paperworkInput }, (context) => {
      const { editReason, ...paperwork } = context.body;
      const { paymentId } = getInScope(context, payments, context.params.paymentId);
      // The edit goes to the change log with its reason first. markCorrected then stamps who
      // corrected the payment and when, and returns the updated record as the answer.
      changeRecord(context, payments, paymentId, paperwork, { reason: editReason });
      return markCorrected(context, paymentId, 'paperwork', editReason);
    }),
    serve(
      'POST /mf/payments/:paymentId/reverse',
      { permission: lending.right('reverse_payment'), body: v.object({ reason: givenReason }) },
      (context) => {
        reverseRepayment(context, getInScope(context, payments, context.params.paymentId), context.body.reason);
        return { ok: true };
      },
    ),

    serve('GET /mf/loans/:loanId/early-settlement', (context) =>
      settlementOn(loanInPath(context), context.query.day ?? today()),
    ),
    serve('POST /mf/loans/:loanId/settle', { permission, body: settlement }, (context) => {
      // The receiver is the signed-in member, as the settlement body has no field for it. The
      // amount must match the quote for this same day.
      const { day: paymentDate = today(), ...received } = context.body;
      const receipt = { ...received, paymentDate, receivedByUserId: context.userId };
      return { interestWaived: settleLoan(context, loanInPath(context), receipt) };
    }),
  ],
});
