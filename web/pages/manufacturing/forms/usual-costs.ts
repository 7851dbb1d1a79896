import { lang } from '#core/language.ts';

const FACTORY_COSTS: Record<string, string> = {
  Electricity: 'Umeme',
  Water: 'Maji',
  'Gas and charcoal': 'Gesi na mkaa',
  'Casual labour': 'Vibarua',
  Transport: 'Usafiri',
  Repairs: 'Matengenezo',
  Packaging: 'Vifungashio',
  Rent: 'Kodi ya pango',
};

const QUARRY_COSTS: Record<string, string> = {
  Explosives: 'Vilipuzi',
  Drilling: 'Uchimbaji',
  'Spare parts': 'Vipuri',
  Repairs: 'Matengenezo',
  Electricity: 'Umeme',
  'Casual labour': 'Vibarua',
};

const offered = (costs: Record<string, string>) =>
  Object.entries(costs).map(([english, swahili]) => lang(english, swahili));

export const factoryCosts = () => offered(FACTORY_COSTS);
export const quarryCosts = () => offered(QUARRY_COSTS);

const pairs = Object.entries({ ...FACTORY_COSTS, ...QUARRY_COSTS });

/** A usual kind of cost in the reader's language, whichever it was recorded in. Any other text stays as it was typed. */
export function costName(recorded: string): string {
  const pair = pairs.find((names) => names.includes(recorded));
  return pair ? lang(...pair) : recorded;
}
