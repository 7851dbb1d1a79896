/*
 * Serves the CRM's leads: the filtered list, import, stage changes, deletion, and the create and
 * edit routes that `serveCollection` builds from `leadInput`. Imported people pass through
 * `importPeople` and edited ones through `tidyPerson`, so names and numbers are stored in the same
 * form either way. A change of status, by the stage route or by an edit, goes through
 * `datedStage`, which dates the move. Deletions put leads in the trash and are audited.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { personFields } from '#contract/crm/contact.ts';
import { LEAD_STATUSES, type Lead, type LeadStatus } from '#contract/crm/lead.ts';
import { amount, optionalText, requiredName } from '#contract/field-shapes.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { IDENTIFYING, importPeople, MOST_IMPORTED, newestMatches, tidyPerson } from './people.ts';

interface StoredLead extends Lead {
  /** Since when it has been at its stage; absent for one that has not moved. */
  stageSince?: string;
}

export const leads = defineCollection<StoredLead, 'leadId'>({
  name: 'crm-leads',
  module: 'crm',
  noun: 'lead',
  idField: 'leadId',
});

const status = v.picklist(LEAD_STATUSES);

/**
 * Yields a date only when an existing lead gets a different status. A new lead has no earlier one
 * to compare with, and repeating the present status gives an empty object, so the spread adds no
 * `stageSince`.
 */
const datedStage = (lead: Pick<Lead, 'status'> | undefined, next: LeadStatus) =>
  lead && lead.status !== next ? { stageSince: now().toISOString() } : {};

const importedLead = v.object({
  ...personFields.entries,
  source: v.optional(v.string(), 'csv_import'),
  status: v.optional(status, 'lead'),
});

const importBody = v.object({ leads: v.pipe(v.array(importedLead), v.maxLength(MOST_IMPORTED)) });

/**
 * Keys after the spread replace those of the imported shape: `fullName` becomes required, and
 * `source` no longer falls back to 'csv_import'. The default lead number is a function so that the
 * clock is read for each input, not once at loading.
 */
const leadInput = v.object({
  ...importedLead.entries,
  fullName: requiredName(inBoth(['A lead needs a name.', 'Weka jina la mtarajiwa.'])),
  leadNumber: v.optional(v.string(), () => `LEAD-${Date.now()}`),
  source: v.optional(v.string(), ''),
  assignedToUserId: optionalText,
  expectedValue: v.nullish(amount),
  currencyCode: optionalText,
  probability: v.nullish(v.pipe(v.number(), v.minValue(0), v.maxValue(100))),
  nextFollowUpAt: optionalText,
  address: optionalText,
  city: optionalText,
});

export const leadRoutes = [
  serve('GET /crm/leads', (context) => {
    const { segment } = context.query;
    // The stage is applied before `newestMatches`, so a `limit` counts leads of that stage alone.
    // Without a `segment` all leads pass.
    const inSegment = leads.list(context).filter((lead) => !segment || lead.status === segment);
    return { leads: newestMatches(inSegment, context.query) };
  }),

  serve('POST /crm/leads/import', { body: importBody }, (context) => {
    // The whole import shares one timestamp, and the running number tells its leads apart. `line`
    // grows only in `add`, so skipped people leave no gaps: the third lead added ends in `-3`,
    // wherever it stood in the file.
    const batch = Date.now();
    let line = 0;
    return importPeople(leads.listFields(context, IDENTIFYING), context.body.leads, {
      add: (lead) => leads.insert(context, { ...lead, leadNumber: `LEAD-${batch}-${(line += 1)}` }),
    });
  }),

  serve('POST /crm/leads/:leadId/stage', { body: v.object({ status }) }, (context) => {
    const { params, body } = context;
    // The lead is read before the update, because `datedStage` has to compare the old status with
    // the new one.
    const moved = { ...body, ...datedStage(leads.get(context, params.leadId), body.status) };
    const lead = leads.update(context, params.leadId, moved);
    recordAudit(context, { entityType: 'lead', entityId: lead.leadId, action: 'updated', summary: lead.fullName });
    return lead;
  }),

  serve('DELETE /crm/leads/:leadId', (context) => {
    const lead = leads.trash(context, context.params.leadId);
    recordAudit(context, { entityType: 'lead', entityId: lead.leadId, action: 'deleted', summary: lead.fullName });
    return { ok: true };
  }),

  serve('POST /crm/leads/bulk-delete', { body: v.object({ leadIds: v.array(v.string()) }) }, (context) => {
    // Repeated ids and ids without a lead drop out first, so each lead is trashed once and the
    // count is true: ['a', 'a', 'x'] with only `a` present gives 1.
    const found = [...new Set(context.body.leadIds)].filter((leadId) => leads.find(context, leadId));
    for (const leadId of found) leads.trash(context, leadId);
    const summary = `(${found.length})`;
    // The batch gets one audit entry, with the count as its summary; when nothing was found,
    // nothing is recorded.
    if (found.length > 0)
      recordAudit(context, { entityType: 'lead', kind: 'leads', entityId: '', action: 'deleted', summary });
    return { deleted: found.length };
  }),

  ...serveCollection(leads, {
    path: '/crm/leads',
    listKey: 'leads',
    omit: ['list', 'delete'],
    body: leadInput,
    prepare: (_context, input, previous) => ({ ...tidyPerson(input), ...datedStage(previous, input.status) }),
  }).map((route) =>
    // The social inbox makes leads of the people who write in.
    route.address === 'POST /crm/leads' ? { ...route, modules: ['crm', 'messaging', 'social_media'] as const } : route,
  ),
];
