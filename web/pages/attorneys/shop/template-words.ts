/*
 * Chooses the words shown for document templates and their questions: English from the template
 * itself, Swahili from lookups beside it.
 */
import type { DocTemplate, InterviewField } from '#contract/attorneys/shop/shop.ts';
import { swahiliDocument } from '#contract/attorneys/shop/swahili-documents.ts';
import { lang } from '#core/language.ts';
import { shownName, titleCaseEnum } from '../labels/human-label.ts';

const SWAHILI_QUESTIONS: Partial<Record<string, string>> = {
  partyName: 'Jina la mhusika',
  otherParty: 'Jina la upande wa pili',
  details: 'Maelezo',
  amount: 'Kiasi (TSh)',
};

/**
 * The default takes over when a lookup answers undefined, so text without a translation appears in
 * English.
 */
const inEither = (english: string, swahili = english) => lang(english, swahili);

export const docTemplateTitle = (template: DocTemplate) =>
  inEither(shownName(template.title), swahiliDocument(template)?.title);

export const docTemplateDescription = (template: DocTemplate) =>
  inEither(shownName(template.description), swahiliDocument(template)?.description);

/**
 * A question without a shown label gets its English from the key. Swahili goes by key alone:
 * 'amount' gives 'Kiasi (TSh)' whatever the label says.
 */
export const questionLabel = ({ key, label }: InterviewField) =>
  inEither(shownName(label) || titleCaseEnum(key), SWAHILI_QUESTIONS[key]);

export const disclaimerText = () =>
  lang(
    'I understand that this document is a draft made from my answers, and is not legal advice.',
    'Naelewa kuwa waraka huu ni rasimu iliyotokana na majibu yangu, na si ushauri wa kisheria.',
  );
