import * as v from 'valibot';
import { now } from '#contract/clock.ts';
import { longText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import { type AudiencePerson, fillShortcodes, phoneOf } from '#contract/messaging/audience.ts';
import type { CampaignResult } from '#contract/messaging/sms-requests.ts';
import { isInternationalPhone, isValidTzPhone } from '#contract/phone-number.ts';
import { ownSmsSender } from '#server/notifications/own-senders.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve } from '#server/platform/serve.ts';
import { audienceGroups, audienceOf } from './audiences.ts';
import { smsCampaigns } from './sms-campaigns.ts';
import { sendSms } from './text-messages.ts';

const moment = v.pipe(
  v.string(),
  v.check((text) => !Number.isNaN(Date.parse(text)), 'Expected a date and time.'),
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
  return { ...input, scheduledFor, failureReason: undefined, status: scheduledFor ? 'scheduled' : 'draft' };
}

function unsentCampaign(context: TenantContext, campaignId: string) {
  const campaign = smsCampaigns.get(context, campaignId);
  if (campaign.status === 'completed') refuse(409, 'already_sent', 'This campaign has already been sent.');
  return campaign;
}

function eachNumberOnce(people: AudiencePerson[]): Map<string, AudiencePerson> {
  const byNumber = new Map<string, AudiencePerson>();
  for (const person of people)
    if (phoneOf(person) && !byNumber.has(phoneOf(person))) byNumber.set(phoneOf(person), person);
  return byNumber;
}

/** Running out of credits part-way refuses the request, which takes back every message before it. */
function execute(
  context: TenantContext,
  campaignId: string,
  given: v.InferOutput<typeof executeInput> = {},
): CampaignResult {
  const campaign = unsentCampaign(context, campaignId);
  const { groupKeys = campaign.groupKeys, senderId = campaign.senderId } = given;
  if (!campaign.body) refuse(400, 'empty_message', 'The campaign has no message.');
  const people = eachNumberOnce(audienceOf(context, groupKeys));
  if (people.size === 0) refuse(400, 'no_recipients', 'Nobody in these groups has a phone number.');

  const reachesAbroad = ownSmsSender(context, { abroad: true }) !== undefined;
  const result = { dispatched: 0, skipped: 0, failed: 0 };
  for (const [to, person] of people) {
    const isAbroad = isInternationalPhone(to);
    if (isAbroad && !reachesAbroad) result.skipped += 1;
    else if (!isAbroad && !isValidTzPhone(to)) result.failed += 1;
    else {
      sendSms(context, {
        to,
        body: fillShortcodes(campaign.body, person),
        senderId,
        campaignId,
        messageGroup: 'sms-campaign',
      });
      result.dispatched += 1;
    }
  }
  smsCampaigns.update(context, campaignId, {
    groupKeys,
    senderId,
    status: 'completed',
    failureReason: undefined,
    executedAt: now().toISOString(),
    estimatedRecipients: people.size,
    deliveredCount: result.dispatched,
    skippedCount: result.skipped,
    failedCount: result.failed,
  });
  return result;
}

function sendScheduled(context: TenantContext): void {
  const due = smsCampaigns.list(context, { status: 'scheduled', scheduledFor: { to: now().toISOString() } });
  for (const { campaignId } of due) {
    const refusal = attempt(context, () => void execute(context, campaignId));
    if (refusal) smsCampaigns.update(context, campaignId, { status: 'failed', failureReason: refusal.message });
  }
}

export const smsCampaignsArea = defineArea({
  modules: ['messaging', 'crm'],
  dueWork: [sendScheduled],
  routes: [
    serve('GET /messaging/contact-groups', (context) => {
      const groups = audienceGroups(context);
      if (context.query.channel !== 'email') return { groups };
      return { groups: groups.map((group) => ({ ...group, contacts: group.contacts.filter(({ email }) => email) })) };
    }),

    serve('GET /bulk-sms/campaigns', (context) => ({ campaigns: smsCampaigns.list(context).toReversed() })),

    serve('POST /bulk-sms/campaigns', { body: campaignInput }, (context) =>
      smsCampaigns.insert(context, waiting(context.body)),
    ),

    serve('PUT /bulk-sms/campaigns/:campaignId', { body: campaignInput }, (context) => {
      const { campaignId } = unsentCampaign(context, context.params.campaignId);
      return smsCampaigns.update(context, campaignId, waiting(context.body));
    }),

    serve('DELETE /bulk-sms/campaigns/:campaignId', (context) => {
      smsCampaigns.remove(context, context.params.campaignId);
      return { ok: true };
    }),

    serve('POST /bulk-sms/campaigns/:campaignId/execute', { body: executeInput }, (context) =>
      execute(context, context.params.campaignId, context.body),
    ),
  ],
});
