import { createResource } from '#core/resource.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { adsData, perClient } from '../ads-data.ts';

export const audiences = perClient(() => adsData.list('GET /ads-manager/audiences', 'audiences?'));
export const audienceCatalogue = createResource(() => adsData.call('GET /ads-manager/audiences/catalog'));

export const stages = vocabulary({
  cold: ['Cold', 'Baridi', 'info'],
  warm: ['Warm', 'Vuguvugu', 'warning'],
  hot: ['Hot', 'Moto', 'danger'],
});
