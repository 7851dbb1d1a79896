/*
 * Opens printable documents for orders, goods received and order requests. A purchase order is
 * read again first, and its tab is opened before that read; an order request is printed directly
 * from what the caller holds. Both paths end in openDoc, which reports a failed preview.
 */
import type { DocumentData } from '#contract/documents/document-data.ts';
import type { OrderRequest } from '#contract/procurement/order-request.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { isNetworkFailure } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { openHtmlDocument } from '#documents/document-print.ts';
import { type DocumentWindow, openDocumentWindow } from '#documents/output/document-window.ts';
import { orderUnread } from '#features/purchase-orders/failure-text.ts';
import { readPurchaseOrder } from '#features/purchase-orders/order-requests.ts';
import { supplierOf } from '#features/purchase-orders/order-supplier.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { goodsReceivedModel, orderRequestModel, purchaseOrderModel } from './print-models.ts';

/** Call it inside the click: the document's tab is opened at once. */
async function openDoc(model: DocumentData, opened?: DocumentWindow): Promise<void> {
  try {
    await openHtmlDocument({ ...model, tenantId: tenantId() }, opened);
  } catch {
    toast(lang('Could not open print preview', 'Imeshindwa kufungua hati ya kuchapisha'), 'error');
  }
}

/** As it stands, since a colleague may have corrected it after the list was read. Without a connection, as it was listed. */
async function openOrder(listed: PurchaseOrder, modelOf: typeof purchaseOrderModel): Promise<void> {
  // Must come before the first await. Browsers tend to block a new tab that is not opened directly
  // by a click, and after the read the click is over.
  const opened = openDocumentWindow();
  const read = await readPurchaseOrder(listed.purchaseOrderId);
  // Only a lost connection falls back to the listed order. With any other failure, such as a
  // refusal, printing old data would mislead, so the empty tab is closed and the reason shown.
  if (!read.ok && !isNetworkFailure(read)) {
    opened.close();
    return toast(orderUnread(read), 'error');
  }
  const order = read.ok ? read.data : listed;
  return openDoc(modelOf(order, supplierOf(order)), opened);
}

export const printPurchaseOrder = (order: PurchaseOrder) => openOrder(order, purchaseOrderModel);

/**
 * Takes the same path as the purchase order, fresh read included; only the model differs.
 */
export const printGRN = (order: PurchaseOrder) => openOrder(order, goodsReceivedModel);

/**
 * Nothing is awaited before openDoc here, so no tab has to be opened in advance.
 */
export const printOrderRequest = (request: OrderRequest) => openDoc(orderRequestModel(request));
