/*
 * Makes campaigns, ad sets and ads as drafts, through three routes that start at different depths
 * of the same tree. Each hands makeOnce a function that builds the missing levels, and makeOnce
 * remembers the resulting ids under the draft key. When the same key comes again, the unpublished
 * draft is taken away and built anew. The `top` argument names the highest level that the request
 * made itself, so that parents which stood there before are left alone.
 */
import type { Campaign } from '#contract/ads-manager/campaign.ts';
import { newAd, newAdSet, type NewAdSet, newCampaign } from '#contract/ads-manager/creation.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from '../activity-log.ts';
import { ads, adsCollection, adSets, campaigns } from '../records.ts';
import { type AdsContext, getInScope, scopedBody } from '../scope.ts';
import { draftAd, draftAdSet, draftCampaign, requireFit } from './drafts.ts';

type Made = ReturnType<typeof draftAd>;

const madeByDrafts = adsCollection<Made & { draftKey: string }, 'draftKey'>('draft outcome', 'draftKey');

/** What a repeat takes the place of: the ad, and those of its parents that the same request made. */
function discard(context: AdsContext, made: Made, top: keyof Made): void {
  // The ad goes first, so that the counts below no longer include it.
  ads.remove(context, made.adId);
  // A parent goes only when no ad is left under it. An ad set that has gained a second ad since
  // then stays, and so does its campaign.
  const isEmpty = (where: Partial<Made>) => ads.count(context, where) === 0;
  if (top !== 'adId' && isEmpty({ adSetId: made.adSetId })) adSets.remove(context, made.adSetId);
  if (top === 'campaignId' && isEmpty({ campaignId: made.campaignId })) campaigns.remove(context, made.campaignId);
}

/**
 * A draft that is sent again, perhaps edited, replaces what it made before; once that is published, it stands. The
 * idempotency key can't do this: it repeats one request, while an edited draft is another.
 */
function makeOnce(context: AdsContext, draftKey: string, top: keyof Made, make: () => Made): Made {
  const earlier = madeByDrafts.find(context, draftKey);
  if (earlier) {
    // The ad may have been deleted since, so find comes first and the scope check runs only on an
    // ad that exists. If it is gone, nothing is discarded and the draft is built afresh.
    const ad = ads.find(context, earlier.adId) && getInScope(context, ads, earlier.adId);
    // An external id means published: the earlier ids are returned and `make` does not run, so
    // edits sent with this request are not applied.
    if (ad?.externalId) return earlier;
    if (ad) discard(context, earlier, top);
    madeByDrafts.remove(context, draftKey);
  }
  // `make` can still refuse here, after the old draft has been removed. The old one survives only
  // because a refused request is undone as a whole, which the test of repeated drafts holds in
  // place.
  return madeByDrafts.insert(context, { draftKey, ...make() });
}

function draftBranch(context: AdsContext, campaign: Campaign, { adSet, ad }: NewAdSet): Made {
  // The creative is checked before the ad set and the ad are inserted, since neither draftAdSet
  // nor draftAd looks at media.
  requireFit(context, campaign, ad.creative);
  return draftAd(context, draftAdSet(context, campaign, adSet), ad);
}

export const adsCreationArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('POST /ads-manager/campaigns', { body: scopedBody(newCampaign.entries) }, (context) => {
      const { body } = context;
      // draftCampaign is called inside the arrow function, so no campaign is inserted until
      // makeOnce has dealt with the earlier one.
      return makeOnce(context, body.draftKey, 'campaignId', () =>
        draftBranch(context, draftCampaign(context, body.campaign), body),
      );
    }),

    serve('POST /ads-manager/campaigns/:campaignId/adsets', { body: scopedBody(newAdSet.entries) }, (context) => {
      const { body, params } = context;
      const campaign = getInScope(context, campaigns, params.campaignId);
      logActivity(context, 'Ad set added', { ...campaign, name: body.adSet.name });
      return makeOnce(context, body.draftKey, 'adSetId', () => draftBranch(context, campaign, body));
    }),

    serve('POST /ads-manager/adsets/:adSetId/ads', { body: scopedBody(newAd.entries) }, (context) => {
      const { body, params } = context;
      const adSet = getInScope(context, adSets, params.adSetId);
      const campaign = campaigns.get(context, adSet.campaignId);
      // This route does not pass through draftBranch, so it has to check the media itself.
      requireFit(context, campaign, body.ad.creative);
      logActivity(context, 'Ad added', { ...campaign, name: body.ad.name });
      return makeOnce(context, body.draftKey, 'adId', () => draftAd(context, adSet, body.ad));
    }),
  ],
});
