/*
 * Sets up the registers and routes for clearing cargo through customs and port. Most of the work
 * hangs on register hooks: prepare fills in derived fields for a record, and saved carries a
 * change on to the client's ledger and documents. Two further routes ask an outside system for the
 * latest state and write the answer back, lodging a declaration and syncing a package. A
 * declaration's progress also leaves milestones on its job.
 */
import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { requiredText } from '#contract/field-shapes.ts';
import { quotedTotal } from '#contract/fleet/clearing/charge-rules.ts';
import { standardChecklist } from '#contract/fleet/clearing/checklist.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import { askPort, askTancis } from '#server/outside/trade-sandbox.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { getRecord } from '../fleet-access.ts';
import { recordsOf } from '../fleet-store.ts';
import { withHeldAmount } from '../held-amounts.ts';
import { changeRecord, createRecord, defineRegister } from '../register.ts';
import { checkEntry, convertQuotation, debitClient, paidForClients, priceCharge } from './client-account.ts';
import { claimDocuments, holdPayment } from './client-money.ts';
import { trackerRoutes } from './tracker.ts';

/**
 * Guards the routes written out by hand below; the registers are not given it here.
 */
const permission = fleetRoles.right('clearing.manage');

/**
 * Partial because a status may have no milestone of its own, in which case the lookup gives
 * undefined.
 */
const MILESTONES: Partial<Record<string, string>> = {
  lodged: 'declaration_lodged',
  assessed: 'assessment',
  paid: 'duty_paid',
  released: 'customs_release',
};

/**
 * Made to be called repeatedly: each call asks for the declaration's current standing and records
 * a step when that has moved on.
 */
function lodge(context: MemberContext, declarationId: string) {
  const declaration = getRecord(context, 'customs_declaration', declarationId);
  const answer = askTancis(declaration);
  const { tansadNumber, assessmentStatus } = answer;
  // An unchanged status returns before any write, so asking again does not add a second milestone
  // for the same step.
  if (assessmentStatus === declaration.assessmentStatus) return answer;
  // A declaration without a channel is treated as green, and the same value goes on both the
  // declaration and the milestone. The default covers undefined only, not null.
  const { clearingJobId, selectivityChannel = 'green', branchId, locationId } = declaration;
  changeRecord(context, 'customs_declaration', declarationId, { tansadNumber, assessmentStatus, selectivityChannel });
  createRecord(context, 'customs_milestone', {
    clearingJobId,
    branchId,
    locationId,
    tansadNumber,
    selectivityChannel,
    milestoneType: MILESTONES[assessmentStatus],
    status: 'completed',
  });
  return answer;
}

function syncPortStatus(context: MemberContext, packageId: string) {
  const cargo = getRecord(context, 'clearing_package', packageId);
  const job = recordsOf('clearing_job').find(context, cargo.clearingJobId);
  // Either sign is enough: cargo that is already out of the gate counts as released even if its
  // job's status lags behind. A job that is not found gives an empty string, which matches none of
  // the statuses.
  const isReleased =
    cargo.gateStatus === 'gate_out' || ['released', 'delivery_arranged', 'completed'].includes(job?.status ?? '');
  const answer = askPort(isReleased);
  // The port knows nothing of a hold, or of what became of the cargo after it left.
  const status = cargo.status === 'held' || cargo.status === 'delivered' ? cargo.status : answer.status;
  // The gate status is taken from the port in any case. For a held package it may therefore change
  // while status stays 'held', and the answer below returns that kept status too.
  changeRecord(context, 'clearing_package', packageId, { gateStatus: answer.gateStatus, status });
  return { ...answer, status };
}

export const clearingArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('clearing_job', {
      status: 'new_job',
      number: ['jobNumber', 'CF-'],
      // A checklist that came with the job is kept, even an empty one; the standard list fills in
      // only for a missing one.
      prepare: (_context, job) => ({ documentChecklist: job.documentChecklist ?? standardChecklist() }),
      saved(context, job, before) {
        const { clearingJobId, clientName, clientId } = job;
        const ledger = recordsOf('client_ledger_entry');
        // The supplier's bill may come before the charge and the client's invoice.
        if (!before) paidForClients(context);
        // Documents are claimed again only when an existing job moves to another client; a mere
        // change of name goes on to the ledger step below.
        if (before && before.clientId !== clientId) claimDocuments(context, job);
        if (!before || before.clientName === clientName) return;
        // Ledger entries carry their own copy of the client's name, so a rename has to be written
        // to each entry of this job.
        for (const { ledgerEntryId } of ledger.list(context, { clearingJobId }))
          ledger.update(context, ledgerEntryId, { clientName });
      },
    }),
    defineRegister('clearing_package', { status: 'expected', number: ['packageNumber', 'PKG-'] }),
    defineRegister('clearing_rate_card', { status: 'active' }),
    defineRegister('clearing_quotation', {
      status: 'draft',
      number: ['quotationNumber', 'CQ-'],
      // The total is derived from the lines, so the two cannot drift apart through a total that
      // the caller sends.
      prepare: (_context, quotation) => ({ totalAmount: quotedTotal(quotation.lines) }),
    }),
    defineRegister('clearing_charge', {
      status: 'approved',
      // Pricing belongs to prepare so that debitClient, which follows the save, has the priced
      // charge to work from.
      prepare: (_context, charge) => priceCharge(charge),
      saved: debitClient,
    }),
    defineRegister('client_ledger_entry', {
      status: 'posted',
      prepare: checkEntry,
      saved: holdPayment,
      listed: withHeldAmount,
    }),
    defineRegister('customs_declaration', {
      number: ['declarationNumber', 'DEC-'],
      // Missing taxes count as zero: duty of 12,000,000 and VAT of 10,800,000 without excise give
      // 22,800,000. Progress is held in assessmentStatus, the field that lodge compares, which is
      // why this register names no starting status.
      prepare: (_context, { dutyAmount = 0, vatAmount = 0, exciseAmount = 0, assessmentStatus = 'draft' }) => ({
        assessmentStatus,
        totalTaxesAmount: dutyAmount + vatAmount + exciseAmount,
      }),
    }),
    defineRegister('customs_hs_line', {}),
    defineRegister('customs_milestone', {
      status: 'pending',
      // A completion time that was given is kept, and the present time fills in for a missing one.
      // Any other status adds nothing, and it does not clear a time set before.
      prepare: (_context, { status, completedAt }) =>
        status === 'completed' ? { completedAt: completedAt ?? now().toISOString() } : {},
    }),
    defineRegister('cargo_permit', { status: 'required' }),
    defineRegister('customs_bond', { status: 'active' }),
    defineRegister('broker_credential', { status: 'valid' }),

    serve('POST /tarvolt360/clearing-quotations/:quotationId/convert', { permission }, (context) => ({
      clearingJob: convertQuotation(context, getRecord(context, 'clearing_quotation', context.params.quotationId)),
    })),
    serve(
      'POST /tarvolt360/customs-declarations/lodge',
      { permission, body: v.object({ declarationId: requiredText() }) },
      (context) => lodge(context, context.body.declarationId),
    ),
    serve(
      'POST /tarvolt360/clearing-packages/port-status',
      { permission, body: v.object({ packageId: requiredText() }) },
      (context) => syncPortStatus(context, context.body.packageId),
    ),
    trackerRoutes,
  ],
});
