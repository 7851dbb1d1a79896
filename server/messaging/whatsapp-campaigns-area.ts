/*
 * Lets members draft, preview and start WhatsApp campaigns and keep the list of numbers that opted
 * out. A campaign is saved as a draft and may be changed only while it is one; checking and
 * starting are left to checkCampaign and startCampaign. Campaigns in 'sending' are carried on by
 * resumeCampaigns, which the area registers as due work.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalText, requiredName, requiredText, wholeNumber } from '#contract/field-shapes.ts';
import { isReachablePhone, normalizePhone } from '#contract/phone-number.ts';
import { HEADER_FORMATS } from '#contract/social-media/whatsapp-template.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { optOut, optOuts } from './opt-outs.ts';
import { carryOn, checkCampaign, startCampaign, whatsAppCampaigns } from './whatsapp-campaigns.ts';

/**
 * A campaignId means changing that draft, and leaving it out creates a new one. The two hours are
 * checked one by one and not against each other, so a window from 22 to 6 is accepted.
 */
const campaignInput = v.object({
  campaignId: optionalText,
  name: requiredName(inBoth(['A campaign needs a name.', 'Kampeni inahitaji jina.'])),
  phoneNumberId: requiredText(inBoth(['Choose the number to send from.', 'Chagua namba itakayotuma ujumbe.'])),
  templateName: requiredText(inBoth(['Choose a template.', 'Chagua kiolezo.'])),
  templateLanguage: v.string(),
  templateCategory: v.string(),
  headerFormat: v.picklist(HEADER_FORMATS),
  bodyParams: v.array(v.string()),
  groupKeys: v.pipe(
    v.array(v.string()),
    v.nonEmpty(inBoth(['Choose at least one audience group.', 'Chagua angalau kundi moja la wapokeaji.'])),
  ),
  requireOptIn: v.boolean(),
  sendWindowStartHour: wholeNumber(0, 23),
  sendWindowEndHour: wholeNumber(0, 23),
  dailyLimitOverride: v.optional(wholeNumber(1)),
  headerMediaUrl: optionalText,
  headerMediaFilename: optionalText,
  headerText: optionalText,
});

/**
 * A field left out of the request is absent from `fields`, and an update would then keep its old
 * value. These explicit undefined values clear it: a draft saved again without its headerText
 * loses that text.
 */
const NO_EXTRAS = {
  dailyLimitOverride: undefined,
  headerMediaUrl: undefined,
  headerMediaFilename: undefined,
  headerText: undefined,
};

function saveCampaign(context: TenantContext, { campaignId, ...fields }: v.InferOutput<typeof campaignInput>) {
  // A new campaign starts with an empty queue and zero counts, whatever the request holds.
  if (!campaignId)
    return whatsAppCampaigns.insert(context, { ...fields, status: 'draft', waiting: [], queuedCount: 0, sentCount: 0 });
  // A campaign in 'sending' is refused as well, so its template and groups cannot change halfway
  // through.
  if (whatsAppCampaigns.get(context, campaignId).status !== 'draft')
    refuse(409, 'already_sent', ['This campaign has already been sent.', 'Kampeni hii imeshatumwa.']);
  // NO_EXTRAS must come first in the spread, or it would wipe the extras that were given.
  return whatsAppCampaigns.update(context, campaignId, { ...NO_EXTRAS, ...fields });
}

function resumeCampaigns(context: TenantContext): void {
  // Takes up each campaign still in 'sending', so one that is not finished in one go continues on
  // a later run.
  for (const campaign of whatsAppCampaigns.list(context, { status: 'sending' })) carryOn(context, campaign);
}

/**
 * The campaign list leaves out `waiting`, the queue kept on the campaign itself, and shows the
 * rest in reverse of the stored order.
 */
export const whatsAppCampaignsArea = defineArea({
  modules: ['messaging', 'crm'],
  dueWork: [resumeCampaigns],
  routes: [
    serve('GET /whatsapp/campaigns', (context) => ({
      campaigns: whatsAppCampaigns
        .list(context)
        .toReversed()
        .map(({ waiting: _waiting, ...campaign }) => ({
          ...campaign,
          requestedByUserId: campaign.createdByUserId ?? '',
        })),
    })),

    serve('POST /whatsapp/campaigns', { body: campaignInput }, (context) => saveCampaign(context, context.body)),

    serve(
      'POST /whatsapp/campaigns/:campaignId/preview',
      (context) => checkCampaign(context, whatsAppCampaigns.get(context, context.params.campaignId)).check,
    ),

    serve('POST /whatsapp/campaigns/:campaignId/execute', (context) => ({
      queued: startCampaign(context, whatsAppCampaigns.get(context, context.params.campaignId)),
    })),

    serve('GET /whatsapp/opt-outs', (context) => ({ optOuts: optOuts.list(context).toReversed() })),

    serve('POST /whatsapp/opt-outs', { body: v.object({ phone: v.string() }) }, (context) => {
      // The number is checked as typed, before it is normalized and stored.
      if (!isReachablePhone(context.body.phone))
        refuse(400, 'invalid_phone', ['The phone number is not valid.', 'Namba ya simu si sahihi.']);
      return optOut(context, normalizePhone(context.body.phone), 'manual');
    }),

    serve('DELETE /whatsapp/opt-outs/:phone', (context) => {
      // Opt-outs are stored under the normalized number, and sendWhatsApp looks them up that way.
      // Removal needs the same form, so that 0712… in the path finds the entry for 255712….
      optOuts.remove(context, normalizePhone(context.params.phone));
      return { ok: true };
    }),
  ],
});
