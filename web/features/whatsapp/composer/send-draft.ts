import { normalizePhone } from '#contract/phone-number.ts';
import type { TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { messagingData } from '#features/messaging-data.ts';
import { sendingToText, sendWhatsAppMessage, templateFields } from '../sending.ts';
import { filledComponents, type MessageDraft, valuesOfKind } from './template-blanks.ts';

export interface WhatsAppDraft extends MessageDraft {
  phoneNumberId: string;
  phone: string;
  /** Of the person picked in the search, for the first blank. */
  firstName: string;
  groupKeys: string[];
  requireOptIn: boolean;
}

/** The campaign that an earlier try has stored: another one goes on with it. */
export interface StoredCampaign {
  campaignId?: string;
}

async function sendToGroups(draft: WhatsAppDraft, template: TemplateShape, stored: StoredCampaign) {
  const { phoneNumberId, groupKeys, requireOptIn, blanks, media } = draft;
  const saved = await messagingData.call('POST /whatsapp/campaigns', {
    body: {
      campaignId: stored.campaignId,
      name: template.name,
      phoneNumberId,
      ...templateFields(template, media),
      bodyParams: valuesOfKind(template, blanks, 'body'),
      headerText: valuesOfKind(template, blanks, 'header')[0],
      groupKeys,
      requireOptIn,
      sendWindowStartHour: 9,
      sendWindowEndHour: 18,
      requestedByUserId: actingUserId(),
    },
  });
  if (!saved.ok) return saved;
  stored.campaignId = saved.data.campaignId;
  return mapResult(
    await messagingData.call('POST /whatsapp/campaigns/:campaignId/execute', { params: saved.data }),
    sendingToText,
  );
}

async function sendToOne({ phoneNumberId, phone, mode, text, template, blanks, media }: WhatsAppDraft) {
  const addressed = { to: normalizePhone(phone), phoneNumberId };
  const sent = await sendWhatsAppMessage(
    mode === 'template' && template
      ? {
          ...addressed,
          type: 'template',
          templateName: template.name,
          templateLanguage: template.language,
          templateComponents: filledComponents(template, blanks, media),
        }
      : { ...addressed, type: 'text', text: text.trim() },
  );
  return mapResult(sent, () => lang('WhatsApp message sent', 'Ujumbe wa WhatsApp umetumwa'));
}

/** Groups get a campaign, one number a single message. A success holds the words that tell of it. */
export async function sendDraft(draft: WhatsAppDraft, stored: StoredCampaign) {
  const result = await (draft.audience === 'groups' && draft.template
    ? sendToGroups(draft, draft.template, stored)
    : sendToOne(draft));
  return result.ok ? result : failureText(result, lang('Could not send', 'Imeshindwa kutuma'));
}
