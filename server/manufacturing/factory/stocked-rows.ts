/*
 * Decides which typed rows move stock, and refuses rows whose quantities could not be booked.
 */
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import type { ItemRow } from '#contract/manufacturing/action.ts';
import { MAX_AMOUNT } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { items } from '#server/stock/items.ts';

export function stockedItemOf(context: TenantContext, { inventoryItemId }: ItemRow): Item | undefined {
  const item = items.find(context, inventoryItemId);
  return item && holdsStock(item) ? item : undefined;
}

/** A row may go without a quantity, unless it moves stock. */
export function requireQuantities(rows: ItemRow[]): void {
  if (rows.length === 0) refuse(400, 'items_required', ['Add at least one item.', 'Ongeza angalau bidhaa moja.']);
  // Without a quantity a row is wrong only if it names an inventory item. A typed quantity may be
  // anything from 0 to MAX_AMOUNT, both included, and the first row outside that is named in the
  // refusal.
  const wrong = rows.find(({ qty, inventoryItemId }) => (qty === null ? inventoryItemId : qty < 0 || qty > MAX_AMOUNT));
  if (wrong) refuse(400, 'invalid_quantity', [`Enter a quantity for ${wrong.name}.`, `Weka idadi ya ${wrong.name}.`]);
}
