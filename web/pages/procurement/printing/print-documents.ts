import type { DocumentData } from '#contract/documents/document-data.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { tenantId } from '#core/session/session-store.ts';
import { openHtmlDocument } from '#documents/document-print.ts';
import { supplierOf } from '#features/purchase-orders/order-supplier.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { goodsReceivedModel, orderRequestModel, purchaseOrderModel } from './print-models.ts';

/** Call it inside the click: the document's tab is opened at once. */
async function openDoc(model: DocumentData): Promise<void> {
  try {
    await openHtmlDocument({ ...model, tenantId: tenantId() });
  } catch {
    toast(lang('Could not open print preview', 'Imeshindwa kufungua hati ya kuchapisha'), 'error');
  }
}

export const printPurchaseOrder = (order: PurchaseOrder) => openDoc(purchaseOrderModel(order, supplierOf(order)));

export const printGRN = (order: PurchaseOrder) => openDoc(goodsReceivedModel(order, supplierOf(order)));

export const printOrderRequest = (request: OrderRequest) => openDoc(orderRequestModel(request));
