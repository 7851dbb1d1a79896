import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { items } from '#server/stock/items.ts';
import { isOpenPlace } from '#server/stock/places.ts';
import { recordMovement } from '#server/stock/record-movement.ts';
import { holdings, movements } from '#server/stock/stock-records.ts';

/** The ids that some package holds, leaving aside the packages that are being deleted too. */
export function packagedItemIds(context: MemberContext, leaving: string[]): Set<string> {
  const packages = items.list(context, { itemType: 'package' }).filter(({ itemId }) => !leaving.includes(itemId));
  return new Set(packages.flatMap(({ packageComponents = [] }) => packageComponents.map(({ itemId }) => itemId)));
}

/** Removes the item with its history. What it still held is written off, so that the books follow. */
export function deleteItem(context: MemberContext, itemId: string, packaged: Set<string>): void {
  const item = items.get(context, itemId);
  if (packaged.has(itemId)) refuse(409, 'item_in_package', `${item.name} is part of a package.`);

  for (const { id, branchId, warehouseId, quantity, cost, bookCost } of holdings.list(context, { itemId })) {
    const place = { branchId, warehouseId };
    if (!isOpenPlace(context, place)) refuse(403, 'location_forbidden', `${item.name} is stocked in another location.`);
    const change = { quantity: -quantity, value: -quantity * cost, bookValue: -quantity * bookCost };
    recordMovement(context, { item, place, change, movementType: 'adjustment_out', narration: 'Item deleted' });
    holdings.remove(context, id);
  }
  for (const { id } of movements.list(context, { itemId })) movements.remove(context, id);
  items.remove(context, itemId);
}
