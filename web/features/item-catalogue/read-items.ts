import type { Item } from '#contract/inventory/item.ts';
import { itemFrom } from '#contract/inventory/served-records.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';

export interface ItemPage {
  items: Item[];
  /** How many items match, on all pages. */
  total: number;
}

/** Without a `limit` the whole catalogue comes at once, unless the server pages it all the same. */
export async function readItemPage(
  query: { limit?: number; offset?: number; search?: string } = {},
): Promise<Result<ItemPage>> {
  return mapResult(await companyData.call('GET /inventory/items', { query }), (reply) => {
    const { data = [], items = data, total = items.length } = Array.isArray(reply) ? { items: reply } : reply;
    return { items: items.map(itemFrom), total };
  });
}
