/*
 * Finds products for a search and opens the right dialog for a chosen one, be it a search result
 * or a bare item id. Both ways load the catalogue first and end in `openItem`.
 */
import type { SearchRecord } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { catalog } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { openItemDetail } from './item-detail.tsx';

export async function searchProducts(query: string): Promise<SearchRecord[]> {
  // A failed load gives no results. The query is compared as it stands, so it must already be in
  // the form of `_searchText`.
  const result = await catalog.load();
  const matches = result.ok ? result.data.all.filter((item) => item._searchText.includes(query)) : [];
  return matches.slice(0, 8).map((item) => ({
    title: item.name,
    sub: item.sku,
    badge: WORDS.product(),
    open: () => openItem(item),
  }));
}

/**
 * Packages have a dialog of their own, imported only when needed.
 */
async function openItem(item: StockItem): Promise<unknown> {
  if (item.itemType !== 'package') return openItemDetail(item);
  return (await forDialog(import('../packages/package-dialog.tsx')))?.openPackageModal(item);
}

/** For an item that the search found from another page. */
export async function openProduct(itemId: string): Promise<void> {
  const result = await forDialog(catalog.load());
  const item = result?.ok && result.data.all.find((known) => known.itemId === itemId);
  if (item) await openItem(item);
}
