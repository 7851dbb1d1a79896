/*
 * Seeds suppliers and purchase orders through the API for the browser tests, which rely on these
 * default names, prices and rates in their expected texts and sums.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export const ORDERS = '/api/procurement/purchase-orders';

export function addSupplier({ api }: SignedIn) {
  return api.post<Vendor>('/api/accounting/vendors', {
    displayName: 'Wazo Cement',
    email: 'sales@wazo.test',
    tin: '111-222-333',
  });
}

/** A draft, by default for USD 100 at 2,850. */
export async function addOrder(company: SignedIn, fields: object = {}) {
  // The given fields are spread last and replace a default whole, so passing lines removes the
  // Survey line. A supplier is posted on each call, even if fields names another.
  const order = await company.api.post<PurchaseOrder>(ORDERS, {
    supplierId: (await addSupplier(company)).vendorId,
    currencyCode: 'USD',
    exchangeRate: 2850,
    lines: [{ description: 'Survey', quantity: 1, unitCost: 100 }],
    ...fields,
  });
  // The path is added here for further API calls and is not part of the server's reply.
  return { ...order, path: `${ORDERS}/${order.purchaseOrderId}` };
}
