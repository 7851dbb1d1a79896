/*
 * Files and edits loan applications, and prepares them for display. Filing and changing terms both
 * go through acceptTerms, which checks the borrower and product and derives the values stored
 * beside the input. An edit that alters the terms of a reviewed application sends it back to be
 * appraised again. Records are stored with names and an approval level, but the present functions
 * refresh these on reading, and stop refreshing the product name and the level once a decision is
 * made.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { longText, positiveAmount, requiredText, wholeNumber } from '#contract/field-shapes.ts';
import {
  approvalLevelFor,
  isClosed,
  isReviewed,
  planOf,
  PURPOSES,
  TERM_FIELDS,
} from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { DURATION_UNITS } from '#contract/microfinance/applications/product.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Changes } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { notifyClient, shillings } from '../client-messages.ts';
import { clearableText } from '../input-shapes.ts';
import { applications, clients, collateral, products } from '../records.ts';
import { requireBorrower, requireProductTerms } from './lending-checks.ts';

/**
 * The rules on a single field. Whether the amount and term suit the chosen product is left to
 * acceptTerms, which has the product at hand.
 */
export const applicationInput = v.object({
  clientId: requiredText(inBoth(['Choose a client.', 'Chagua mteja.'])),
  groupId: clearableText,
  productId: requiredText(inBoth(['Choose a product.', 'Chagua bidhaa.'])),
  requestedAmount: v.pipe(
    positiveAmount,
    v.integer(inBoth(['A loan is a whole number of shillings.', 'Mkopo ni shilingi kamili, bila senti.'])),
  ),
  requestedDuration: wholeNumber(1),
  requestedDurationUnit: v.optional(v.picklist(DURATION_UNITS)),
  purposeCategory: v.optional(v.picklist(PURPOSES)),
  purpose: v.optional(longText),
});

type Input = v.InferOutput<typeof applicationInput>;

/**
 * The keys set to undefined are there to clear stored values, and leaving one out would keep the
 * old value. A decidedAt left behind, for one, would make presentApplications treat the reopened
 * application as decided and freeze its approval level.
 */
const BACK_TO_APPRAISAL: Changes<LoanApplication> = {
  status: 'submitted',
  appraisedAt: undefined,
  appraisedByUserId: undefined,
  dtiRatio: undefined,
  approvedAt: undefined,
  approvedByUserId: undefined,
  decidedAt: undefined,
  decisionNotes: undefined,
  agreedTerms: undefined,
};

/** An undecided application follows the policy and the product as they are now. A decided one keeps its level. */
export function presentApplications(context: TenantContext, stored: readonly LoanApplication[]): LoanApplication[] {
  const settings = readSettings(context);
  // Products are read once for the whole list and then looked up by id.
  const productsById = new Map(products.list(context).map((product) => [product.productId, product]));
  return stored.map((application) => {
    const product = productsById.get(application.productId);
    // The client's present name is shown even on a decided application. The stored name serves
    // when the client can no longer be found.
    const clientName = clients.find(context, application.clientId)?.fullName ?? application.clientName;
    if (!product || application.decidedAt) return { ...application, clientName };
    const requiredApprovalLevel = approvalLevelFor(application.requestedAmount, settings, product);
    return { ...application, clientName, productName: product.name, requiredApprovalLevel };
  });
}

export function presentApplication(context: TenantContext, application: LoanApplication): LoanApplication {
  return presentApplications(context, [application])[0] ?? application;
}

/** Checks the terms, and answers what follows from them. A product that was switched off keeps what it already has. */
function acceptTerms(context: TenantContext, input: Input, previousProductId?: string) {
  const client = clients.get(context, input.clientId);
  const product = products.get(context, input.productId);
  // The previous product is passed in by edits alone. A new application has none, so an inactive
  // product is refused there.
  if (!product.isActive && product.productId !== previousProductId) {
    refuse(409, 'product_inactive', ['This product is no longer offered.', 'Bidhaa hii ya mkopo haitolewi tena.']);
  }
  requireBorrower(context, client);
  requireProductTerms(product, input);
  const { totalInterest, processingFee } = planOf(product, input);
  // These values override what the caller holds, so a change of client or product also brings the
  // matching branch, names and profit.
  return {
    branchId: client.branchId,
    clientName: client.fullName,
    productName: product.name,
    expectedProfit: totalInterest + processingFee,
  };
}

/** The caller has checked that the client and the group are open to whoever asks. */
export function fileApplication(context: TenantContext, input: Input): LoanApplication {
  // The order of the spreads matters: months gives way to a unit in the input, and the derived
  // values and status come after the input. acceptTerms also runs before nextNumber, so a refused
  // application does not use up a number.
  const application = createRecord(context, applications, {
    requestedDurationUnit: 'months',
    ...input,
    ...acceptTerms(context, input),
    applicationNumber: nextNumber(context, 'APP-', 5),
    status: 'submitted',
    submittedAt: now().toISOString(),
  });
  const text = `Ombi lako ${application.applicationNumber} la ${shillings(input.requestedAmount)} limepokelewa.`;
  notifyClient(context, 'application_received', input.clientId, text);
  return presentApplication(context, application);
}

/**
 * Saves a correction with its reason, and tells the caller through reopened whether the
 * application has to be appraised again. The application passed in must be the stored one, since
 * the changes are compared with it.
 */
export function editApplication(
  context: TenantContext,
  before: LoanApplication,
  changes: Partial<Input>,
  reason: string,
) {
  const { applicationId } = before;
  const next = { ...before, ...changes };
  const hasNewTerms = TERM_FIELDS.some((field) => next[field] !== before[field]);
  // A missing, null or empty group all count as no group, so clearing a group that was not set is
  // no change.
  if (isClosed(before) && (hasNewTerms || (next.groupId || null) !== (before.groupId || null))) {
    refuse(409, 'application_closed', [
      'Only the purpose of a closed application can be corrected.',
      'Kwenye ombi lililofungwa, ni lengo la mkopo pekee linaloweza kurekebishwa.',
    ]);
  }

  const reopened = hasNewTerms && isReviewed(before);
  // Terms are checked again only when they changed, so correcting the purpose is not refused over
  // a product since withdrawn. When this is false, spreading it below adds nothing.
  const derived = hasNewTerms && acceptTerms(context, next, before.productId);
  // The reset comes last so that its status and cleared fields win over the other changes.
  const all = { ...changes, ...derived, ...(reopened && BACK_TO_APPRAISAL) };
  const after = changeRecord(context, applications, applicationId, all, { reason });
  // Collateral carries its own client id. Items that still name another client are moved along, or
  // they would stay under the previous one.
  for (const { collateralId } of collateral.list(context, { applicationId, clientId: { not: after.clientId } })) {
    collateral.update(context, collateralId, { clientId: after.clientId });
  }
  return { ...presentApplication(context, after), reopened };
}
