import { FACTORY_COSTS, QUARRY_COSTS, usualCost } from '#contract/manufacturing/usual-costs.ts';
import { lang } from '#core/language.ts';

export const factoryCosts = () => FACTORY_COSTS.map(([english, swahili]) => lang(english, swahili));
export const quarryCosts = () => QUARRY_COSTS.map(([english, swahili]) => lang(english, swahili));

/** A usual kind of cost in the reader's language, whichever it was recorded in. Any other text stays as it was typed. */
export function costName(recorded: string): string {
  const [english, swahili] = usualCost(recorded) ?? [recorded, recorded];
  return lang(english, swahili);
}
