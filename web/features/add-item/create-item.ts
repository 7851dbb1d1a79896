/*
 * Posts a new inventory item in the acting user's name and returns the item as the server answered
 * it.
 */
import type { Item, NewItem } from '#contract/inventory/item.ts';
import { itemFrom } from '#contract/inventory/served-records.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';

export async function createItem(item: NewItem): Promise<Result<Item>> {
  const body = { ...item, createdByUserId: actingUserId() };
  const result = await companyData.call('POST /inventory/items', { body });
  // The reply may wrap the item in `item` or be the item itself.
  return mapResult(result, (reply) => itemFrom(reply.item ?? reply));
}
