import { isUnitOn, type Phase, phasesOf } from '#contract/manufacturing/coffee/chain.ts';
import { lang } from '#core/language.ts';
import { type CoffeeTab, PHASE_NAMES, tabWords } from './chain-words.ts';
import { settings } from './works.ts';

/** The one or two phases that the scope has narrowed a tab to; none while the tab keeps its own name. */
export function narrowedPhases(tab: CoffeeTab): Phase[] {
  const all = phasesOf(tab);
  const on = all.filter((phase) => isUnitOn(settings(), phase));
  return on.length <= 2 && on.length < all.length ? on : [];
}

export function tabName(tab: CoffeeTab): string {
  return (
    narrowedPhases(tab)
      .map((phase) => lang(...PHASE_NAMES[phase]))
      .join(' & ') || lang(...tabWords(tab))
  );
}
