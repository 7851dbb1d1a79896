import type { DocTemplate, InterviewField } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { shownName, titleCaseEnum } from '../labels/human-label.ts';

const SWAHILI_DOCUMENTS: Partial<Record<string, [title: string, description: string]>> = {
  'tenancy-agreement': ['Mkataba wa upangaji', 'Kwa kupangisha nyumba, fremu au ofisi.'],
  'demand-letter': ['Barua ya madai', 'Dai deni lako rasmi kabla ya kwenda mahakamani.'],
  'power-of-attorney': ['Hati ya uwakilishi', 'Mruhusu mtu atende kwa niaba yako.'],
};

const SWAHILI_QUESTIONS: Partial<Record<string, string>> = {
  partyName: 'Jina la mhusika',
  otherParty: 'Jina la upande wa pili',
  details: 'Maelezo',
  amount: 'Kiasi (TSh)',
};

/** A Kenyan or Rwandan variant reads as its base document. */
const swahiliOf = ({ slug = '' }: DocTemplate) => SWAHILI_DOCUMENTS[slug.replace(/^(ke|rw)-/, '')];

const inEither = (english: string, swahili = english) => lang(english, swahili);

export const docTemplateTitle = (template: DocTemplate) =>
  inEither(shownName(template.title), swahiliOf(template)?.[0]);

export const docTemplateDescription = (template: DocTemplate) =>
  inEither(shownName(template.description), swahiliOf(template)?.[1]);

export const questionLabel = ({ key, label }: InterviewField) =>
  inEither(shownName(label) || titleCaseEnum(key), SWAHILI_QUESTIONS[key]);

export const disclaimerText = () =>
  lang(
    'I understand that this document is a draft made from my answers, and is not legal advice.',
    'Naelewa kuwa waraka huu ni rasimu iliyotokana na majibu yangu, na si ushauri wa kisheria.',
  );
