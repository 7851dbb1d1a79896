import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { catalog } from '../catalog/inventory-data.ts';
import { openItemDetail } from './item-detail.tsx';

export async function searchProducts(query: string): Promise<SearchRecord[]> {
  const result = await catalog.load();
  const matches = result.ok ? result.data.products.filter((item) => item._searchText.includes(query)) : [];
  return matches.slice(0, 8).map((item) => ({
    title: item.name,
    sub: item.sku,
    badge: lang('Product', 'Bidhaa'),
    open: () => openItemDetail(item),
  }));
}
