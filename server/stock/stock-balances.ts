import type { Item } from '#contract/inventory/item.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { roundMoney } from '#contract/money.ts';
import { inView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { items } from './items.ts';
import { isOpenPlace } from './places.ts';
import { holdings, type HoldingRecord } from './stock-records.ts';

/** What the member may see of the stock: in the branch asked for, else in the active one, else everywhere. */
export function holdingsInView(context: MemberContext, branchId?: string, itemId?: string): HoldingRecord[] {
  return inView(context, holdings.list(context, { itemId }), branchId).filter((place) => isOpenPlace(context, place));
}

function toBalance({ branchId, warehouseId, quantity, cost, lastCountId }: HoldingRecord, item: Item): StockBalance {
  return {
    itemId: item.itemId,
    itemName: item.name,
    sku: item.sku,
    unitOfMeasure: item.unitOfMeasure,
    branchId,
    warehouseId,
    quantityOnHand: quantity,
    averageUnitCost: Number(cost.toFixed(4)),
    currencyCode: item.currencyCode,
    inventoryValue: roundMoney(quantity * cost),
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
