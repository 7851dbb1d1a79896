/*
 * Defines the stored deals and activities and the routes that serve them under the CRM. A request
 * body is checked against its schema, then prepare adds the derived fields before the record is
 * saved. Both prepare steps look up a newly named lead, and saving an activity can in turn move
 * the follow-up date of its lead.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { Activity, Deal } from '#contract/crm/pipeline-requests.ts';
import {
  amount,
  optionalDay,
  optionalLongText,
  optionalText,
  requiredName,
  requiredText,
} from '#contract/field-shapes.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { leads } from './lead-routes.ts';

export const deals = defineCollection<Deal, 'id'>({
  name: 'crm-opportunities',
  module: 'crm',
  noun: 'opportunity',
  idField: 'id',
});

/** Hotel guests may share a contact, so what concerns one of them names that guest. */
export const activities = defineCollection<Activity & { guestId?: string }, 'activityId'>({
  name: 'crm-activities',
  module: 'crm',
  noun: 'activity',
  idField: 'activityId',
});

const DEAL_STAGES = ['new_lead', 'qualified', 'proposal', 'negotiation', 'won', 'lost'];

/** Stands for the lead in what concerns many people, such as a campaign. */
export const NO_LEAD = 'system';

/**
 * The amount has no default, so that prepare can tell a missing amount from a zero. Keys not
 * listed here, such as value, are dropped by v.object.
 */
const dealInput = v.object({
  name: requiredName(inBoth(['A deal needs a name.', 'Mkataba unahitaji jina.'])),
  companyName: optionalText,
  leadId: optionalText,
  stage: v.optional(v.picklist(DEAL_STAGES), 'new_lead'),
  amount: v.optional(amount),
  currencyCode: optionalText,
  expectedCloseDate: optionalDay,
});

const activityInput = v.object({
  leadId: requiredText(inBoth(['Choose a lead.', 'Chagua mtarajiwa.'])),
  activityType: requiredText(inBoth(['Choose a type.', 'Chagua aina.'])),
  type: optionalText,
  summary: requiredText(inBoth(['An activity needs a summary.', 'Shughuli inahitaji muhtasari.'])),
  description: optionalText,
  note: optionalLongText,
  completed: v.optional(v.boolean(), false),
  nextFollowUpAt: optionalText,
});

export const pipelineRoutes = [
  ...serveCollection(deals, {
    path: '/crm/opportunities',
    listKey: 'opportunities',
    omit: ['read', 'delete'],
    body: dealInput,
    // An amount that was sent stands, even 0, and so does its currency. Without one, a newly
    // chosen lead with an expected value of 8,400,000 gives the deal that amount and the lead's
    // currency; with no lead it becomes 0.
    prepare(context, deal, previous) {
      const lead = deal.leadId && deal.leadId !== previous?.leadId ? leads.get(context, deal.leadId) : undefined;
      // A converted lead brings its expected value along.
      const terms =
        deal.amount === undefined ? { amount: lead?.expectedValue ?? 0, currencyCode: lead?.currencyCode } : {};
      const priced = { ...deal, ...terms };
      // Value and pipelineStage are copies written on saving, so they follow amount and stage and
      // cannot be set by the request.
      return { ...priced, value: priced.amount, pipelineStage: deal.stage };
    },
  }),

  ...serveCollection(activities, {
    path: '/crm/activities',
    listKey: 'activities',
    omit: ['read'],
    body: activityInput,
    prepare(context, activity, previous) {
      // The result is dropped, as the call serves purely as a check. An edit that keeps the same
      // lead skips it.
      if (activity.leadId !== NO_LEAD && activity.leadId !== previous?.leadId) leads.get(context, activity.leadId);
      return { ...activity, status: activity.completed ? 'completed' : 'pending' };
    },
    // Copies a new follow-up date to the lead. An unchanged date is left alone, so saving an old
    // activity again does not overwrite a later date on the lead, and clearing the date does not
    // clear the lead's.
    afterSave(context, { leadId, nextFollowUpAt }, previous) {
      const lead = leads.find(context, leadId);
      if (lead && nextFollowUpAt && nextFollowUpAt !== previous?.nextFollowUpAt)
        leads.update(context, lead.leadId, { nextFollowUpAt });
    },
  }),
];
