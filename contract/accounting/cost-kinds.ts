import type { Words } from '../wording.ts';

/** What work or an expense was for, as other modules store it on their lines. */
export const COST_KINDS = {
  labour: ['Labour', 'Vibarua'],
  'land prep': ['Land prep', 'Kuandaa shamba'],
  plant: ['Planting', 'Kupanda'],
  planting: ['Planting', 'Kupanda'],
  fertilizer: ['Fertilizer', 'Mbolea'],
  herbicide: ['Herbicide', 'Dawa ya magugu'],
  pesticide: ['Pesticide', 'Dawa ya wadudu'],
  irrigation: ['Irrigation', 'Umwagiliaji'],
  scouting: ['Scouting', 'Ukaguzi wa shamba'],
  pruning: ['Pruning', 'Kupogoa'],
  spraying: ['Spraying', 'Kupulizia dawa'],
  harvest: ['Harvest', 'Mavuno'],
  transport: ['Transport', 'Usafiri'],
  inputs: ['Inputs', 'Pembejeo'],
  fuel: ['Fuel', 'Mafuta'],
  equipment: ['Equipment', 'Vifaa'],
  repairs: ['Repairs', 'Matengenezo'],
  'land rent': ['Land rent', 'Kodi ya ardhi'],
  storage: ['Storage', 'Uhifadhi'],
  workshop: ['Workshop', 'Gereji'],
  other: ['Other', 'Nyingine'],
} satisfies Record<string, Words>;
