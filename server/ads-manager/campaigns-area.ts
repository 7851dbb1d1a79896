/*
 * Serves the campaign routes: lists and trees, switching on and off, budgets, deletion, approval,
 * launch and the live sync. Campaigns, ad sets and ads share the same switch and remove helpers,
 * which take the collection to work on and a noun for the activity log. Budgets and launches are
 * handed to delivery.ts. An externalId marks a row as published: after that its approval can no
 * longer be decided, and the sync counts only rows that have one.
 */
import * as v from 'valibot';
import type { Campaign } from '#contract/ads-manager/campaign.ts';
import { optionalText, positiveAmount } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import type { Collection } from '#server/platform/store/collection.ts';
import { logActivity } from './activity-log.ts';
import { launchCampaign, requirePublished, setBudget, withApproval } from './delivery.ts';
import { isDryRun } from './guardrails.ts';
import { accounts, ads, adSets, campaigns } from './records.ts';
import { type AdsContext, getInScope, inScope, onlyScope, refuseAds, scopedBody } from './scope.ts';

/**
 * The fields that the shared helpers and the sync count rely on, so one function can serve all
 * three collections.
 */
type Entity = Pick<Campaign, 'name' | 'status' | 'adAccountId' | 'externalId'>;
/**
 * Body stays unknown for helpers that do not read it, so routes with different body shapes can
 * call them.
 */
type OfEntity<Body = unknown> = AdsContext & { params: { id: string }; body: Body };

const switching = { body: scopedBody({ status: v.picklist(['active', 'paused']) }) };
const budgeting = { body: scopedBody({ budgetTzs: positiveAmount }) };

function listCampaigns(context: AdsContext): Campaign[] {
  // Accounts are indexed once, so no campaign needs a search of its own. If a campaign's account
  // is not found, withApproval is given undefined.
  const byId = new Map(accounts.list(context).map((account) => [account.adAccountId, account]));
  return inScope(context, campaigns.list(context))
    .toReversed()
    .map((campaign) => withApproval(campaign, byId.get(campaign.adAccountId)));
}

/**
 * Groups ad sets and ads once and returns a function that builds the branch of one campaign, so
 * the whole tree takes two list reads however many campaigns there are. The filter narrows both
 * reads when a single campaign is wanted, which works for ads because they carry campaignId as
 * well as adSetId.
 */
function branchFinder(context: AdsContext, where: { campaignId?: string } = {}) {
  const setsOf = Map.groupBy(adSets.list(context, where), ({ campaignId }) => campaignId);
  const adsOf = Map.groupBy(ads.list(context, where), ({ adSetId }) => adSetId);
  // A campaign without ad sets gets an empty list, and so does an ad set without ads, so callers
  // need no check for missing branches.
  return (campaign: Campaign) => ({
    campaign,
    adSets: (setsOf.get(campaign.campaignId) ?? []).map((adSet) => ({ adSet, ads: adsOf.get(adSet.adSetId) ?? [] })),
  });
}

type Noun = 'Campaign' | 'Ad set' | 'Ad';

function switchEntity<Row extends Entity, Id extends string>(
  context: OfEntity<{ status: string }>,
  collection: Collection<Row, Id>,
  noun: Noun,
) {
  const { status } = context.body;
  const record = getInScope(context, collection, context.params.id);
  // Runs before the dry-run answer, so this condition holds in a dry run as well.
  requirePublished(record);
  // Answers with the row as it is, still with its old status; nothing is stored or logged.
  if (isDryRun()) return { ...record, dryRun: true };
  logActivity(context, `${noun} ${status === 'active' ? 'turned on' : 'paused'}`, record);
  return { ...collection.update(context, context.params.id, { ...record, status }), dryRun: false };
}

function removeEntity<Row extends Entity, Id extends string>(
  context: OfEntity,
  collection: Collection<Row, Id>,
  noun: Noun,
) {
  // Read before the removal, because the log entry and the answer need the record after its row is
  // gone.
  const record = getInScope(context, collection, context.params.id);
  collection.remove(context, context.params.id);
  logActivity(context, `${noun} deleted`, record);
  // True when the deleted row had been published and this is no dry run; a draft gives false.
  return { onPlatform: !!record.externalId && !isDryRun() };
}

function decide(context: OfEntity, approvalStatus: 'approved' | 'rejected') {
  const campaign = getInScope(context, campaigns, context.params.id);
  // Approval decides whether a campaign may go out, so neither answer is accepted once it is
  // published. A published campaign is stopped through the status route instead.
  if (campaign.externalId)
    refuseAds(422, 'ads_already_published', ['This campaign is published already.', 'Kampeni hii imeshachapishwa.']);
  logActivity(context, `Campaign ${approvalStatus}`, campaign);
  return campaigns.update(context, campaign.campaignId, { approvalStatus });
}

export const adsCampaignsArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/campaigns', (context) => ({ campaigns: listCampaigns(context) })),
    serve('GET /ads-manager/tree', (context) => ({ campaigns: listCampaigns(context).map(branchFinder(context)) })),
    serve('GET /ads-manager/campaigns/:id', (context) => {
      const campaign = getInScope(context, campaigns, context.params.id);
      // The finder is made for this campaign alone and called at once, so it does not group the ad
      // sets and ads of the others.
      return branchFinder(context, { campaignId: campaign.campaignId })(
        withApproval(campaign, accounts.find(context, campaign.adAccountId)),
      );
    }),

    serve('POST /ads-manager/campaigns/:id/status', switching, (context) =>
      switchEntity(context, campaigns, 'Campaign'),
    ),
    serve('POST /ads-manager/adsets/:id/status', switching, (context) => switchEntity(context, adSets, 'Ad set')),
    serve('POST /ads-manager/ads/:id/status', switching, (context) => switchEntity(context, ads, 'Ad')),

    serve('POST /ads-manager/campaigns/:id/budget', budgeting, (context) =>
      setBudget(context, getInScope(context, campaigns, context.params.id), context.body.budgetTzs),
    ),
    serve('POST /ads-manager/adsets/:id/budget', budgeting, (context) =>
      setBudget(context, getInScope(context, adSets, context.params.id), context.body.budgetTzs),
    ),

    serve('DELETE /ads-manager/campaigns/:id', (context) => {
      const where = { campaignId: context.params.id };
      for (const { adId } of ads.list(context, where)) ads.remove(context, adId);
      for (const { adSetId } of adSets.list(context, where)) adSets.remove(context, adSetId);
      return removeEntity(context, campaigns, 'Campaign');
    }),
    serve('DELETE /ads-manager/adsets/:id', (context) => {
      for (const { adId } of ads.list(context, { adSetId: context.params.id })) ads.remove(context, adId);
      return removeEntity(context, adSets, 'Ad set');
    }),
    serve('DELETE /ads-manager/ads/:id', (context) => removeEntity(context, ads, 'Ad')),

    serve('POST /ads-manager/campaigns/:id/launch', onlyScope, (context) =>
      launchCampaign(context, getInScope(context, campaigns, context.params.id)),
    ),
    serve('POST /ads-manager/campaigns/:id/approve', onlyScope, (context) => decide(context, 'approved')),
    serve('POST /ads-manager/campaigns/:id/reject', onlyScope, (context) => decide(context, 'rejected')),

    // The sandbox has no frame of Meta's to give, so the page shows its own mock-up.
    serve('GET /ads-manager/ads/:id/preview', (context) => {
      // Called for its scope check alone; the record itself is not used.
      getInScope(context, ads, context.params.id);
      return {};
    }),

    serve('POST /ads-manager/live/sync', { body: scopedBody({ adAccountId: optionalText }) }, (context) => {
      const { adAccountId } = context.body;
      // An empty adAccountId means all accounts in scope. One that is given goes through the scope
      // check before anything is counted or logged.
      const account = adAccountId ? getInScope(context, accounts, adAccountId) : undefined;
      // Nothing is fetched here: the answer counts rows already in the store. With an account
      // chosen, rows of other accounts drop out; drafts drop out either way, as they have no
      // externalId.
      const published = (rows: Entity[]) =>
        inScope(context, rows).filter((row) => row.externalId && (!account || row.adAccountId === adAccountId)).length;
      logActivity(context, 'Campaigns synced', account ?? {});
      return {
        campaigns: published(campaigns.list(context)),
        adSets: published(adSets.list(context)),
        ads: published(ads.list(context)),
      };
    }),
  ],
});
