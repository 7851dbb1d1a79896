import type { SmsCampaign } from '#contract/messaging/sms-requests.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

interface StoredCampaign extends SmsCampaign {
  campaignId: string;
  groupKeys: string[];
  executedAt?: string;
}

export const smsCampaigns = defineCollection<StoredCampaign, 'campaignId'>({
  name: 'sms-campaigns',
  module: 'messaging',
  noun: 'campaign',
  idField: 'campaignId',
});
