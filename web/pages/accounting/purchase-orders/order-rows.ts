/*
 * Presents procurement's orders as accounting documents, so that the shared list and the mail
 * sheet can show them. `orderRows` derives from the same order store that `orderById` searches, so
 * a row can be traced back to its full order by id.
 */
import type { AccountingDocument, DocumentStatus } from '#contract/accounting/document.ts';
import type { OrderStatus, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { follow } from '#core/requests/changes.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { partOf } from '#ui/feedback/loaded.tsx';

/** The list knows one "received" for procurement's two. */
function listStatus(status: OrderStatus = 'draft'): DocumentStatus {
  // A missing status counts as a draft. Part and full receipt become one here, so whoever needs
  // the difference has to ask the order itself.
  return status === 'partially_received' || status === 'fully_received' ? 'received' : status;
}

/** An order in the shape of the page's own documents, for the list and the mail sheet that they share. */
export function orderRow(order: PurchaseOrder): AccountingDocument {
  // The order's total serves as both subtotal and total, with the tax at zero, and an order
  // without a delivery date is due on its order date.
  const { orderDate, totalAmount } = order;
  return {
    invoiceId: order.purchaseOrderId,
    documentType: 'bill',
    // An order without a number reads —, not its id.
    referenceNumber: order.purchaseOrderNumber === order.purchaseOrderId ? '' : order.purchaseOrderNumber,
    status: listStatus(order.status),
    customerId: order.supplierId,
    customerName: order.supplierName,
    customerEmail: order.supplierEmail,
    customerPhone: order.supplierPhone,
    issueDate: orderDate,
    dueDate: order.expectedDeliveryDate || orderDate,
    currencyCode: order.currencyCode || 'TZS',
    exchangeRate: order.exchangeRate,
    lines: order.lines.map(({ itemName, quantityOrdered: quantity, unitCost: unitPrice, taxRate, lineTotal }) => ({
      description: itemName,
      itemName,
      quantity,
      unitPrice,
      taxRate,
      lineSubtotal: quantity * unitPrice,
      lineTotal,
    })),
    subtotalAmount: totalAmount,
    taxAmount: 0,
    totalAmount,
    paidAmount: 0,
    creditedAmount: 0,
    outstandingAmount: 0,
    payments: [],
    createdAt: order.createdAt,
  };
}

follow(purchaseOrders, '/accounting', '/procurement');

export const orderRows = partOf(purchaseOrders, (orders) => orders.map(orderRow));

/**
 * Searches only the orders already loaded, so it gives undefined before the first load as well as
 * for an unknown id.
 */
export function orderById(id: string): PurchaseOrder | undefined {
  return purchaseOrders.data?.find(({ purchaseOrderId }) => purchaseOrderId === id);
}
