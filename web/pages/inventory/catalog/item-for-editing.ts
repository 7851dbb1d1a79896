import type { Item } from '#contract/inventory/item.ts';
import { itemFrom } from '#contract/inventory/served-records.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { inventoryData } from './inventory-data.ts';

/**
 * The item as the server now holds it. An edit sends every field, so the list's copy would undo what a colleague has
 * changed since; it serves only while no server answers.
 */
export async function itemForEditing(listed: Item, failed: string): Promise<Item | undefined> {
  const params = { itemId: listed.itemId };
  const current = await inventoryData.call('GET /inventory/items/:itemId', { params, bare: true });
  if (current.ok) return itemFrom(current.data);
  if (isNetworkFailure(current)) return listed;
  toast(failed, 'error');
  return undefined;
}
