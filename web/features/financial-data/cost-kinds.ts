import { COST_KINDS } from '#contract/accounting/cost-kinds.ts';
import { capitalise } from '#contract/wording.ts';
import { vocabulary } from '#ui/vocabulary.ts';

const terms = vocabulary<string>(COST_KINDS);

/** What work or an expense was for. Formulas store "labour", activities "Labour", and anybody may type another. */
export const costKindLabel = (stored?: string | null) => capitalise(terms.label((stored ?? '').trim().toLowerCase()));

export const isCostKind = (category: string) => Object.hasOwn(COST_KINDS, category.trim().toLowerCase());

/** What to store of a kind that was typed by either of its names; any other stays. */
export function storedCostKind(typed = ''): string {
  const named = Object.values(COST_KINDS).find(([, swahili]) => swahili.toLowerCase() === typed.trim().toLowerCase());
  return named?.[0] ?? typed;
}
