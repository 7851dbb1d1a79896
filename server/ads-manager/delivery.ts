/*
 * Takes drafts live and changes the budgets of what exists. A launch runs all its checks first,
 * then either queues the campaign in a dry run or gives the campaign, its ad sets and its ads an
 * external id. That id is the mark of being published on which the other steps rely. Budget
 * changes from people and from the daily pool work share one function, so both meet the ceiling
 * and leave a log entry.
 */
import { canAdvertise } from '#contract/ads-manager/account.ts';
import { budgetHoldersOf } from '#contract/ads-manager/budget-change.ts';
import { type AdSet, type Campaign, statusKey } from '#contract/ads-manager/campaign.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { logActivity } from './activity-log.ts';
import { enforceCeiling, isDryRun } from './guardrails.ts';
import { type Account, accounts, ads, adSets, campaigns } from './records.ts';
import { type AdsContext, refuseAds } from './scope.ts';

/**
 * Derived from the last eight characters of the record's own id, so launching again gives the same
 * value.
 */
export const sandboxId = (id: string) => `sandbox-${id.slice(-8)}`;

/** A campaign on a client's account waits for approval until it is published. */
export function withApproval(campaign: Campaign, account: Account | undefined): Campaign {
  // The result is a copy and nothing is stored. A stored approval status is left as it is, so an
  // approved or rejected campaign does not fall back to pending.
  const waits = account?.clientId && !campaign.externalId && !campaign.approvalStatus;
  return waits ? { ...campaign, approvalStatus: 'pending' } : campaign;
}

function publishDrafts(context: TenantContext, campaignId: string): void {
  for (const { adSetId, externalId } of adSets.list(context, { campaignId })) {
    // Records that already have an external id are skipped, so a paused ad set stays paused when
    // the campaign is launched again to publish new ones.
    if (!externalId) adSets.update(context, adSetId, { status: 'active', externalId: sandboxId(adSetId) });
  }
  for (const { adId, externalId } of ads.list(context, { campaignId })) {
    if (!externalId) ads.update(context, adId, { status: 'active', externalId: sandboxId(adId) });
  }
}

/** Puts a campaign and its drafts on the platform. One that is there already keeps its switch. */
export function launchCampaign(context: AdsContext, campaign: Campaign, firstStatus = 'active') {
  const { campaignId } = campaign;
  const account = accounts.get(context, campaign.adAccountId);
  const { approvalStatus } = withApproval(campaign, account);
  if (approvalStatus === 'pending')
    refuseAds(409, 'ads_approval_required', [
      'The client has not approved this campaign.',
      'Mteja hajaidhinisha kampeni hii.',
    ]);
  if (approvalStatus === 'rejected')
    refuseAds(422, 'ads_campaign_rejected', ['This campaign was rejected.', 'Kampeni hii ilikataliwa.']);
  if (!canAdvertise(account))
    refuseAds(422, 'ads_account_unusable', [
      'This account cannot run ads.',
      'Akaunti hii haiwezi kuendesha matangazo.',
    ]);
  // Checks the campaign and all its ad sets before the first write, so one budget over the ceiling
  // stops the launch with nothing published.
  for (const holder of [campaign, ...adSets.list(context, { campaignId })]) enforceCeiling(holder, account.currency);

  if (isDryRun()) {
    logActivity(context, 'Campaign queued (dry run)', campaign);
    // A dry run writes no external id. The campaign shows as scheduled but still counts as
    // unpublished, so a later launch treats it as new.
    const status = campaign.externalId ? campaign.status : 'scheduled';
    return { ...campaigns.update(context, campaignId, { status }), dryRun: true };
  }
  publishDrafts(context, campaignId);
  logActivity(context, 'Campaign published', campaign);
  // `firstStatus` counts only on the first launch. Afterwards the current status is kept, so a
  // paused campaign is not switched on by publishing an added ad.
  const status = campaign.externalId ? campaign.status : firstStatus;
  return { ...campaigns.update(context, campaignId, { status, externalId: sandboxId(campaignId) }), dryRun: false };
}

export function requirePublished(record: { status: string }): void {
  if (statusKey(record.status) === 'draft')
    refuseAds(422, 'ads_not_published', ['Publish the campaign first.', 'Chapisha kampeni kwanza.']);
}

export function setBudget(context: AdsContext, holder: Campaign | AdSet, budgetTzs: number, actor?: string) {
  // The ceiling is checked on a copy with the new amount, before the log entry and the update. The
  // amount is in the account's currency, as in the drafts.
  enforceCeiling({ ...holder, budgetTzs }, accounts.get(context, holder.adAccountId).currency);
  logActivity(context, `Budget set to ${budgetTzs.toLocaleString('en-US')}`, holder, actor);
  // An ad set carries a campaignId as well, so only adSetId can tell the two apart.
  return 'adSetId' in holder
    ? adSets.update(context, holder.adSetId, { budgetTzs })
    : campaigns.update(context, holder.campaignId, { budgetTzs });
}

export function budgetHolders(context: TenantContext, campaign: Campaign): (Campaign | AdSet)[] {
  return budgetHoldersOf(campaign, adSets.list(context, { campaignId: campaign.campaignId }));
}
