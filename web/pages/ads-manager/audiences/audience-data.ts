/*
 * Holds the audience data shared by the audience screens: the audiences per client, the catalogue
 * of types that can be built, and the bilingual words for stages and kinds. Catalogue entries are
 * turned into form options by joining them with Swahili texts kept here.
 */
import type { AudienceType } from '#contract/ads-manager/audience.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { createResource } from '#core/requests/resource.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { adsData, perClient } from '../ads-data.ts';

export const audiences = perClient(() => adsData.list('GET /ads-manager/audiences', 'audiences?'));
/**
 * One resource for everyone, unlike the audiences, which are kept per client.
 */
export const audienceCatalogue = createResource(() => adsData.call('GET /ads-manager/audiences/catalog'));

export const stages = vocabulary({
  cold: ['Cold', 'Baridi', 'info'],
  warm: ['Warm', 'Vuguvugu', 'warning'],
  hot: ['Hot', 'Moto', 'danger'],
});

const kinds = vocabulary({
  custom_crm: ['Customer list', 'Orodha ya wateja'],
  custom_pixel: ['Website visitors', 'Waliotembelea tovuti'],
  custom_engagement: ['Engagement', 'Mwitikio'],
  custom_video: ['Video viewers', 'Waliotazama video'],
  lookalike: ['Lookalike', 'Inayofanana'],
  saved_interest: ['Interests', 'Mapendeleo'],
  exclusion: ['Exclusion', 'Wasiohusika'],
});

export const kindLabel = (kind: string) => inWords(kinds.label(kind));

/** The catalogue comes in English only. */
const SWAHILI_TYPES = new Map([
  ['customer_list', ['Orodha ya wateja', 'Namba za simu na barua pepe ulizo nazo tayari.']],
  ['website', ['Waliotembelea tovuti', 'Watu waliofungua tovuti yako.']],
  ['exclusion', ['Watu wa kuacha nje', 'Waliofika kwenye ukurasa kama wa shukrani.']],
  ['page', ['Ukurasa wa Facebook', 'Watu walioitikia ukurasa wako.']],
  ['instagram', ['Akaunti ya Instagram', 'Watu walioitikia wasifu au machapisho yako.']],
  ['video', ['Waliotazama video', 'Watu waliotazama video zako.']],
  ['lookalike', ['Wanaofanana', 'Watu wapya wanaofanana na hadhira yako.']],
]);

export function typeOption({ type, label, hint }: AudienceType) {
  // The defaults apply when a type has no entry in the map, so a new catalogue type still appears,
  // with its English text in both languages.
  const [name = label, line = hint] = SWAHILI_TYPES.get(type) ?? [];
  // Without a hint in the catalogue there is no second line, even if the map has a Swahili one.
  return { value: type, label: lang(label, name), sub: hint && lang(hint, line ?? hint) };
}
