import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import type { PurchaseInvoice } from '#contract/procurement/purchase-invoice.ts';
import type { GoodsReceipt, OrderPayment, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { mapResult } from '#core/request.ts';
import { createResource, type Resource, useResource } from '#core/resource.ts';
import { readList, tenantApi } from '#core/session/tenant-api.ts';
import { orderPath, purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';
import type { Loadable } from '#ui/loaded.tsx';

export const receipts = createResource(() => readList<GoodsReceipt>('/procurement/receipts', 'receipts'));

export const orderRequests = createResource(() =>
  readList<OrderRequest>('/procurement/order-requests', 'orderRequests'),
);

export const trashedOrders = createResource(() =>
  readList<PurchaseOrder>('/procurement/purchase-orders/trash', 'purchaseOrders'),
);

/** Accounting's bills and expenses, and procurement's own invoices, which are among those bills. */
export const purchaseDocuments = createResource(async () => {
  const [bills, expenses, invoices] = await Promise.all([
    readList<AccountingDocument>('/accounting/invoices', 'invoices', { documentType: 'bill' }),
    readList<AccountingDocument>('/accounting/invoices', 'invoices', { documentType: 'expense' }),
    readList<PurchaseInvoice>('/procurement/purchase-invoices', 'purchaseInvoices'),
  ]);
  if (!bills.ok) return bills;
  if (!expenses.ok) return expenses;
  return mapResult(invoices, (all) => ({ documents: [...bills.data, ...expenses.data], invoices: all }));
});

/** A change to an order shows in all of these. Those that are out of sight are read when next shown. */
export function reloadPurchases(): void {
  for (const list of [purchaseOrders, receipts, orderRequests, trashedOrders, purchaseDocuments]) list.invalidate();
}

/** An order that stays up to date: from the list, or read by itself when it lies in another branch. */
export function useOrder(id: string): Loadable<PurchaseOrder> {
  const list = purchaseOrders.state.value;
  const alone = useResource(() => tenantApi.get<PurchaseOrder>(orderPath(id)), [id, list]);
  const listed = purchaseOrders.data?.find(({ purchaseOrderId }) => purchaseOrderId === id);
  return listed
    ? { state: { value: { status: 'loaded', data: listed } }, reload: () => purchaseOrders.reload() }
    : alone;
}

export function useOrderPayments({ purchaseOrderId, amountPaid }: PurchaseOrder): Resource<OrderPayment[]> {
  return useResource(
    () => readList<OrderPayment>(`${orderPath(purchaseOrderId)}/payments`, 'payments'),
    [purchaseOrderId, amountPaid],
  );
}

export function useOrderInvoices(order: PurchaseOrder): Resource<PurchaseInvoice[]> {
  const { purchaseOrderId, invoicedAmount, amountPaid } = order;
  return useResource(
    () => readList<PurchaseInvoice>('/procurement/purchase-invoices', 'purchaseInvoices', { purchaseOrderId }),
    [purchaseOrderId, invoicedAmount, amountPaid],
  );
}

export function supplierOf({ supplierId }: PurchaseOrder) {
  return suppliers.data?.find(({ vendorId }) => vendorId === supplierId);
}

/** The supplier's present name, which may have changed since the order was saved. */
export function poSupplierName(order: PurchaseOrder): string {
  const supplier = supplierOf(order);
  return supplier ? supplierName(supplier) : order.supplierName;
}
