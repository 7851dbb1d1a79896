/*
 * Turns a composed draft into WhatsApp requests. A draft for groups is stored as a campaign and
 * then executed; other drafts go out as one message. Either way the sender hands back the words of
 * a success inside a result, or a plain string in place of a failed one. It doesn't check for
 * empty blanks or a missing text, which is what `messageProblem` is for.
 */
import { normalizePhone } from '#contract/phone-number.ts';
import type { TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { createMessageSave } from '#ui/form/message-save.ts';
import { createCampaignMessage, sendingToText, sendWhatsAppMessage, templateFields } from '../sending.ts';
import { filledComponents, type MessageDraft, valuesOfKind } from './template-blanks.ts';

export interface WhatsAppDraft extends MessageDraft {
  phoneNumberId: string;
  phone: string;
  /** Of the person picked in the search, for the first blank. */
  firstName: string;
  groupKeys: string[];
  requireOptIn: boolean;
}

/**
 * Body values are passed in the order of their blanks, without their numbers. A header gives its
 * first value only, or undefined when it has no blank. Values of button blanks have no place here,
 * which is why `messageProblem` refuses such templates for groups.
 */
function campaignOf({ phoneNumberId, groupKeys, requireOptIn, blanks, media }: WhatsAppDraft, template: TemplateShape) {
  return {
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
  };
}

/**
 * The text form is also what a draft in template mode takes while no template is chosen. The
 * number is normalized here, so the draft can keep it as it was typed.
 */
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
export function createDraftSender() {
  // Both are made once for each sender, outside the function it returns, so that repeated sends go
  // through the same pair.
  const { store, execute } = createCampaignMessage();
  const sendOnce = createMessageSave(sendToOne);

  async function sendToGroups(draft: WhatsAppDraft, template: TemplateShape) {
    const saved = await store(campaignOf(draft, template));
    // Nothing is executed unless storing succeeded. `store` may also answer with a string, which
    // has no `ok` and is therefore tested for first.
    if (typeof saved === 'string' || !saved.ok) return saved;
    return mapResult(await execute(saved.data), sendingToText);
  }

  return async (draft: WhatsAppDraft) => {
    const { audience, template } = draft;
    const result = await (audience === 'groups' && template ? sendToGroups(draft, template) : sendOnce(draft));
    // A string from `store` is no object and passes through unchanged. Only a result whose `ok` is
    // false is put into words.
    const hasFailed = typeof result === 'object' && !result.ok;
    return hasFailed ? failureText(result, lang('Could not send', 'Imeshindwa kutuma')) : result;
  };
}
