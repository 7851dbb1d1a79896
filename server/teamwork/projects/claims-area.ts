import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { sumBy } from '#contract/money.ts';
import {
  awaitsDecision,
  type Claim,
  claimFigures,
  type ClaimInput,
  claimInput,
  type ClaimLine,
  exceedsLimit,
  rejection,
  valueOfWork,
  variationInput,
} from '#contract/teamwork/project-money.ts';
import type { ProjectPermission } from '#contract/teamwork/project-roles.ts';
import { type Project, projectName } from '#contract/teamwork/project.ts';
import { createDocument } from '#server/accounting/documents/save-document.ts';
import { customers } from '#server/accounting/parties/party-books.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { approvalLimit, openProject } from './project-access.ts';
import { boqItems, claims, nextInProject, projects, requireBookable, variations } from './project-records.ts';
import { approvedTotal, certifiedTotal } from './project-standing.ts';

const roundQuantity = (quantity: number) => Math.round(quantity * 1e6) / 1e6;

/** Until a claim is decided, what went before it is whatever has been certified so far. */
function withPrevious(context: TenantContext, claim: Claim): Claim {
  if (!awaitsDecision(claim)) return claim;
  const certified = claims
    .list(context, { projectId: claim.projectId, status: 'certified' })
    .flatMap(({ lines = [] }) => lines);
  const lines = (claim.lines ?? []).map((line) => {
    const earlier = certified.filter(({ boqItemId }) => boqItemId === line.boqItemId);
    const quantityPrevious = roundQuantity(sumBy(earlier, ({ quantityThisPeriod }) => quantityThisPeriod));
    return { ...line, quantityPrevious, quantityToDate: roundQuantity(quantityPrevious + line.quantityThisPeriod) };
  });
  return { ...claim, lines };
}

function recordClaim(context: TenantContext, project: Project, input: ClaimInput): Claim {
  const { projectId } = project;
  const { periodStart, periodEnd } = input;
  if (periodStart && periodEnd && periodEnd < periodStart)
    refuse(400, 'invalid_dates', [
      'A period cannot end before it starts.',
      'Kipindi hakiwezi kuisha kabla hakijaanza.',
    ]);
  if (new Set(input.lines.map(({ boqItemId }) => boqItemId)).size < input.lines.length) {
    refuse(400, 'item_repeated', ['Measure each item once.', 'Pima kila kipengele mara moja.']);
  }
  const lines = input.lines.map(({ boqItemId, quantityThisPeriod }): ClaimLine => {
    const { description, rate } =
      boqItems.findBy(context, { boqItemId, projectId }) ??
      refuse(400, 'unknown_item', ['That item is not on this project.', 'Kipengele hicho hakipo kwenye mradi huu.']);
    const valueThisPeriod = valueOfWork({ quantity: quantityThisPeriod, rate });
    return {
      boqItemId,
      description,
      quantityPrevious: 0,
      quantityThisPeriod,
      quantityToDate: quantityThisPeriod,
      valueThisPeriod,
    };
  });
  const figures = claimFigures(
    lines.map((line) => line.valueThisPeriod),
    project,
  );
  requireBookable(figures.grossThisPeriod);
  return claims.insert(context, {
    ...input,
    ...figures,
    projectId,
    lines,
    status: 'submitted',
    certificateNo: nextInProject(context, projectId, 'IPC'),
  });
}

function undecided<Row extends { projectId: string; status: string }>(
  context: MemberContext,
  record: Row,
  right: ProjectPermission,
): Row {
  openProject(context, record.projectId, right);
  if (!awaitsDecision(record))
    refuse(409, 'invalid_status', [
      `This is ${record.status} already.`,
      `Hali ya hii tayari ni "${statusInSwahili(record.status)}".`,
    ]);
  return record;
}

/** Answers why, when no invoice could be raised. Retention and withholding tax come off when it is paid. */
function raiseInvoice(context: TenantContext, claim: Claim): string | undefined {
  const project = projects.get(context, claim.projectId);
  const customer = customers.find(context, project.customerId);
  if (!customer) return inBoth(['the project is not linked to a customer', 'mradi haujaunganishwa na mteja']);
  if (claim.grossThisPeriod === 0) return inBoth(['nothing priced was measured', 'hakuna kazi yenye bei iliyopimwa']);
  const description = inBoth([
    `Payment certificate ${claim.certificateNo}\n${projectName(project)}`,
    `Cheti cha malipo ${claim.certificateNo}\n${projectName(project)}`,
  ]);
  const { invoiceId, referenceNumber: invoiceReference } = createDocument(context, {
    customerId: customer.customerId,
    status: 'sent',
    projectId: project.projectId,
    sourceModule: 'teamwork',
    sourceRecordId: claim.claimId,
    lines: [{ description, quantity: 1, unitPrice: claim.grossThisPeriod, taxRate: 0 }],
  });
  claims.update(context, claim.claimId, { invoiceId, invoiceReference });
  return undefined;
}

export const projectClaimsArea = defineArea({
  modules: ['teamwork'],
  routes: [
    serve('GET /teamwork/projects/:projectId/claims', (context) => {
      const { projectId } = openProject(context, context.params.projectId, 'view_claims');
      return { claims: claims.list(context, { projectId }), certifiedTotal: certifiedTotal(context, projectId) };
    }),

    serve('POST /teamwork/projects/:projectId/claims', { body: claimInput }, (context) => {
      const project = openProject(context, context.params.projectId, 'record_measurement');
      openProject(context, project.projectId, 'view_claims');
      return reply(201, { claim: withPrevious(context, recordClaim(context, project, context.body)) });
    }),

    serve('GET /teamwork/claims/:claimId', (context) => {
      const claim = claims.get(context, context.params.claimId);
      openProject(context, claim.projectId, 'view_claims');
      return { claim: withPrevious(context, claim) };
    }),

    serve('POST /teamwork/claims/:claimId/certify', { body: v.object({ raiseInvoice: v.boolean() }) }, (context) => {
      const claim = withPrevious(context, undecided(context, claims.get(context, context.params.claimId), 'certify'));
      claims.update(context, claim.claimId, {
        lines: claim.lines,
        status: 'certified',
        certifiedAt: now().toISOString(),
      });
      return { invoiceError: context.body.raiseInvoice ? raiseInvoice(context, claim) : undefined };
    }),

    serve('POST /teamwork/claims/:claimId/reject', { body: rejection }, (context) => {
      const claim = withPrevious(context, undecided(context, claims.get(context, context.params.claimId), 'certify'));
      claims.update(context, claim.claimId, { ...context.body, lines: claim.lines, status: 'rejected' });
      return { ok: true };
    }),

    serve('GET /teamwork/projects/:projectId/variations', (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      return { variations: variations.list(context, { projectId }), approvedTotal: approvedTotal(context, projectId) };
    }),

    serve('POST /teamwork/projects/:projectId/variations', { body: variationInput }, (context) => {
      const { projectId } = openProject(context, context.params.projectId);
      const reference = context.body.reference || nextInProject(context, projectId, 'VO');
      const raised = { ...context.body, projectId, reference, raisedAt: now().toISOString() };
      return reply(201, { variation: variations.insert(context, { ...raised, status: 'submitted' }) });
    }),

    serve('POST /teamwork/variations/:variationId/approve', (context) => {
      const variation = undecided(context, variations.get(context, context.params.variationId), 'approve_variation');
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
      const { variationId } = undecided(
        context,
        variations.get(context, context.params.variationId),
        'approve_variation',
      );
      return { variation: variations.update(context, variationId, { ...context.body, status: 'rejected' }) };
    }),
  ],
});
