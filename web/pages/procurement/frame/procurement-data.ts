/*
 * Reads the procurement records that the page's views share, and completes served orders and
 * requests before anyone sees them. Two lists live at module level and are shared by the whole
 * page, while the hooks read what belongs to one order or invoice. Failures travel on inside the
 * result, since only a successful reply is mapped.
 */
import type { ServedDocument } from '#contract/accounting/served-document.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { orderFrom, requestFrom } from '#contract/procurement/served-records.ts';
import { follow } from '#core/requests/changes.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource, type Resource, useResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';

// Each of these is read again after a write to an order or a request.

/** A page-wide list whose records are completed as they arrive. */
function listOf<Served, Row>(read: () => Promise<Result<Served[]>>, from: (served: Served) => Row): Resource<Row[]> {
  return follow(
    createResource(async () => mapResult(await read(), (rows) => rows.map(from))),
    '/procurement',
  );
}

export const orderRequests = listOf(
  () => companyData.rows('GET /procurement/order-requests', 'orderRequests?'),
  requestFrom,
);

export const trashedOrders = listOf(
  () => companyData.rows('GET /procurement/purchase-orders/trash', 'purchaseOrders?'),
  orderFrom,
);

/**
 * Completes the record just as the list of requests does, so both give the same shape. The signal
 * lets a caller abandon the read.
 */
export async function readOrderRequest(orderRequestId: string, signal?: AbortSignal) {
  const input = { params: { orderRequestId }, signal };
  return mapResult(await companyData.call('GET /procurement/order-requests/:orderRequestId', input), requestFrom);
}

/** An order that stays up to date: from the list, or read by itself when it lies in another branch. */
export function useOrder(purchaseOrderId: string): Loadable<PurchaseOrder> {
  // Reading the value subscribes the component. The list is also a dependency of the single read,
  // which therefore runs again when the list changes.
  const list = purchaseOrders.state.value;
  // The hook is called before the list is searched, because hooks must run in the same order on
  // each render.
  const alone = useResource(async () => {
    const params = { purchaseOrderId };
    return mapResult(
      await companyData.call('GET /procurement/purchase-orders/:purchaseOrderId', { params }),
      orderFrom,
    );
  }, [purchaseOrderId, list]);
  const listed = purchaseOrders.data?.find((order) => order.purchaseOrderId === purchaseOrderId);
  // A listed order is wrapped to look like a loaded resource, and its reload renews the whole
  // list. Otherwise the single read brings its own loading and error states.
  return listed
    ? { state: { value: { status: 'loaded', data: listed } }, reload: () => purchaseOrders.reload() }
    : alone;
}

/** The bill in accounting that a purchase invoice became. */
export function useBill({ accountingBillId: invoiceId }: PurchaseInvoice): Resource<ServedDocument | undefined> {
  return useResource(async (): Promise<Result<ServedDocument | undefined>> => {
    // An invoice with no bill succeeds with undefined and sends no request, so it does not show as
    // a failure.
    if (!invoiceId) return succeed(undefined);
    const reply = await companyData.call('GET /accounting/invoices/:invoiceId', { params: { invoiceId } });
    // The reply may hold the document under a key or be the document itself.
    return mapResult(reply, (found) => ('invoice' in found ? found.invoice : found));
  }, [invoiceId]);
}

export function useOrderInvoices({ purchaseOrderId }: PurchaseOrder): Resource<PurchaseInvoice[]> {
  return companyData.useList('GET /procurement/purchase-invoices', 'purchaseInvoices', { query: { purchaseOrderId } });
}
