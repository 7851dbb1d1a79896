import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

// The page's dialogs lead to one another, and each is fetched when it is first opened.

/** Resolves once the editor is open, so that whatever opened it stays busy while a draft is read. */
export async function openNewPOModal(listed?: PurchaseOrder): Promise<void> {
  const code = await forDialog(
    Promise.all([
      import('#features/purchase-orders/order-editor.tsx'),
      import('#features/purchase-orders/order-requests.ts'),
    ]),
  );
  if (!code) return;
  const [{ openOrderEditor }, { draftForEditing }] = code;
  const editingPO = listed && (await forDialog(draftForEditing(listed)));
  if (!listed || editingPO) void openOrderEditor({ editingPO });
}

export async function openNewSupplierModal(): Promise<void> {
  void (await import('#features/suppliers/quick-supplier-dialog.tsx')).openCreate();
}

export async function viewPurchaseOrder(purchaseOrderId: string): Promise<void> {
  (await forDialog(import('../orders/order-detail.tsx')))?.openOrderDetail(purchaseOrderId);
}

/** Without an id, a new request. */
export async function openOrderRequest(orderRequestId?: string): Promise<void> {
  await (await forDialog(import('../requests/open-request.ts')))?.openRequest(orderRequestId);
}

export async function openPurchaseInvoice(purchaseOrderId: string): Promise<void> {
  (await forDialog(import('../invoices/order-invoices-dialog.tsx')))?.openOrderInvoices(purchaseOrderId);
}

export async function receivePO(order: PurchaseOrder): Promise<void> {
  (await forDialog(import('../receiving/receive-sheet.tsx')))?.openReceiveSheet(order);
}

export async function convertPOToPurchaseInvoice(order: PurchaseOrder): Promise<void> {
  (await forDialog(import('#features/purchase-orders/invoice-sheet.tsx')))?.openInvoiceSheet(order, () =>
    openPurchaseInvoice(order.purchaseOrderId),
  );
}

export async function payPO(order: PurchaseOrder): Promise<void> {
  (await forDialog(import('#features/purchase-orders/pay-sheet.tsx')))?.openPaySheet(order);
}
