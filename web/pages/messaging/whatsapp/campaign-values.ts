/*
 * Defines what the campaign form holds and turns it into the fields that are saved. startingFrom
 * gives the template-dependent part a blank start, and waCollectCampaign checks the values in
 * turn, returning the first problem as text or the finished request.
 */
import type { WhatsAppCampaignFields } from '#contract/messaging/whatsapp-campaign-requests.ts';
import { needsMedia, type TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import type { HeaderMedia } from '#features/whatsapp/header-media.tsx';
import { templateFields } from '#features/whatsapp/sending.ts';

export interface CampaignValues {
  name: string;
  phoneNumberId: string;
  template: TemplateShape | null;
  media: HeaderMedia | null;
  headerText: string;
  bodyParams: string[];
  groupKeys: string[];
  requireOptIn: boolean;
  sendWindowStartHour: number;
  sendWindowEndHour: number;
  /**
   * Null means that the user set no limit.
   */
  dailyLimit: number | null;
}

/** What was typed for one template means nothing to another. */
export function startingFrom(template: TemplateShape | null) {
  // A template with three body variables gives three empty strings; null gives an empty list and
  // so clears everything.
  return {
    template,
    media: null,
    headerText: '',
    bodyParams: Array.from({ length: template?.bodyVariables ?? 0 }, () => ''),
  };
}

/** The campaign as it is saved, or what is missing from it. */
export function waCollectCampaign(values: CampaignValues): WhatsAppCampaignFields | string {
  // The names taken out here need checking or reshaping first; the rest, such as the groups and
  // hours, pass through as typed.
  const { template, media, name, headerText, dailyLimit, ...asTyped } = values;
  const bodyParams = values.bodyParams.map((value) => value.trim());
  if (!template) return lang('Pick an approved template', 'Chagua kiolezo kilichoidhinishwa');
  if (!name.trim()) return lang('Give the campaign a name', 'Ipe kampeni jina');
  if (values.groupKeys.length === 0) return lang('Choose at least one audience group', 'Chagua angalau kundi moja');
  if (needsMedia(template.headerFormat) && !media)
    return lang(
      `This template needs a ${template.headerFormat.toLowerCase()} attached`,
      'Kiolezo hiki kinahitaji faili liambatishwe',
    );
  // Adding 1 turns "not found" into 0 and a position into the number shown to the user: "Asha"
  // followed by a blank gives 2, so {{2}} is asked for.
  const blank = bodyParams.indexOf('') + 1;
  if (blank > 0) return lang(`Fill in message {{${blank}}}`, `Jaza ujumbe {{${blank}}}`);

  // The trimmed bodyParams must follow asTyped, which still contains the untrimmed ones. A blank
  // header text and a limit of null or 0 become undefined.
  return {
    ...asTyped,
    ...templateFields(template, media),
    name: name.trim(),
    bodyParams,
    headerText: headerText.trim() || undefined,
    dailyLimitOverride: dailyLimit || undefined,
    requestedByUserId: actingUserId(),
  };
}
