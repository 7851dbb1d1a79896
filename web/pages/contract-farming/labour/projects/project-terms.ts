/*
 * Holds the wording for projects: field labels, status names with their tones, and the stages of a
 * season's work, in English and Swahili. The status lists are keyed by stored value, each giving
 * two labels and a tone. The stages become a list of value and label pairs in the order written
 * here, and stageLabel searches that list to turn a stored value back into text.
 */
import { word } from '#ui/common-words.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const PROJECT_WORDS = {
  season: word('Season', 'Msimu'),
  crop: word('Crop', 'Zao'),
  stage: word('Stage', 'Hatua'),
  budget: word('Budget', 'Bajeti'),
  start: word('Planned start', 'Kuanza'),
  end: word('Planned end', 'Kumaliza'),
  latitude: word('Latitude', 'Latitudo'),
  longitude: word('Longitude', 'Longitudo'),
  invalidPoint: word(
    'GPS coordinates look invalid. Use latitude, longitude.',
    'Viwianishi vya GPS si sahihi. Tumia latitudo, longitudo.',
  ),
};

export const projectStatuses = vocabulary({
  draft: ['Draft', 'Rasimu', 'neutral'],
  active: ['Active', 'Unaendelea', 'info'],
  on_hold: ['On hold', 'Umesimama', 'warning'],
  completed: ['Completed', 'Umekamilika', 'success'],
  cancelled: ['Cancelled', 'Umeghairiwa', 'neutral'],
});

export const taskStatuses = vocabulary({
  pending: ['Pending', 'Inasubiri', 'neutral'],
  in_progress: ['In progress', 'Inaendelea', 'info'],
  done: ['Done', 'Imekamilika', 'success'],
});

/** Each label carries both languages, since it is stored in the title of an event. */
export const STAGES = Object.entries({
  land_prep: 'Land prep · Kulima',
  planting: 'Planting · Kupanda',
  germination: 'Germination · Kuota',
  fertilizer: 'Fertilizer · Mbolea',
  herbicide: 'Herbicide · Dawa za magugu',
  weeding: 'Weeding · Kupalilia',
  pesticide: 'Pesticide · Dawa za wadudu',
  fungicide: 'Fungicide · Dawa za kuvu',
  irrigation: 'Irrigation · Kumwagilia',
  pruning: 'Pruning · Kupogoa',
  scouting: 'Scouting · Ukaguzi',
  thinning: 'Thinning · Kupunguza',
  top_dress: 'Top dress · Mbolea ya juu',
  flowering: 'Flowering · Kutoa maua',
  pod_set: 'Pod set · Kuanza mbegu',
  maturation: 'Maturation · Kukomaa',
  harvest: 'Harvest · Mavuno',
  post_harvest: 'Post-harvest · Baada ya mavuno',
  storage: 'Storage · Kuhifadhi',
  sale: 'Sale · Mauzo',
  other: 'Other · Nyingine',
}).map(([value, label]) => ({ value, label }));

/**
 * A value that is not in the list comes back unchanged, so 'planting' gives 'Planting · Kupanda'
 * while 'ploughing' stays 'ploughing'. A missing stage gives an empty string, so callers can print
 * the result without a check.
 */
export const stageLabel = (stage = '') => STAGES.find(({ value }) => value === stage)?.label ?? stage;
