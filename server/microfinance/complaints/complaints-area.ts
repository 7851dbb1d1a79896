/*
 * Keeps clients' complaints from their opening to their resolution. A new complaint takes its
 * branch from the client, and its number, status and target day are set here and not by the
 * caller. Later edits carry a reason, and may change the status and the target day, but only with
 * a written resolution can a complaint be marked resolved.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import {
  documentDay,
  longText,
  requiredLongText,
  requiredName,
  requiredText,
  shortText,
} from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { type Complaint, COMPLAINT_STATUSES } from '#contract/microfinance/office/complaint.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { changeRecord, createRecord } from '../change-log.ts';
import { withReason } from '../input-shapes.ts';
import { requireLoanOf } from '../loans/loan-records.ts';
import { clients } from '../records.ts';

/**
 * Counted in calendar days from the day of entry: a complaint entered on the 1st gets the 15th as
 * its target. An edit can set another day.
 */
const DAYS_TO_RESOLVE = 14;

export const complaints = defineCollection<Complaint, 'complaintId'>({
  name: 'mf-complaints',
  module: 'microfinance',
  noun: 'complaint',
  idField: 'complaintId',
  byBranch: true,
});

const keeping = { permission: lending.right('keep:complaints') };

const matter = {
  subject: requiredName(inBoth(['Enter a subject.', 'Weka mada.'])),
  category: requiredName(),
  description: requiredLongText,
  assignedToUserId: v.optional(shortText),
};

/**
 * Keys that are not listed in a valibot object are dropped, so a status or target day sent with a
 * new complaint does not reach the record.
 */
const newComplaint = v.object({
  ...matter,
  clientId: requiredText(inBoth(['Pick the client.', 'Chagua mteja.'])),
  loanId: v.optional(shortText),
});

/**
 * The client and the loan are not among these fields, so an edit cannot move a complaint to
 * someone else.
 */
const complaintChanges = v.object({
  ...matter,
  ...withReason,
  status: v.picklist(COMPLAINT_STATUSES),
  escalatedToUserId: shortText,
  targetResolutionDate: documentDay,
  resolution: longText,
});

export const complaintsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/complaints', (context) => ({
      complaints: listInView(context, complaints, {}, { descending: true }),
    })),

    serve('POST /mf/complaints', { ...keeping, body: newComplaint }, (context) => {
      const { clientId, branchId } = getInScope(context, clients, context.body.clientId);
      // Checked before the record is made, so that a refusal here does not use up a complaint
      // number.
      requireLoanOf(context, clientId, context.body.loanId);
      // The fields below the spread are fixed by the server and would win over a value of the same
      // name in the body.
      const complaint = createRecord(context, complaints, {
        ...context.body,
        branchId,
        complaintNumber: nextNumber(context, 'CMP-'),
        status: 'open',
        targetResolutionDate: addDays(today(), DAYS_TO_RESOLVE),
      });
      return reply(201, complaint);
    }),

    serve('PUT /mf/complaints/:complaintId', { ...keeping, body: complaintChanges }, (context) => {
      // The reason is split off because it belongs to the change log and not to the complaint.
      const { editReason: reason, ...changes } = context.body;
      const before = getInScope(context, complaints, context.params.complaintId);
      const isResolved = changes.status === 'resolved';
      // An empty resolution is accepted for the other statuses, so an edit can save progress
      // before there is an outcome to write down.
      if (isResolved && !changes.resolution)
        refuse(400, 'resolution_required', [
          'Write the resolution before marking it resolved.',
          'Andika utatuzi kabla ya kufunga lalamiko.',
        ]);
      // Saving a resolved complaint again keeps the moment at which it was first resolved. With
      // any other status the value is undefined, so a reopened complaint does not go on carrying
      // the old moment into this change.
      const resolvedAt = isResolved ? (before.resolvedAt ?? now().toISOString()) : undefined;
      return changeRecord(context, complaints, before.complaintId, { ...changes, resolvedAt }, { reason });
    }),
  ],
});
