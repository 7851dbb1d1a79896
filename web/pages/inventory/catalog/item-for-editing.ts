import type { Item } from '#contract/inventory/item.ts';
import { itemFrom } from '#contract/inventory/served-records.ts';
import { isNetworkFailure, mapResult, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { inventoryData } from './inventory-data.ts';

export async function readItem(itemId: string): Promise<Result<Item>> {
  const current = await inventoryData.call('GET /inventory/items/:itemId', { params: { itemId }, bare: true });
  return mapResult(current, itemFrom);
}

/**
 * The item as the server now holds it. An edit sends every field, so the list's copy would undo what a colleague has
 * changed since; it serves only while no server answers.
 */
export async function itemForEditing(listed: Item, failed: string): Promise<Item | undefined> {
  const current = await readItem(listed.itemId);
  if (current.ok) return current.data;
  if (isNetworkFailure(current)) return listed;
  toast(failed, 'error');
  return undefined;
}
