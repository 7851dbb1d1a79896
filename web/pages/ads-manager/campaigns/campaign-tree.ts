/*
 * Loads every campaign with its ad sets and ads as a flat node, and holds the result as one
 * resource per client. A single tree request is tried first; if it fails or brings no list, the
 * campaigns are listed and their details fetched one by one. Both ways end in the same node shape,
 * so readers need not know which was used. The filters of the campaign list are kept here too.
 */
import { signal } from '@preact/signals';
import type { Campaign, CampaignNode } from '#contract/ads-manager/campaign.ts';
import type { CampaignDetail } from '#contract/ads-manager/console-requests.ts';
import { follow } from '#core/requests/changes.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { adsData, perClient } from '../ads-data.ts';

/**
 * Accepts either spelling of the list, and entries that are bare ad sets or an ad set with its
 * ads. A bare one is wrapped first, so { adSetId: 'x' } becomes an ad set with no ads of its own.
 */
function nodeOf(listed: Campaign, detail: CampaignDetail): CampaignNode {
  const branches = (detail.adsets ?? detail.adSets ?? []).map((entry) =>
    'adSet' in entry ? entry : { adSet: entry, ads: [] },
  );
  return {
    campaign: detail.campaign ?? listed,
    adsets: branches.map(({ adSet }) => adSet),
    ads: [...(detail.ads ?? []), ...branches.flatMap(({ ads = [] }) => ads)],
  };
}

/** For a service that has no `/tree`. */
async function loadTreeSlow(): Promise<Result<CampaignNode[]>> {
  const listed = await adsData.rows('GET /ads-manager/campaigns', 'campaigns?');
  if (!listed.ok) return listed;
  const nodes = listed.data.map(async (campaign) => {
    const detail = await adsData.call('GET /ads-manager/campaigns/:id', { params: { id: campaign.campaignId } });
    // If its detail fails, a campaign stays in the tree as it was listed, without ad sets or ads,
    // and does not fail the others.
    return nodeOf(campaign, detail.ok ? detail.data : {});
  });
  return succeed(await Promise.all(nodes));
}

async function loadTree(): Promise<Result<CampaignNode[]>> {
  const reply = await adsData.call('GET /ads-manager/tree');
  const entries = reply.ok && reply.data.campaigns;
  return Array.isArray(entries) ? succeed(entries.map((entry) => nodeOf(entry.campaign, entry))) : loadTreeSlow();
}

export const campaignTree = perClient(() => follow(createResource(loadTree), '/ads-manager/tree'));

/** What the list of campaigns is narrowed to, also from elsewhere. */
export const listPlatform = signal('');
export const listAccount = perClient(() => signal(''));
