/*
 * Keeps the WhatsApp templates of the sandbox and checks or renders one with given values. The
 * list mixes hand-written samples with one utility template for each entry of
 * WA_REQUIRED_TEMPLATES. templateProblem returns the first obstacle as an English and Swahili
 * pair, or undefined if there is none, and templateText builds the readable message. Both read a
 * template through describeTemplate, so they agree on its header, body and variables. templateText
 * checks nothing itself, so a caller that needs a complete message has to ask templateProblem
 * first.
 */
import {
  describeTemplate,
  fillPlaceholders,
  needsMedia,
  type TemplateComponent,
  type WhatsAppTemplate,
} from '#contract/social-media/whatsapp-template.ts';
import { WA_REQUIRED_TEMPLATES } from '#contract/social-media/whatsapp.ts';
import type { Words } from '#contract/wording.ts';

/**
 * Sets the status to APPROVED for whatever it builds. The loyalty_club entry spreads the result
 * and overrides the status afterwards, which gives the list one template that templateProblem
 * refuses.
 */
function approved(
  name: string,
  category: string,
  language: string,
  ...components: TemplateComponent[]
): WhatsAppTemplate {
  return { name, status: 'APPROVED', category, language, components };
}

const body = (text: string) => ({ type: 'BODY', text });
const STOP_FOOTER = { type: 'FOOTER', text: 'Reply STOP to opt out' };

/** What every sandbox number holds: one template of each kind, and those that the system itself sends. */
export const sandboxTemplates: WhatsAppTemplate[] = [
  approved('weekly_offer', 'MARKETING', 'en', body('Hello {{1}}, our offer this week is {{2}}. Karibu!'), STOP_FOOTER, {
    type: 'BUTTONS',
    buttons: [
      { type: 'QUICK_REPLY', text: 'I am interested' },
      { type: 'QUICK_REPLY', text: 'Call me' },
    ],
  }),
  approved(
    'bidhaa_mpya',
    'MARKETING',
    'sw',
    { type: 'HEADER', format: 'IMAGE' },
    body('Habari {{1}}, tumeleta {{2}}. Karibu dukani!'),
    STOP_FOOTER,
  ),
  approved(
    'product_video',
    'MARKETING',
    'en',
    { type: 'HEADER', format: 'VIDEO' },
    body('Hello {{1}}, see what is new in store.'),
  ),
  approved(
    'price_list',
    'MARKETING',
    'en',
    { type: 'HEADER', format: 'DOCUMENT' },
    body('Hello {{1}}, here is our latest price list.'),
  ),
  approved('discount_code', 'MARKETING', 'en', body('Hello {{1}}, here is a discount on your next order.'), {
    type: 'BUTTONS',
    buttons: [{ type: 'COPY_CODE', text: 'Copy code' }],
  }),
  approved(
    'holiday_hours',
    'UTILITY',
    'en',
    { type: 'HEADER', format: 'TEXT', text: 'Opening hours for {{1}}' },
    body('We are open from {{1}} until {{2}}.'),
  ),
  approved('track_order', 'UTILITY', 'en', body('Hello {{1}}, order {{2}} is on its way.'), {
    type: 'BUTTONS',
    buttons: [{ type: 'URL', text: 'Track order', url: 'https://shop.example.com/track/{{1}}' }],
  }),
  approved('sign_in_code', 'AUTHENTICATION', 'en', body('Your code is {{1}}.')),
  { ...approved('loyalty_club', 'MARKETING', 'en', body('Hello {{1}}, join our loyalty club.')), status: 'PENDING' },
  ...Object.entries(WA_REQUIRED_TEMPLATES).map(([name, [[label]]]) =>
    approved(name, 'UTILITY', 'en', body(`Hello {{1}}. ${label}: {{2}}.`)),
  ),
];

/**
 * Header and body values are separate because each part numbers its placeholders from {{1}}, as
 * holiday_hours shows.
 */
export interface TemplateValues {
  header?: string | undefined;
  /**
   * In placeholder order: the first value belongs to {{1}}.
   */
  body: string[];
  mediaUrl?: string | undefined;
}

/** Why WhatsApp would refuse the template with these values. */
export function templateProblem(template: WhatsAppTemplate | undefined, values: TemplateValues): Words | undefined {
  // An undefined template fails here too, so an unknown one gets the same answer as a pending one
  // and the lines below can count on having a template.
  if (template?.status !== 'APPROVED') return ['The template is not approved.', 'Kiolezo hakijaidhinishwa.'];
  const { headerFormat, headerHasVariable, bodyVariables } = describeTemplate(template);
  if (needsMedia(headerFormat) && !values.mediaUrl) {
    // The English sentence uses the format name itself, so only the Swahili needs this table; a
    // format outside it falls back to the general word.
    const media = { IMAGE: 'picha', VIDEO: 'video', DOCUMENT: 'hati' }[headerFormat] ?? 'faili';
    return [`The template needs its ${headerFormat.toLowerCase()}.`, `Kiolezo kinahitaji ${media} yake.`];
  }
  if (headerHasVariable && !values.header)
    return ['The template needs a value for its header.', 'Kiolezo kinahitaji thamani ya kichwa chake.'];
  // Empty values do not count, and surplus ones are refused as well. With two body variables,
  // ["Asha", ""] counts as one value and is turned down, and so are three filled values.
  return values.body.filter(Boolean).length === bodyVariables
    ? undefined
    : [`The template takes ${bodyVariables} values.`, `Kiolezo kinahitaji thamani ${bodyVariables}.`];
}

export function templateText(template: WhatsAppTemplate, values: TemplateValues): string {
  const { headerText, bodyText, footerText } = describeTemplate(template);
  const parts = [
    fillPlaceholders(headerText, [values.header ?? '']),
    fillPlaceholders(bodyText, values.body),
    footerText,
  ];
  // Parts that come out empty are dropped before joining, so a template without header or footer
  // gets no stray blank lines.
  return parts.filter(Boolean).join('\n\n');
}
