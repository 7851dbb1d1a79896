import { capitalise } from '#contract/wording.ts';
import { type Term, vocabulary } from '#ui/vocabulary.ts';

const TERMS = {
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
} satisfies Record<string, Term>;

const terms = vocabulary<string>(TERMS);

/** What work or an expense was for. Formulas store "labour", activities "Labour", and anybody may type another. */
export const costKindLabel = (stored?: string | null) => capitalise(terms.label((stored ?? '').trim().toLowerCase()));

export const isCostKind = (category: string) => Object.hasOwn(TERMS, category.trim().toLowerCase());

/** What to store of a kind that was typed by either of its names; any other stays. */
export function storedCostKind(typed = ''): string {
  const named = Object.values(TERMS).find(([, swahili]) => swahili.toLowerCase() === typed.trim().toLowerCase());
  return named?.[0] ?? typed;
}
