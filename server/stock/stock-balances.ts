import type { Item } from '#contract/inventory/item.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { BASE_CURRENCY, currencyCode, fromMinorUnits, roundMoney } from '#contract/money.ts';
import { inView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { items } from './items.ts';
import { isOpenPlace } from './places.ts';
import { carriedValue, holdings, type HoldingRecord } from './stock-records.ts';

/** What the member may see of the stock: in the branch asked for, else in the active one, else everywhere. */
export function holdingsInView(context: MemberContext, branchId?: string, itemId?: string): HoldingRecord[] {
  return inView(context, holdings.list(context, { itemId }), branchId).filter((place) => isOpenPlace(context, place));
}

/** So that a value in dollars is worth what the Inventory account holds for it, whatever the dollar costs today. */
function bookRate(holding: HoldingRecord, inventoryValue: number): number | undefined {
  if (inventoryValue) return fromMinorUnits(carriedValue(holding)) / inventoryValue;
  return holding.bookCost / holding.cost || undefined;
}

/** Finer than money, so that many times a unit's cost is still what the books hold for them. */
export const roundUnitCost = (cost: number) => Number(cost.toFixed(4));

function toBalance(holding: HoldingRecord, item: Item): StockBalance {
  const { branchId, warehouseId, quantity, cost, lastCountId } = holding;
  const inventoryValue = roundMoney(quantity * cost);
  return {
    itemId: item.itemId,
    itemName: item.name,
    sku: item.sku,
    unitOfMeasure: item.unitOfMeasure,
    branchId,
    warehouseId,
    quantityOnHand: quantity,
    averageUnitCost: roundUnitCost(cost),
    currencyCode: item.currencyCode,
    inventoryValue,
    exchangeRate: currencyCode(item.currencyCode) === BASE_CURRENCY ? undefined : bookRate(holding, inventoryValue),
    reorderLevel: item.reorderLevel || null,
    isBelowReorderLevel: item.reorderLevel > 0 && quantity <= item.reorderLevel,
    lastCountId: lastCountId ?? null,
  };
}

export function stockBalances(context: MemberContext, branchId?: string): StockBalance[] {
  const held = Map.groupBy(holdingsInView(context, branchId), (holding) => holding.itemId);
  return items
    .list(context)
    .flatMap((item) => (held.get(item.itemId) ?? []).map((holding) => toBalance(holding, item)));
}
