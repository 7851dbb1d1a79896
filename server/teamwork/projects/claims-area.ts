/*
 * Serves the routes through which a project's claims and variations are recorded, listed and
 * decided. A handler asks openProject for access before it returns or changes a record, either
 * directly or through decidable. A new claim is priced by recordClaim, stored as 'submitted' and
 * passed through asItStands before it is shown. Certifying stores those figures with the new
 * status and then raises invoices, while rejecting voids invoices first and changes the status
 * last. Variations take the same steps with no invoices, and approval adds a check of the member's
 * limit.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { optionalDay } from '#contract/field-shapes.ts';
import {
  awaitsDecision,
  type Claim,
  type ClaimInput,
  claimInput,
  type ClaimLine,
  exceedsLimit,
  rejection,
  valueOfWork,
  variationInput,
} from '#contract/teamwork/project-money.ts';
import type { ProjectPermission } from '#contract/teamwork/project-roles.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { raiseInvoices, voidInvoices } from './claim-invoices.ts';
import { approvalLimit, openProject } from './project-access.ts';
import { boqItems, claims, nextInProject, requireBookable, variations } from './project-records.ts';
import { approvedTotal, certifiedTotal } from './project-standing.ts';
import { asItStands, figuresFor } from './undecided-claims.ts';

/**
 * The date is used twice: as the claim's certifiedAt and as the date handed to raiseInvoices. When
 * it is empty or absent, the first falls back to the current time and the second to undefined.
 */
const certification = v.object({ raiseInvoice: v.boolean(), invoiceDate: optionalDay });

/**
 * Runs all its checks before the insert, so a refused claim leaves nothing stored and uses up no
 * certificate number.
 */
function recordClaim(context: TenantContext, project: Project, input: ClaimInput): Claim {
  const { projectId } = project;
  const { periodStart, periodEnd } = input;
  // Equal dates pass, so a period of one day is allowed. With one of the two dates left out there
  // is nothing to compare.
  if (periodStart && periodEnd && periodEnd < periodStart)
    refuse(400, 'invalid_dates', [
      'A period cannot end before it starts.',
      'Kipindi hakiwezi kuisha kabla hakijaanza.',
    ]);
  // Lines for items A, B and A make a set of 2 against 3 lines, which is refused.
  if (new Set(input.lines.map(({ boqItemId }) => boqItemId)).size < input.lines.length) {
    refuse(400, 'item_repeated', ['Measure each item once.', 'Pima kila kipengele mara moja.']);
  }
  const lines = input.lines.map(({ boqItemId, quantityThisPeriod }): ClaimLine => {
    // Searching by item and project together refuses an item that belongs to another project.
    // Description and rate come from the stored item, not from the request, so the caller cannot
    // set a price.
    const { description, rate } =
      boqItems.findBy(context, { boqItemId, projectId }) ??
      refuse(400, 'unknown_item', ['That item is not on this project.', 'Kipengele hicho hakipo kwenye mradi huu.']);
    const valueThisPeriod = valueOfWork({ quantity: quantityThisPeriod, rate });
    // A new line starts with nothing measured before it: 12 units this period are stored as 0
    // previous, 12 this period and 12 to date.
    return {
      boqItemId,
      description,
      quantityPrevious: 0,
      quantityThisPeriod,
      quantityToDate: quantityThisPeriod,
      valueThisPeriod,
    };
  });
  const figures = figuresFor(context, project, lines);
  requireBookable(figures.grossThisPeriod);
  // Later spreads win, so the worked-out figures, the project, the priced lines and the status
  // replace whatever the input holds under the same names.
  return claims.insert(context, {
    ...input,
    ...figures,
    projectId,
    lines,
    status: 'submitted',
    certificateNo: nextInProject(context, projectId, 'IPC'),
  });
}

/** An approval can be taken back by rejecting it. A rejection is final. */
function decidable<Row extends { projectId: string; status: string }>(
  context: MemberContext,
  record: Row,
  right: ProjectPermission,
  decision: 'accept' | 'reject',
): Row {
  // Access is settled before the status is looked at, so a member without the right never learns
  // how the record was decided.
  openProject(context, record.projectId, right);
  // Accepting needs a record that still awaits its decision. Rejecting is stopped only by
  // 'rejected', so a certified claim or an approved variation gets through.
  if (decision === 'accept' ? !awaitsDecision(record) : record.status === 'rejected')
    refuse(409, 'invalid_status', [
      `This is ${statusInEnglish(record.status)} already.`,
      `Hali ya hii tayari ni "${statusInSwahili(record.status)}".`,
    ]);
  return record;
}

export const projectClaimsArea = defineArea({
  modules: ['teamwork'],
  routes: [
    serve('GET /teamwork/projects/:projectId/claims', (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'view_claims');
      return {
        claims: claims.list(context, { projectId }).map((claim) => asItStands(context, claim)),
        certifiedTotal: certifiedTotal(context, projectId),
      };
    }),

    serve('POST /teamwork/projects/:projectId/claims', { body: claimInput }, (context) => {
      const project = openProject(context, context.params.projectId, 'record_measurement');
      // Recording a measurement does not bring view_claims with it, and the reply shows the claim
      // with its money, so both rights are asked for before anything is stored.
      openProject(context, project.projectId, 'view_claims');
      return reply(201, { claim: asItStands(context, recordClaim(context, project, context.body)) });
    }),

    serve('GET /teamwork/claims/:claimId', (context) => {
      // The path names no project, so the claim has to be read first to learn whose rights apply.
      const claim = claims.get(context, context.params.claimId);
      openProject(context, claim.projectId, 'view_claims');
      return { claim: asItStands(context, claim) };
    }),

    serve('POST /teamwork/claims/:claimId/certify', { body: certification }, (context) => {
      const claim = asItStands(
        context,
        decidable(context, claims.get(context, context.params.claimId), 'certify', 'accept'),
      );
      // Spreading the claim writes the figures from asItStands into the store, which fixes them at
      // the moment of certifying.
      claims.update(context, claim.claimId, {
        ...claim,
        status: 'certified',
        certifiedAt: context.body.invoiceDate || now().toISOString(),
        formerInvoiceId: undefined,
        retentionInvoiceId: undefined,
      });
      // The claim is already stored as certified by now. What raiseInvoices returns goes back to
      // the caller as invoiceError.
      return {
        invoiceError: context.body.raiseInvoice
          ? raiseInvoices(context, claim, context.body.invoiceDate || undefined)
          : undefined,
      };
    }),

    serve('POST /teamwork/claims/:claimId/reject', { body: rejection }, (context) => {
      const stored = decidable(context, claims.get(context, context.params.claimId), 'certify', 'reject');
      // Invoices go first: if voiding throws, the claim keeps its present status.
      voidInvoices(context, stored);
      // An undecided claim gets its current figures written down with the rejection. A certified
      // one keeps those stored when it was certified.
      const figures = awaitsDecision(stored) ? asItStands(context, stored) : {};
      claims.update(context, stored.claimId, {
        ...figures,
        ...context.body,
        status: 'rejected',
        certifiedAt: undefined,
      });
      return { ok: true };
    }),

    serve('GET /teamwork/projects/:projectId/variations', (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      return { variations: variations.list(context, { projectId }), approvedTotal: approvedTotal(context, projectId) };
    }),

    serve('POST /teamwork/projects/:projectId/variations', { body: variationInput }, (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      // The counter moves only when no reference was given.
      const reference = context.body.reference || nextInProject(context, projectId, 'VO');
      const raised = { ...context.body, projectId, reference, raisedAt: now().toISOString() };
      return reply(201, { variation: variations.insert(context, { ...raised, status: 'submitted' }) });
    }),

    serve('POST /teamwork/variations/:variationId/approve', (context) => {
      const variation = decidable(
        context,
        variations.get(context, context.params.variationId),
        'approve_variation',
        'accept',
      );
      // The limit is worked out for this project, so a custom role confined away from it adds
      // nothing.
      const approvalLimitTzs = approvalLimit(context, variation.projectId);
      if (exceedsLimit(variation.value, approvalLimitTzs)) {
        refuse(
          403,
          'variation_exceeds_approval_limit',
          ['That variation is above your approval limit.', 'Badiliko hilo linazidi kikomo chako cha kuidhinisha.'],
          {
            approvalLimitTzs,
          },
        );
      }
      return { variation: variations.update(context, variation.variationId, { status: 'approved' }) };
    }),

    serve('POST /teamwork/variations/:variationId/reject', { body: rejection }, (context) => {
      const { variationId } = decidable(
        context,
        variations.get(context, context.params.variationId),
        'approve_variation',
        'reject',
      );
      // The status follows the body in the spread, so no field of the request can replace it.
      return { variation: variations.update(context, variationId, { ...context.body, status: 'rejected' }) };
    }),
  ],
});
