import type { SearchRecord } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { catalog } from '../catalog/inventory-data.ts';
import { openItemDetail } from './item-detail.tsx';

export async function searchProducts(query: string): Promise<SearchRecord[]> {
  const result = await catalog.load();
  const matches = result.ok ? result.data.products.filter((item) => item._searchText.includes(query)) : [];
  return matches.slice(0, 8).map((item) => ({
    title: item.name,
    sub: item.sku,
    badge: WORDS.product(),
    open: () => openItemDetail(item),
  }));
}

/** For a product that the search found from another page. */
export async function openProduct(itemId: string): Promise<void> {
  const result = await catalog.load();
  const item = result.ok && result.data.products.find((product) => product.itemId === itemId);
  if (item) await openItemDetail(item);
}
