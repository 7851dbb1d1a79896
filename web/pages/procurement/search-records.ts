/*
 * Answers one search query for the procurement area. It runs the query against purchase orders and
 * order requests at the same time, giving each list its own badge, its own texts to search and its
 * own way to open a hit, and joins the two results into one list.
 */
import { lang } from '#core/language.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { openOrderRequest, viewPurchaseOrder } from './frame/openers.ts';
import { orderRequests } from './frame/procurement-data.ts';

export async function searchRecords(query: string): Promise<SearchRecord[]> {
  const hits = await Promise.all([
    searchList(query, {
      list: purchaseOrders,
      badge: () => lang('Purchase Order', 'Oda ya Manunuzi'),
      texts: ({ purchaseOrderNumber, supplierName }) => [purchaseOrderNumber, supplierName],
      open: ({ purchaseOrderId }) => viewPurchaseOrder(purchaseOrderId),
    }),
    searchList(query, {
      list: orderRequests,
      badge: () => lang('Order Request', 'Ombi la Oda'),
      texts: ({ orderRequestNumber, requestedByName }) => [orderRequestNumber, requestedByName],
      open: ({ orderRequestId }) => openOrderRequest(orderRequestId),
    }),
  ]);
  // Promise.all keeps the order of its calls, so purchase order hits come before order request
  // hits whichever finishes first. If either search rejects, the whole call rejects.
  return hits.flat();
}
