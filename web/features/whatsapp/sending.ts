/*
 * Sends WhatsApp messages and campaigns to the server and words what the user reads about them. A
 * single message goes out in one request. A campaign is first stored, then executed by its
 * `campaignId`, and may be corrected in between.
 */
import type { WhatsAppCampaignFields } from '#contract/messaging/whatsapp-campaign-requests.ts';
import type { WhatsAppMessage } from '#contract/social-media/whatsapp-requests.ts';
import type { TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { messagingData } from '#features/messaging-data.ts';
import { createStoredMessage } from '#ui/form/message-save.ts';
import type { HeaderMedia } from './header-media.tsx';

/** WhatsApp's own refusal may come with a status of 200. */
export async function sendWhatsAppMessage(body: WhatsAppMessage): Promise<Result> {
  const result = await messagingData.call('POST /social-media/whatsapp/send', { body });
  // Only an explicit `false` turns the result into a failure; a reply that says nothing of
  // `success` keeps its status.
  return result.ok && result.data.success === false ? { ...result, ok: false } : result;
}

const saveCampaign = (body: WhatsAppCampaignFields) => messagingData.call('POST /whatsapp/campaigns', { body });

/** Stores a campaign, and later corrections in the same one. */
export function createCampaignMessage() {
  // `store` and `send` come from one stored message, so a new pair is needed for each campaign.
  const { store, send } = createStoredMessage({
    create: saveCampaign,
    // A correction uses the same route as a new campaign; the `campaignId` in the body is what
    // ties it to the stored one.
    change: ({ campaignId }, campaign: WhatsAppCampaignFields) =>
      askOnce(() => saveCampaign({ ...campaign, campaignId })),
    idOf: ({ campaignId }) => campaignId,
    // Answers from the identifier alone, without a request, since `idOf` reads nothing else.
    find: (campaignId) => succeed({ campaignId }),
  });
  // Takes the `campaignId` of a stored campaign, so `store` has to succeed first.
  const execute = (params: { campaignId: string }) =>
    send(() => messagingData.call('POST /whatsapp/campaigns/:campaignId/execute', { params }));
  return { store, execute };
}

/** What a campaign says of its template. */
export function templateFields({ name, language, category, headerFormat }: TemplateShape, media: HeaderMedia | null) {
  return {
    templateName: name,
    templateLanguage: language,
    templateCategory: category,
    headerFormat,
    headerMediaUrl: media?.url,
    headerMediaFilename: media?.filename,
  };
}

export function sendingToText({ queued }: { queued: number }): string {
  return lang(`Sending to ${counted(queued, 'person', 'people')}`, `Inatuma kwa watu ${queued}`);
}

export const optInLabel = () =>
  lang('Only people who wrote to us first (opt-in)', 'Waliotuandikia kwanza pekee (ridhaa)');
