import type { SmsCampaign } from '#contract/messaging/sms-requests.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { audienceGroups, groupLabels } from '#features/audience/audience-groups.ts';
import { messagingData } from '#features/messaging-data.ts';

export type Campaign = SmsCampaign & { campaignId: string };

const withId = (campaign: SmsCampaign): Campaign => ({
  ...campaign,
  campaignId: campaign.campaignId ?? campaign.id ?? campaign._id ?? '',
});

export const smsCampaigns = follow(
  createResource(async () =>
    mapResult(await messagingData.rows('GET /bulk-sms/campaigns', 'campaigns?'), (all) => {
      // A campaign without a name bears those of its groups.
      if (all.some(({ name }) => !name)) void audienceGroups.load();
      return all.map(withId);
    }),
  ),
  '/bulk-sms/campaigns',
);

export const campaignName = ({ name, groupKeys = [], audienceSegment }: Campaign) =>
  name || groupLabels(groupKeys) || (groupKeys.length === 0 && audienceSegment) || lang('Campaign', 'Kampeni');

/** Sent before its time, a campaign shows the day it went out. */
export function campaignDate({ status, executedAt, scheduledFor = '', createdAt }: Campaign): string | undefined {
  if (executedAt) return executedAt;
  const wentEarly = status === 'completed' && Date.parse(scheduledFor) > Date.now();
  return (!wentEarly && scheduledFor) || createdAt;
}

/** Above 100 when more were delivered than were reckoned on. */
export const deliveryRate = ({ deliveredCount = 0, estimatedRecipients = 0 }: Campaign) =>
  wholePercentOf(deliveredCount, estimatedRecipients);

export async function showCampaign({ campaignId }: Campaign): Promise<void> {
  void (await import('./campaign-detail.tsx')).openCampaignDetail(campaignId);
}
