/*
 * Serves the contact groups and the SMS campaigns: listing, creating, editing, deleting and
 * executing them. A campaign is stored as a draft or as scheduled, depending on whether it has a
 * time. It then goes out either through the execute route or through sendScheduled, which is
 * registered as the area's due work. Creating, editing and deleting each leave an audit entry.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditChange } from '#server/platform/audit.ts';
import { serve } from '#server/platform/serve.ts';
import { audienceGroups } from './audiences.ts';
import { executeSmsCampaign, sendScheduled, smsCampaigns, unsentCampaign } from './sms-campaigns.ts';

/**
 * The text is checked before it is transformed, because toISOString throws on an invalid date.
 * Times are stored in UTC: 10:00+03:00 becomes 07:00Z.
 */
const moment = v.pipe(
  v.string(),
  v.check(
    (text) => !Number.isNaN(Date.parse(text)),
    inBoth(['Expected a date and time.', 'Weka tarehe na saa sahihi.']),
  ),
  v.transform((text) => new Date(text).toISOString()),
);

const campaignInput = v.object({
  name: shortText,
  audienceSegment: v.string(),
  groupKeys: v.array(v.string()),
  estimatedRecipients: wholeNumber(0),
  senderId: shortText,
  body: longText,
  scheduledFor: v.optional(moment),
});

const executeInput = v.object({ groupKeys: v.optional(v.array(v.string())), senderId: v.optional(shortText) });

function waiting(input: v.InferOutput<typeof campaignInput>) {
  const { scheduledFor } = input;
  // Used for new and edited campaigns alike, so saving an edit sets the status afresh and clears
  // an earlier failure. scheduledFor is named even when undefined, so an edit that drops the time
  // says so explicitly and the campaign becomes a draft.
  return { ...input, scheduledFor, failureReason: undefined, status: scheduledFor ? 'scheduled' : 'draft' };
}

export const smsCampaignsArea = defineArea({
  modules: ['messaging', 'crm'],
  dueWork: [sendScheduled],
  routes: [
    serve('GET /messaging/contact-groups', (context) => {
      const groups = audienceGroups(context);
      if (context.query.channel !== 'email') return { groups };
      // For email, contacts without an address are dropped, but a group left with no contacts is
      // still returned.
      return { groups: groups.map((group) => ({ ...group, contacts: group.contacts.filter(({ email }) => email) })) };
    }),

    serve('GET /bulk-sms/campaigns', (context) => ({ campaigns: smsCampaigns.list(context).toReversed() })),

    serve('POST /bulk-sms/campaigns', { body: campaignInput }, (context) =>
      auditChange(context, smsCampaigns, 'created', smsCampaigns.insert(context, waiting(context.body))),
    ),

    serve('PUT /bulk-sms/campaigns/:campaignId', { body: campaignInput }, (context) => {
      // Goes through unsentCampaign before the update, so the edit happens only if that call
      // returns a campaign.
      const { campaignId } = unsentCampaign(context, context.params.campaignId);
      return auditChange(
        context,
        smsCampaigns,
        'updated',
        smsCampaigns.update(context, campaignId, waiting(context.body)),
      );
    }),

    serve('DELETE /bulk-sms/campaigns/:campaignId', (context) => {
      // Read before it is removed, because the audit entry needs the record as it was.
      const campaign = smsCampaigns.get(context, context.params.campaignId);
      smsCampaigns.remove(context, campaign.campaignId);
      auditChange(context, smsCampaigns, 'deleted', campaign);
      return { ok: true };
    }),

    serve('POST /bulk-sms/campaigns/:campaignId/execute', { body: executeInput }, (context) =>
      executeSmsCampaign(context, context.params.campaignId, context.body),
    ),
  ],
});
