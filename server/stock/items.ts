import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const items = defineCollection<Item, 'itemId'>({
  name: 'inventory-items',
  module: 'inventory',
  noun: 'item',
  idField: 'itemId',
});

/** The stocked goods behind a document's line: the item itself, a package's components, or none for a service. */
export function stockedParts(
  context: TenantContext,
  itemId: string | undefined,
  quantity: number,
): { item: Item; quantity: number }[] {
  const item = items.find(context, itemId);
  if (!item) return [];
  if (item.itemType !== 'package') return holdsStock(item) ? [{ item, quantity }] : [];
  return (item.packageComponents ?? []).flatMap((part) => stockedParts(context, part.itemId, part.quantity * quantity));
}
