import type { OrderInput, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { orderFrom } from '#contract/procurement/served-records.ts';
import { lang } from '#core/language.ts';
import { announceChanges, follow } from '#core/requests/changes.ts';
import { isNetworkFailure, mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';

/** Newest first. Procurement and accounting show the same records. */
export const purchaseOrders = follow(
  createResource(async () =>
    mapResult(await companyData.rows('GET /procurement/purchase-orders', 'purchaseOrders?'), (orders) =>
      orders.map(orderFrom),
    ),
  ),
  '/procurement',
);

/** The branch that a write goes to: the active one, else the member's own. */
export function writerBranch(): string {
  return getActiveBranchId() || actor.value?.branchId || 'main';
}

/** Creates a draft. What was not filled in is left out. */
export function createPurchaseOrder(order: OrderInput & { supplierCode?: string }) {
  return companyData.call('POST /procurement/purchase-orders', {
    body: {
      ...order,
      branchId: writerBranch(),
      createdByUserId: actingUserId(),
      warehouseId: order.warehouseId || undefined,
      expectedDeliveryDate: order.expectedDeliveryDate || undefined,
      paymentTerms: order.paymentTerms?.trim() || undefined,
      crushingProcessId: order.crushingProcessId || undefined,
      notes: order.notes?.trim() || undefined,
      lines: order.lines.map(({ purchaseOrderLineId: _stored, itemId, unitOfMeasure, ...line }) => ({
        ...line,
        itemId: itemId || undefined,
        unitOfMeasure: unitOfMeasure || undefined,
      })),
    },
  });
}

export async function readPurchaseOrder(purchaseOrderId: string): Promise<Result<PurchaseOrder>> {
  const address = 'GET /procurement/purchase-orders/:purchaseOrderId';
  return mapResult(await companyData.call(address, { params: { purchaseOrderId } }), orderFrom);
}

/**
 * The draft as it now stands, or nothing after saying why it cannot be edited: saving sends the whole order, which
 * must not undo what a colleague has changed or approved since the list was read.
 */
export async function draftForEditing(listed: PurchaseOrder): Promise<PurchaseOrder | undefined> {
  const read = await readPurchaseOrder(listed.purchaseOrderId);
  const order = !read.ok && isNetworkFailure(read) ? listed : read.ok && read.data;
  if (order && order.status === 'draft') return order;
  toast(
    order
      ? lang('Only draft purchase orders can be edited', 'Rasimu za oda pekee zinaweza kuhaririwa')
      : lang('Could not load purchase order', 'Imeshindwa kupakia oda'),
    'error',
  );
  return undefined;
}

/** An order that a colleague has changed since it was listed is shown again before it can be approved. */
export async function approvePurchaseOrder(order: PurchaseOrder) {
  const approved = await companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/approve', {
    params: order,
    headers: { 'X-Record-Version': order.updatedAt },
    body: { approvedByUserId: actingUserId() },
  });
  if (!approved.ok && approved.data.error === 'outdated') announceChanges('/procurement');
  return approved;
}

/** Changes a draft. A field that was emptied is sent empty, which clears it. Listed as it now is, it can be approved at once. */
export async function updatePurchaseOrder(purchaseOrderId: string, body: OrderInput) {
  const address = 'PUT /procurement/purchase-orders/:purchaseOrderId';
  const saved = await companyData.call(address, { params: { purchaseOrderId }, body });
  if (saved.ok && saved.data.purchaseOrderId === purchaseOrderId) {
    const order = orderFrom(saved.data);
    purchaseOrders.update((all) => all.map((one) => (one.purchaseOrderId === purchaseOrderId ? order : one)));
  }
  return saved;
}
