/*
 * Answers a search query with matching orders and products as one flat list. Each kind says which
 * texts are matched and how a hit opens its editor, which is imported when the hit is chosen.
 */
import { lang } from '#core/language.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { orders } from './orders/order-data.ts';
import { productName, products } from './products/product-data.ts';

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  // Both searches run at once, yet orders come before products whichever finishes first. If either
  // one rejects, the whole search rejects.
  const hits = await Promise.all([
    searchList(query, {
      list: orders,
      badge: () => lang('Order', 'Oda'),
      texts: ({ orderNumber, customerName }) => [orderNumber, customerName],
      open: async (order) => void (await forDialog(import('./orders/order-dialog.tsx')))?.editOrder(order),
    }),
    searchList(query, {
      list: products,
      badge: () => WORDS.product(),
      texts: (product) => [productName(product), product.sku ?? ''],
      open: async (product) => void (await forDialog(import('./products/product-editor.tsx')))?.editProduct(product),
    }),
  ]);
  return hits.flat();
}
