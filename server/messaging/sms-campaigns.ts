/*
 * Stores SMS campaigns and sends them, either on request through executeSmsCampaign or by
 * sendScheduled, which runs each due campaign through that same function. A run turns the audience
 * groups into one person per number, passes the numbers that can be reached to sendSms, and writes
 * the counts back on the campaign. The status steers it all: 'scheduled' makes a campaign eligible
 * for sendScheduled, 'completed' bars another run, and 'failed' keeps a reason.
 */
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { type AudiencePerson, fillShortcodes, phoneOf } from '#contract/messaging/audience.ts';
import type { CampaignResult, SmsCampaign } from '#contract/messaging/sms-requests.ts';
import { isInternationalPhone, isValidTzPhone } from '#contract/phone-number.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import { ownSmsSender } from '#server/notifications/own-senders.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { audienceOf } from './audiences.ts';
import { isTooLate, TOO_LATE } from './late-messages.ts';
import { sendSms } from './text-messages.ts';

interface StoredCampaign extends SmsCampaign {
  campaignId: string;
  groupKeys: string[];
}

export const smsCampaigns = defineCollection<StoredCampaign, 'campaignId'>({
  name: 'sms-campaigns',
  module: 'messaging',
  noun: 'campaign',
  idField: 'campaignId',
});

// A restored campaign whose time has passed would otherwise count as due in sendScheduled. As a
// draft it waits until someone schedules or sends it.
restoreAtRest(smsCampaigns, ({ status }) => status === 'scheduled' && { status: 'draft' });

/**
 * Refuses only 'completed', so a campaign that failed can be run again.
 */
export function unsentCampaign(context: TenantContext, campaignId: string) {
  const campaign = smsCampaigns.get(context, campaignId);
  if (campaign.status === 'completed')
    refuse(409, 'already_sent', ['This campaign has already been sent.', 'Kampeni hii imeshatumwa.']);
  return campaign;
}

/**
 * The first person with a number keeps it, and people without one drop out. If a parent and a
 * child share a number, one SMS goes out, with the shortcodes filled from whoever came first in
 * the audience.
 */
function eachNumberOnce(people: AudiencePerson[]): Map<string, AudiencePerson> {
  const byNumber = new Map<string, AudiencePerson>();
  for (const person of people)
    if (phoneOf(person) && !byNumber.has(phoneOf(person))) byNumber.set(phoneOf(person), person);
  return byNumber;
}

/** Running out of credits part-way refuses the request, which takes back every message before it. */
export function executeSmsCampaign(
  context: TenantContext,
  campaignId: string,
  given: { groupKeys?: string[] | undefined; senderId?: string | undefined } = {},
): CampaignResult {
  const campaign = unsentCampaign(context, campaignId);
  // sendScheduled gives neither value, so a scheduled run uses what the campaign has stored.
  const { groupKeys = campaign.groupKeys, senderId = campaign.senderId } = given;
  if (!campaign.body) refuse(400, 'empty_message', ['The campaign has no message.', 'Kampeni haina ujumbe.']);
  const people = eachNumberOnce(audienceOf(context, groupKeys));
  if (people.size === 0)
    refuse(400, 'no_recipients', [
      'Nobody in these groups has a phone number.',
      'Hakuna mwenye namba ya simu kwenye makundi haya.',
    ]);

  // sendSms refuses a foreign number when there is no own sender for abroad, and that refusal
  // would end the whole run. Knowing it beforehand lets the loop skip such numbers.
  const reachesAbroad = ownSmsSender(context, { abroad: true }) !== undefined;
  const result = { dispatched: 0, skipped: 0, failed: 0 };
  for (const [to, person] of people) {
    const isAbroad = isInternationalPhone(to);
    // Of five numbers, one foreign without a route and one malformed, the result is 3 dispatched,
    // 1 skipped and 1 failed, while estimatedRecipients is 5.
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
  // Saves the groups and sender really used, which may differ from the stored ones, and clears the
  // reason left by an earlier failed run.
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

export function sendScheduled(context: TenantContext): void {
  const due = smsCampaigns.list(context, { status: 'scheduled', scheduledFor: { to: now().toISOString() } });
  for (const { campaignId, scheduledFor } of due) {
    // A campaign that is too late is not sent at all. For the others a failure comes back as a
    // value with a message, so the loop goes on to the next campaign.
    const failureReason = isTooLate(scheduledFor)
      ? inBoth(TOO_LATE)
      : attempt(context, () => void executeSmsCampaign(context, campaignId))?.message;
    // Without this a failed campaign would stay 'scheduled' and be due again at the next call.
    // After a success there is no reason, and 'completed' stands.
    if (failureReason) smsCampaigns.update(context, campaignId, { status: 'failed', failureReason });
  }
}
