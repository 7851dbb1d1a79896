/*
 * Turns the channels of an omnichannel draft into campaigns and launches them. Channels are
 * handled one after another, and a refusal in one is noted on that channel while the rest go on. A
 * single update at the end writes all the outcomes and the overall status back to the draft.
 */
import type { Campaign } from '#contract/ads-manager/campaign.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { Refusal } from '#server/platform/refuse.ts';
import { draftAd, draftAdSet, draftCampaign } from '../creation/drafts.ts';
import { tryStep } from '../creation/try-step.ts';
import { launchCampaign } from '../delivery.ts';
import { isDryRun } from '../guardrails.ts';
import { adsMedia } from '../media/media-library.ts';
import { campaigns } from '../records.ts';
import { type AdsContext, refuseAds } from '../scope.ts';
import { type Channel, channelBudget, formatOf, type OmniRecord, omnis, slotsOn, slotWords } from './omni-drafts.ts';

function makeCampaign(
  context: AdsContext,
  omni: OmniRecord,
  { platform, adAccountId = '' }: Channel,
  amount: number,
): Campaign {
  const { name, objective, budgetType, geoLocations, geoSpec } = omni;
  // The library is asked again because an item may have gone since the slot was judged. A slot
  // without a mediaId passes if its status allows it, as a text-only one does.
  const ready = slotsOn(omni, platform).filter(
    ({ status, mediaId }) => status !== 'missing' && (!mediaId || adsMedia.find(context, mediaId)),
  );
  if (ready.length === 0)
    refuseAds(422, 'ads_no_format_ready', ['Every format still needs a picture.', 'Kila muundo bado unahitaji picha.']);

  // One ready search slot makes this a search campaign, and further ready slots turn on
  // displayExpansion. Two picture slots alone give 'display' without expansion. Only Google
  // campaigns receive these fields.
  const searches = ready.some((slot) => formatOf(slot)?.format === 'search');
  const network = { channel: searches ? 'search' : 'display', displayExpansion: searches && ready.length > 1 };
  const budget = { amount, currency: BASE_CURRENCY, type: budgetType };
  const campaign = draftCampaign(context, {
    adAccountId,
    name,
    objective,
    budget,
    ...(platform === 'google' && network),
  });
  const adSet = draftAdSet(context, campaign, { name, targeting: { geoLocations, geoSpec } });
  for (const slot of ready) {
    const creative = { ...slotWords(omni, slot), mediaIds: slot.mediaId ? [slot.mediaId] : [] };
    draftAd(context, adSet, { name: slot.placement, creative });
  }
  return campaign;
}

/** A campaign that was made but not launched, as while it waits for a client, is kept for the next try. */
function approveChannel(context: AdsContext, omni: OmniRecord, channel: Channel): Channel {
  const amount = channelBudget(omni, channel);
  // A text amount is the reason why the channel takes no part. Approved channels are returned
  // untouched, so approving again retries only the others.
  if (typeof amount === 'string' || channel.status === 'approved') return channel;
  const campaign =
    campaigns.find(context, channel.campaignId) ?? tryStep(context, () => makeCampaign(context, omni, channel, amount));
  if (campaign instanceof Refusal) return { ...channel, status: 'failed', reason: campaign.message };

  // Both outcomes keep campaignId; without it the next approval would make a second campaign.
  const launch = tryStep(context, () => launchCampaign(context, campaign));
  const { campaignId } = campaign;
  return launch instanceof Refusal
    ? { ...channel, campaignId, status: 'failed', reason: launch.message }
    : { ...channel, campaignId, status: 'approved', reason: undefined };
}

export function approveOmni(context: AdsContext, omni: OmniRecord) {
  const channels = omni.channels.map((channel) => approveChannel(context, omni, channel));
  const has = (wanted: Channel['status']) => channels.some(({ status }) => status === wanted);
  // One approved and one failed channel give 'partial'; approved channels beside skipped ones give
  // 'approved'; with none approved the record stays 'draft'.
  const reached = has('failed') ? 'partial' : 'approved';
  omnis.update(context, omni.omniId, { channels, status: has('approved') ? reached : 'draft' });
  return channels.map(({ platform, status }) => ({ platform, ok: status === 'approved', dryRun: isDryRun() }));
}
