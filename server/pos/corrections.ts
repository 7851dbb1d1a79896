/*
 * Corrects a recorded debt payment in two steps. A proposal stores an amendment beside the payment
 * and leaves the payment and the books alone; a decision then either applies the proposed amount
 * and method or just marks the amendment as rejected. Both steps first look their record up
 * through the caller's branch scope. An approval updates the payment and hands it to
 * `settlePayment`, which brings the sale and the ledger along.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { POS_PAYMENT_METHODS, type Amendment } from '#contract/pos/pos-records.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { amendments, debtPayments, settlePayment } from './till-records.ts';

/**
 * The amount must be above zero, so a correction cannot bring a payment down to nothing.
 */
export const correctionInput = v.object({
  amendmentId: v.pipe(v.string(), v.nonEmpty(), v.maxLength(80)),
  amount: v.pipe(v.number(), v.gtValue(0), v.maxValue(1e12)),
  paymentMethod: v.picklist(
    POS_PAYMENT_METHODS,
    inBoth(['The payment method is not known.', 'Njia ya malipo haijulikani.']),
  ),
  reason: v.optional(v.string()),
});

export function decideCorrection(
  context: MemberContext,
  amendmentId: string,
  status: 'approved' | 'rejected',
): Amendment {
  const amendment = getInScope(context, amendments, amendmentId);
  // A second approval would settle again, and a late rejection would mark as rejected what the
  // books already hold.
  if (amendment.status !== 'pending')
    refuse(409, 'already_decided', ['This correction has already been decided.', 'Marekebisho haya yameshaamuliwa.']);

  const { collectionId, proposedAmount: amount, proposedPaymentMethod: paymentMethod } = amendment;
  if (status === 'approved') {
    // Read before the update, because `settlePayment` moves the sale's paid total by the
    // difference: 5,000 corrected to 3,000 takes 2,000 off.
    const before = debtPayments.get(context, collectionId).amount;
    settlePayment(context, debtPayments.update(context, collectionId, { amount, paymentMethod }), before);
  }
  recordAudit(context, {
    entityType: 'debt_payment',
    entityId: collectionId,
    action: `correction_${status}`,
    summary: amendment.reason,
  });
  return amendments.update(context, amendmentId, { status });
}

/** A payment has one pending correction at most, which a second replaces. An administrator's is approved at once. */
export function proposeCorrection(
  context: MemberContext,
  collectionId: string,
  input: v.InferOutput<typeof correctionInput>,
): Amendment {
  const payment = getInScope(context, debtPayments, collectionId);
  const pending = amendments.findBy(context, { collectionId, status: 'pending' });
  // Removed before the insert, so a replacement may carry the same amendment id.
  if (pending) amendments.remove(context, pending.amendmentId);

  const amendment = amendments.insert(context, {
    amendmentId: input.amendmentId,
    collectionId,
    branchId: payment.branchId,
    status: 'pending',
    customerName: payment.customerName,
    invoiceNumber: payment.invoiceNumber,
    originalAmount: payment.amount,
    originalPaymentMethod: payment.paymentMethod,
    proposedAmount: input.amount,
    proposedPaymentMethod: input.paymentMethod,
    reason: input.reason,
    submittedByUserId: context.userId,
  });
  return isAdmin(context.member) ? decideCorrection(context, amendment.amendmentId, 'approved') : amendment;
}
