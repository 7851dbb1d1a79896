import type { OrderInput, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { api, mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

const ORDERS = '/procurement/purchase-orders';

/** Newest first. Procurement and accounting show the same records. */
export const purchaseOrders = createResource(async () => {
  const result = await tenantApi.get<{ purchaseOrders?: PurchaseOrder[] }>(ORDERS);
  return mapResult(result, (reply) => reply.purchaseOrders ?? []);
});

export function orderPath(purchaseOrderId: string): string {
  return `${ORDERS}/${encodeURIComponent(purchaseOrderId)}`;
}

/** What every write on an order carries. */
export function writerFields() {
  return { tenantId: tenantId(), branchId: getActiveBranchId() || actor.value?.branchId };
}

/** Creates a draft, or changes the one with this id. */
export async function savePurchaseOrder(order: OrderInput, purchaseOrderId?: string) {
  const body = { ...writerFields(), createdByUserId: actor.value?.userId, ...order };
  const result = purchaseOrderId
    ? await api.put<PurchaseOrder>(orderPath(purchaseOrderId), body)
    : await api.post<PurchaseOrder>(ORDERS, body);
  if (result.ok) purchaseOrders.invalidate();
  return result;
}
