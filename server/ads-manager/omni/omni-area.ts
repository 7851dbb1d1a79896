/*
 * Serves the routes for omnichannel drafts, from the first brief to approval. Handlers that work
 * on one draft load it through the scope check first, and those that edit it then refuse if a
 * campaign has already been made from it, before anything is logged or saved. Drafting, judging
 * and approving are left to omni-drafts and omni-approval.
 */
import * as v from 'valibot';
import { longText, optionalLongText, shortText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { logActivity } from '../activity-log.ts';
import { adsMedia } from '../media/media-library.ts';
import { campaigns } from '../records.ts';
import { type AdsContext, getInScope, inScope, onlyScope, refuseAds, scopedBody } from '../scope.ts';
import { approveOmni } from './omni-approval.ts';
import {
  type Channel,
  describeChannel,
  draftOmni,
  formatOf,
  judgeSlot,
  omniBrief,
  omnis,
  slotWords,
} from './omni-drafts.ts';

type OmniContext = AdsContext & { params: { omniId: string; slotKey?: string } };

/**
 * Leaving a list out differs from sending an empty one. Without platforms, draftOmni takes those
 * of the usable accounts, and without formats it takes every format; an empty list selects none.
 */
const choices = v.optional(v.array(shortText));
const createBody = scopedBody({
  ...omniBrief.entries,
  language: shortText,
  platforms: choices,
  formats: choices,
  mediaIds: choices,
  accountsByPlatform: v.optional(v.record(v.string(), shortText)),
  copyText: optionalLongText,
});
const slotBody = scopedBody({ mediaId: shortText, headline: shortText, primaryText: longText });

const named = (context: OmniContext) => getInScope(context, omnis, context.params.omniId);

function namedSlot(context: OmniContext) {
  // The slot is the very object held in omni.formatSlots, which the slot PATCH relies on when it
  // swaps it.
  const omni = named(context);
  return {
    omni,
    slot: omni.formatSlots.find(({ slotKey }) => slotKey === context.params.slotKey) ?? refuseAsMissing('format'),
  };
}

/** A change would not reach a campaign that exists already. */
function requireUnmade(context: AdsContext, channels: Channel[]): void {
  // Looks for the campaign itself, not just its id, so a draft whose campaign was deleted can be
  // edited again.
  if (!channels.some(({ campaignId }) => campaigns.find(context, campaignId))) return;
  refuseAds(422, 'ads_omni_approved', [
    'This has become a campaign: change it under Campaigns.',
    'Hii imeshakuwa kampeni: ibadilishe kwenye Kampeni.',
  ]);
}

export const adsOmniArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/omni', (context) => ({ campaigns: inScope(context, omnis.list(context)).toReversed() })),
    serve('POST /ads-manager/omni', { body: createBody }, (context) => draftOmni(context, context.body)),

    serve('PATCH /ads-manager/omni/:omniId', { body: scopedBody(omniBrief.entries) }, (context) => {
      // clientId is taken out so that an edit cannot move the draft to another client.
      const { clientId: _chosen, ...brief } = context.body;
      const omni = named(context);
      requireUnmade(context, omni.channels);
      logActivity(context, 'Omnichannel draft edited', omni);
      return omnis.update(context, omni.omniId, brief);
    }),

    serve('GET /ads-manager/omni/:omniId/detail', (context) => {
      const omni = named(context);
      return { omni, channels: omni.channels.map((channel) => describeChannel(omni, channel)) };
    }),

    serve('POST /ads-manager/omni/:omniId/approve-all', onlyScope, (context) => ({
      results: approveOmni(context, named(context)),
    })),

    serve('PATCH /ads-manager/omni/:omniId/slots/:slotKey', { body: slotBody }, (context) => {
      const { omni, slot } = namedSlot(context);
      const { mediaId, headline, primaryText } = context.body;
      // Only channels of the slot's own platform count: a campaign made on meta does not stop a
      // correction to a google slot.
      requireUnmade(
        context,
        omni.channels.filter(({ platform }) => platform === slot.platform),
      );
      // With no mediaId the slot loses its old picture, and the judgement below is made without
      // one.
      const media = mediaId ? getInScope(context, adsMedia, mediaId) : undefined;
      // judgeSlot is spread last so that the fresh status and note replace the old ones. It
      // returns a note even when that is undefined, which clears an earlier warning.
      const corrected = {
        ...slot,
        headline,
        primaryText,
        mediaId: media?.mediaId,
        ...judgeSlot(slot.platform, formatOf(slot), media),
      };
      logActivity(context, 'Omnichannel format corrected', omni);
      // The whole list is written back with one entry changed, found by identity and not by
      // slotKey, since another platform's slot could have the same key.
      return omnis.update(context, omni.omniId, {
        formatSlots: omni.formatSlots.map((other) => (other === slot ? corrected : other)),
      });
    }),

    serve('GET /ads-manager/omni/:omniId/slots/:slotKey/previews', (context) => {
      const { omni, slot } = namedSlot(context);
      const frame = formatOf(slot)?.format === 'story' ? ('story' as const) : ('feed' as const);
      return {
        previews: [{ name: `${slot.placement} (sandbox)`, frame, mediaId: slot.mediaId, ...slotWords(omni, slot) }],
      };
    }),
  ],
});
