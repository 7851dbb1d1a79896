import type { Campaign, Creative } from '#contract/ads-manager/campaign.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Account, ads, adSets, campaigns } from './records.ts';
import { grantConnection, pullAccounts } from './sandbox-platforms.ts';

/** Connects a platform, and answers its first account that can run ads. */
export function sampleAccount(context: TenantContext, platform: string): Account {
  const account = pullAccounts(context, grantConnection(context, platform)).find(({ statusNote }) => !statusNote);
  if (!account) throw new Error(`${platform} offers no account.`);
  return account;
}

/** A draft with one ad set and one ad, for the demo, the tests and the benchmark. */
export function sampleCampaign(
  context: TenantContext,
  { adAccountId, platform }: Account,
  fields: Partial<Campaign> & { name: string },
  creative: Creative = {},
) {
  const draft = { adAccountId, status: 'draft' };
  const campaign = campaigns.insert(context, {
    ...draft,
    platform,
    objective: 'traffic',
    budgetType: 'daily',
    budgetLevel: 'campaign',
    ...fields,
  });
  const part = { ...draft, campaignId: campaign.campaignId };
  const targeting = { ageMin: 25, ageMax: 55, geoSpec: { cities: [{ name: 'Dar es Salaam' }, { name: 'Arusha' }] } };
  const { adSetId } = adSets.insert(context, { ...part, name: 'Dar es Salaam & Arusha', targeting });
  const { adId } = ads.insert(context, { ...part, adSetId, name: creative.headline ?? fields.name, creative });
  return { campaign, ads: [{ adId, adSetId }] };
}
