/*
 * Turns checked input into stored drafts, one function for each level: campaign, ad set, ad. Each
 * level takes the record above it and copies its ids, so they are called from the top down.
 * Amounts are restated into the account's currency and held against the ceiling before anything is
 * inserted. Media are checked by a separate function that callers run before draftAd.
 */
import { canAdvertise } from '#contract/ads-manager/account.ts';
import { type AdSet, type Campaign, platformOf } from '#contract/ads-manager/campaign.ts';
import type { CreativeInput, NewAd, NewAdSet, NewCampaign, TargetingInput } from '#contract/ads-manager/creation.ts';
import { adFormat, mediaObstacle, specFor } from '#contract/ads-manager/media-rules.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { logActivity } from '../activity-log.ts';
import { audiences } from '../audiences/audiences.ts';
import { enforceCeiling, shillingsPer } from '../guardrails.ts';
import { adsMedia } from '../media/media-library.ts';
import { MEDIA_SPECS } from '../media/media-specs.ts';
import { accounts, ads, adSets, campaigns } from '../records.ts';
import { type AdsContext, getInScope, refuseAds } from '../scope.ts';

/**
 * Goes through shillings: at 2,500 shillings to the unit, 20 units become 50,000 shillings.
 * Shillings are rounded to whole ones, other currencies by roundMoney.
 */
export function restate(amount: number, from: string, to: string): number {
  const restated = (amount * shillingsPer(from)) / shillingsPer(to);
  return to === BASE_CURRENCY ? Math.round(restated) : roundMoney(restated);
}

function storedBudget(budget: NewCampaign['campaign']['budget'], currency: string) {
  if (!budget) return {};
  // Despite its name, `budgetTzs` holds an amount in the currency of the account. Whoever reads it
  // has to multiply by shillingsPer to get shillings.
  const stored = { budgetTzs: restate(budget.amount, budget.currency, currency), budgetType: budget.type };
  enforceCeiling(stored, currency);
  return stored;
}

/** A pin or a city beside the fallback `TZ` must not become the whole country. */
function settledTargeting(targeting: TargetingInput): TargetingInput {
  const { geoSpec = {} } = targeting;
  const namesPlaces = Object.values(geoSpec).some((places) => places?.length);
  // With one city named and no country, `['TZ']` becomes an empty list and the city alone decides.
  // With countries named, those replace the fallback. Empty lists in geoSpec do not count as
  // places.
  return namesPlaces ? { ...targeting, geoLocations: geoSpec.countries ?? [] } : targeting;
}

/** Refuses another client's media, and media that the platform would not take. */
export function requireFit(context: AdsContext, campaign: Campaign, creative: CreativeInput): void {
  const platform = platformOf(campaign);
  const { clientId } = accounts.get(context, campaign.adAccountId);
  // The story picture is listed under its own format because it is measured against a different
  // spec from the main media.
  const idsByFormat = {
    [adFormat(platform, { ...creative, channel: campaign.channel })]: creative.mediaIds ?? [],
    story: creative.storyMediaId ? [creative.storyMediaId] : [],
  };
  for (const [format, ids] of Object.entries(idsByFormat)) {
    const items = ids.map((id) => getInScope(context, adsMedia, id));
    // Media without a client pass for any account. Media with one must match the client of the
    // campaign's account.
    if (items.some((media) => media.clientId && media.clientId !== clientId)) {
      refuseAds(403, 'ads_client_scope_mismatch', [
        'That picture belongs to another client.',
        'Picha hiyo ni ya mteja mwingine.',
      ]);
    }
    const spec = specFor(MEDIA_SPECS, platform, format);
    // A format without a spec on this platform has no obstacle. An empty list of media is still
    // put to mediaObstacle when there is a spec.
    const obstacle = spec && mediaObstacle(spec, items);
    if (!obstacle) continue;
    // For unfit media the code names the exact problem; for other obstacles the kind is the code.
    const code = obstacle.kind === 'unfit' ? obstacle.problem.code : obstacle.kind;
    refuseAds(
      422,
      'ads_media_unfit',
      ['The pictures or videos do not fit this ad.', 'Picha au video hizi hazifai kwa tangazo hili.'],
      { code },
    );
  }
}

export function draftCampaign(
  context: AdsContext,
  { budget, ...input }: NewCampaign['campaign'],
  actor?: string,
): Campaign {
  const account = getInScope(context, accounts, input.adAccountId);
  if (!canAdvertise(account))
    refuseAds(422, 'ads_account_unusable', [
      'This account cannot run ads.',
      'Akaunti hii haiwezi kuendesha matangazo.',
    ]);
  // `budget` was taken out of the input, so its raw amount and currency are not stored. Platform
  // and status come last and win over the input.
  const campaign = campaigns.insert(context, {
    ...input,
    ...storedBudget(budget, account.currency),
    budgetLevel: budget ? 'campaign' : 'adset',
    platform: account.platform,
    status: 'draft',
  });
  logActivity(context, 'Campaign created', campaign, actor);
  return campaign;
}

export function draftAdSet(context: AdsContext, campaign: Campaign, { budget, ...input }: NewAdSet['adSet']): AdSet {
  const { campaignId, adAccountId } = campaign;
  // A campaign drafted without a budget has the level `adset`, so each of its ad sets must bring
  // one. Otherwise the branch would have no budget at all.
  if (campaign.budgetLevel === 'adset' && !budget)
    refuseAds(422, 'ads_budget_missing', ['The ad set needs a budget.', 'Seti ya matangazo inahitaji bajeti.']);
  // Looked up only so that an audience out of scope is refused before the insert.
  for (const id of input.targeting.includeAudienceIds ?? []) getInScope(context, audiences, id);
  return adSets.insert(context, {
    ...input,
    ...storedBudget(budget, accounts.get(context, adAccountId).currency),
    targeting: settledTargeting(input.targeting),
    campaignId,
    adAccountId,
    status: 'draft',
  });
}

export function draftAd(context: AdsContext, { campaignId, adSetId, adAccountId }: AdSet, input: NewAd['ad']) {
  const { adId } = ads.insert(context, { ...input, campaignId, adSetId, adAccountId, status: 'draft' });
  // These three ids are what makeOnce keeps, and what it needs to find and remove the draft later.
  return { campaignId, adSetId, adId };
}
