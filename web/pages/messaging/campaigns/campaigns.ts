import type { SmsCampaign } from '#contract/messaging/sms-requests.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { audienceGroups, groupLabels } from '#features/audience/audience-groups.ts';
import { messagingData } from '#features/messaging-data.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export type Campaign = SmsCampaign & { campaignId: string };

const GROUP_KEY = /^([\w-]+:\S+|customers)$/;
const keysIn = (segment = '') => segment.split(', ').filter((piece) => GROUP_KEY.test(piece));

/** A campaign may be listed without its group keys, which its segment then names. */
const withId = (campaign: SmsCampaign): Campaign => ({
  groupKeys: keysIn(campaign.audienceSegment),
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

/** The names of its groups, or the segment of a campaign that was written without any. */
export const audienceName = ({ groupKeys, audienceSegment = '' }: Campaign) =>
  groupLabels(groupKeys) || (keysIn(audienceSegment).length > 0 ? '' : audienceSegment);

export const campaignName = (campaign: Campaign) =>
  campaign.name || audienceName(campaign) || lang('Campaign', 'Kampeni');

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
  void (await forDialog(import('./campaign-detail.tsx')))?.openCampaignDetail(campaignId);
}
