/*
 * Judges stock by branch: balances are merged first, then graded, and the grade decides which of
 * them need advice on restocking. The functions are pure and return new rows, or the given ones
 * where nothing needs merging.
 */
import { roundQuantity, type StockBalance } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';

const LOW_WITHOUT_LEVEL = 5;

/** What a branch holds of an item, in all of its shops and warehouses. */
export function branchBalances(balances: readonly StockBalance[]): StockBalance[] {
  return [...Map.groupBy(balances, ({ branchId, itemId }) => `${branchId} ${itemId}`).values()].flatMap((places) => {
    const [first] = places;
    // A single place keeps the flag it came with. Only merged rows have it worked out anew.
    if (!first || places.length === 1) return places;
    const quantityOnHand = roundQuantity(sumBy(places, (place) => place.quantityOnHand));
    const isBelowReorderLevel = Boolean(first.reorderLevel) && quantityOnHand <= (first.reorderLevel ?? 0);
    // All other fields, the inventory value among them, are those of the first place and not sums.
    return { ...first, quantityOnHand, isBelowReorderLevel };
  });
}

export function healthOf({ quantityOnHand, reorderLevel, isBelowReorderLevel }: StockBalance): 'out' | 'low' | 'good' {
  // Zero and negative stock is out, whatever the level. With no level set, 5 is low and 6 is good.
  if (quantityOnHand <= 0) return 'out';
  return isBelowReorderLevel || (!reorderLevel && quantityOnHand <= LOW_WITHOUT_LEVEL) ? 'low' : 'good';
}

/** Restocking aims at twice the reorder level: 3 on hand with a level of 10 asks for 17. */
export function recommendedAction({ quantityOnHand, reorderLevel, unitOfMeasure }: StockBalance): string {
  const withUnit = (quantity: number) => `${formatQuantity(quantity)} ${unitOfMeasure || lang('units', 'pcs')}`;
  // A level of 0 counts as none. With 25 on hand and a level of 10, 20 less 25 is negative, so 0
  // is asked for.
  if (reorderLevel)
    return lang('Replenish ', 'Ongeza ') + withUnit(Math.max(roundQuantity(2 * reorderLevel - quantityOnHand), 0));
  return lang(
    `Set reorder level · only ${withUnit(quantityOnHand)} left`,
    `Weka kiwango cha kuagiza · zimebaki ${withUnit(quantityOnHand)} tu`,
  );
}
