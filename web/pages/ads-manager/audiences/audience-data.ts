import { inWords } from '#contract/wording.ts';
import { createResource } from '#core/requests/resource.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { adsData, perClient } from '../ads-data.ts';

export const audiences = perClient(() => adsData.list('GET /ads-manager/audiences', 'audiences?'));
export const audienceCatalogue = createResource(() => adsData.call('GET /ads-manager/audiences/catalog'));

export const stages = vocabulary({
  cold: ['Cold', 'Baridi', 'info'],
  warm: ['Warm', 'Vuguvugu', 'warning'],
  hot: ['Hot', 'Moto', 'danger'],
});

const kinds = vocabulary({
  custom_crm: ['Customer list', 'Orodha ya wateja'],
  custom_pixel: ['Website visitors', 'Wageni wa tovuti'],
  custom_engagement: ['Engagement', 'Mwitikio'],
  custom_video: ['Video viewers', 'Watazamaji wa video'],
  lookalike: ['Lookalike', 'Inayofanana'],
  saved_interest: ['Interests', 'Mapendeleo'],
  exclusion: ['Exclusion', 'Wasiohusika'],
});

export const kindLabel = (kind: string) => inWords(kinds.label(kind));
