import type { Warehouse } from '#contract/company/location.ts';
import type { PurchaseOrder, ReceiptInput } from '#contract/procurement/purchase-order.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { getActiveWarehouseId } from '#core/session/active-location.ts';
import { companyData } from '#core/session/company-data.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { warehouses } from '#core/session/locations.ts';
import { writerBranch } from './order-requests.ts';

/** Where the order's goods come in: its destination, else the chosen shop of its branch, else that branch's default one. */
function destinationIn(places: readonly Warehouse[], order: PurchaseOrder): Warehouse | undefined {
  const inBranch = places.filter(({ branchId }) => branchId === order.branchId);
  return (
    places.find(({ warehouseId }) => warehouseId === order.warehouseId) ??
    inBranch.find(({ warehouseId }) => warehouseId === getActiveWarehouseId()) ??
    inBranch.find(({ isDefault }) => isDefault)
  );
}

/**
 * Records what came, wherever the member works on the day of the delivery. Two members may record one delivery, or take
 * back the same surplus: whoever comes second is refused, and sees what the first one recorded.
 */
export async function receiveOrder(order: PurchaseOrder, receipt: ReceiptInput & { receivedByUserId: string }) {
  const known = await warehouses.load();
  const destination = known.ok ? destinationIn(known.data, order) : order;
  const received = await companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/receive', {
    params: order,
    headers: { ...(destination && headersAt(destination)), 'X-Record-Version': order.updatedAt },
    body: { ...receipt, branchId: destination?.branchId || writerBranch() },
  });
  if (!received.ok && received.data.error === 'outdated') announceChanges('/procurement');
  return received;
}
