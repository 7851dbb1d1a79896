/*
 * Moves an application through submission, appraisal, approval or rejection, and payout. The
 * routes start with begin, which checks the member's right and the present status, and most end
 * with the finish function it returns, which stores the new status and logs it. Between the two, a
 * route runs its own checks and gathers what the move records. Approval fixes the level and the
 * product's terms on the application, so later changes to policy or product do not alter what was
 * agreed. Both payout routes share disburse, which leaves the record of the loan to payOutLoan.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { amount, day, longText, optionalLongText, positiveAmount, wholeNumber } from '#contract/field-shapes.ts';
import {
  applicationMoves,
  approvalLevelFor,
  debtToIncome,
} from '#contract/microfinance/applications/application-rules.ts';
import { type LoanApplication, RECOMMENDATIONS, RISK_GRADES } from '#contract/microfinance/applications/application.ts';
import type { PayoutMethod } from '#contract/microfinance/loans/loan.ts';
import { isOpenTo, type StatusMove } from '#contract/status-actions.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import { requirePermission } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import type { Changes } from '#server/platform/store/collection.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { changeRecord } from '../change-log.ts';
import { notifyClient, shillings } from '../client-messages.ts';
import { withAnyReason } from '../input-shapes.ts';
import { agreedTermsOf, payOutLoan } from '../loans/payout.ts';
import { applications, clients, products } from '../records.ts';
import { presentApplication } from './application-file.ts';
import {
  requireAuthority,
  requireBorrower,
  requirePolicy,
  requireProductTerms,
  requireSecurity,
} from './lending-checks.ts';

type Context = MemberContext & { params: { applicationId: string } };

const appraisal = v.object({
  monthlyIncome: positiveAmount,
  monthlyDebtPayments: amount,
  cashFlowScore: wholeNumber(0, 100),
  recommendedAmount: amount,
  officerRecommendation: v.picklist(RECOMMENDATIONS),
  riskGrade: v.picklist(RISK_GRADES),
  appraisalNotes: optionalLongText,
  ...withAnyReason,
});

const rejection = v.object({ reason: v.pipe(longText, v.minLength(3, inBoth(['Enter the reason.', 'Weka sababu.']))) });
/**
 * Cash is filled in when the method is left out.
 */
const payout = v.object({
  disbursementMethod: v.optional(v.picklist(['cash', 'mobile_money', 'bank_transfer']), 'cash'),
});
/**
 * For a loan that was paid out before it was entered here, so the day is required.
 */
const earlierPayout = v.object({ ...payout.entries, disbursementDate: day });

/** Checks the right and the status. `finish` makes the move, with whatever else it changes. */
function begin(context: Context, move: Required<Pick<StatusMove<LoanApplication>, 'from' | 'to' | 'permission'>>) {
  requirePermission(context, move.permission);
  const application = getInScope(context, applications, context.params.applicationId);
  const { applicationId, status, productId } = application;
  // This comes before the general test so that a second payout gets its own error code and not
  // invalid_status.
  if (status === 'disbursed')
    refuse(409, 'already_disbursed', ['This loan has already been paid out.', 'Mkopo huu umeshatolewa.']);
  if (!isOpenTo(move, application)) {
    refuse(
      409,
      'invalid_status',
      [`This application is ${status.replace('_', ' ')}.`, `Hali ya ombi hili ni "${statusInSwahili(status)}".`],
      { status },
    );
  }
  function finish(changes: Changes<LoanApplication>, reason?: string) {
    // The status is put last, so nothing in the changes can replace the one the move leads to.
    const moved = { ...changes, status: move.to };
    return presentApplication(
      context,
      changeRecord(context, applications, applicationId, moved, { action: move.to, reason }),
    );
  }
  return { application, product: products.get(context, productId), finish };
}

/**
 * Without a day this is the ordinary payout, and with one it is an earlier payout being entered.
 * finish is not used, since payOutLoan works from the application's id.
 */
function disburse(context: Context, method: PayoutMethod, paidOn?: string) {
  const { application, product } = begin(context, applicationMoves.disburse);
  // A guarantor may have withdrawn since the approval.
  requireSecurity(context, product, application);
  return { loan: payOutLoan(context, application.applicationId, { method, day: paidOn }) };
}

export const decisionRoutes = [
  serve('POST /mf/applications/:applicationId/submit', (context) =>
    begin(context, applicationMoves.submit).finish({ submittedAt: now().toISOString() }),
  ),

  serve('POST /mf/applications/:applicationId/appraise', { body: appraisal }, (context) => {
    const { application, product, finish } = begin(context, applicationMoves.appraise);
    const { editReason, ...found } = context.body;
    const dtiRatio = debtToIncome(product, application, found);
    // The ratio and the score are kept on the client as well as on the application, so the client
    // shows the latest appraisal.
    clients.update(context, application.clientId, { dtiRatio, cashFlowScore: found.cashFlowScore });
    return finish(
      { ...found, dtiRatio, appraisedAt: now().toISOString(), appraisedByUserId: context.userId },
      editReason,
    );
  }),

  serve('POST /mf/applications/:applicationId/approve', { body: v.object({ notes: optionalLongText }) }, (context) => {
    const { application, product, finish } = begin(context, applicationMoves.approve);
    const { clientId, requestedAmount, applicationNumber } = application;
    // The level is worked out again from the settings and product of this moment, and a level
    // stored earlier is not relied on. It is then saved with the approval, because
    // presentApplications stops recalculating it once decidedAt is set.
    const requiredApprovalLevel = approvalLevelFor(requestedAmount, readSettings(context), product);
    // The member's authority is tested first, and then the borrower, terms, security and policy as
    // they are now, since they may have changed after the appraisal. They all come before the
    // message and the change of status, so a refusal leaves no trace of an approval.
    requireAuthority(context, requiredApprovalLevel, requestedAmount);
    requireBorrower(context, clients.get(context, clientId));
    requireProductTerms(product, application);
    requireSecurity(context, product, application);
    requirePolicy(context, product, application);

    const text = `Ombi lako ${applicationNumber} la ${shillings(requestedAmount)} limeidhinishwa.`;
    notifyClient(context, 'loan_approved', clientId, text);
    const decidedAt = now().toISOString();
    const approval = { approvedAt: decidedAt, approvedByUserId: context.userId, decisionNotes: context.body.notes };
    // Copies the product's terms onto the application, so that a rate changed before the payout
    // does not reach this loan.
    return finish({ ...approval, decidedAt, requiredApprovalLevel, agreedTerms: agreedTermsOf(product) });
  }),

  serve('POST /mf/applications/:applicationId/reject', { body: rejection }, (context) => {
    // No check of the borrower, product or security is made here: an application that fails them
    // can still be rejected.
    const { application, finish } = begin(context, applicationMoves.reject);
    const { reason } = context.body;
    const text = `Ombi lako ${application.applicationNumber} halikukubaliwa. Sababu: ${reason}`;
    notifyClient(context, 'loan_rejected', application.clientId, text);
    const decidedAt = now().toISOString();
    // The level has to be read while the application is still undecided, when it follows the
    // present policy. Saving it together with decidedAt then keeps it.
    const { requiredApprovalLevel } = presentApplication(context, application);
    // The reason is stored on the application and also given to the change log.
    return finish({ decidedAt, rejectedAt: decidedAt, rejectionReason: reason, requiredApprovalLevel }, reason);
  }),

  serve('POST /mf/applications/:applicationId/disburse', { body: payout }, (context) =>
    disburse(context, context.body.disbursementMethod),
  ),

  serve('POST /mf/applications/:applicationId/mark-disbursed', { body: earlierPayout }, (context) =>
    disburse(context, context.body.disbursementMethod, context.body.disbursementDate),
  ),
];
