/*
 * Turns a purchase order into other forms without saving or sending anything: the input for a new
 * draft, and the subject and body of an e-mail to the supplier. Both functions work only from what
 * they are given, so the caller decides how fresh the order is.
 */
import { BASE_CURRENCY } from '#contract/money.ts';
import type { OrderInput, PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { formatDate } from '#documents/text/print-formats.ts';

/** A new draft with the same supplier, currency, rate, lines and taxes. */
export function clonedOrder(order: PurchaseOrder): OrderInput {
  const { supplierId, supplierName, currencyCode, exchangeRate, warehouseId, paymentTerms } = order;
  // Received and invoiced quantities stay behind, since the copy starts with nothing delivered.
  // The source order's number is recorded only as a prefix to existing notes; an order without
  // notes gives a draft without any.
  return {
    supplierId,
    supplierName,
    currencyCode,
    exchangeRate,
    warehouseId,
    paymentTerms,
    expectedDeliveryDate: order.expectedDeliveryDate || undefined,
    notes: order.notes ? `[Cloned from ${order.purchaseOrderNumber}] ${order.notes}` : undefined,
    lines: order.lines.map(({ description, itemName, quantityOrdered, unitCost, taxRate, itemId, unitOfMeasure }) => ({
      description: description || itemName,
      quantity: quantityOrdered,
      unitCost,
      taxRate,
      itemId,
      unitOfMeasure,
    })),
  };
}

/** In English, like the printed order. */
export function supplierLetter(order: PurchaseOrder, signature: string) {
  const { purchaseOrderNumber, totalAmount, currencyCode, expectedDeliveryDate } = order;
  const amount =
    currencyCode === BASE_CURRENCY ? `TZS ${formatNumber(totalAmount)}` : formatMoney(totalAmount, currencyCode);
  // Drops one leading zero, so a text such as "05 March" reads "5 March". An empty date text stays
  // empty, and the delivery line is then left out of the body.
  const delivery = formatDate(expectedDeliveryDate).replace(/^0/, '');
  const body = [
    'Dear Supplier,',
    '',
    `Please find attached Purchase Order ${purchaseOrderNumber} for your review.`,
    '',
    `Total Amount: ${amount}`,
    ...(delivery ? [`Expected Delivery: ${delivery}`] : []),
    '',
    'Please confirm receipt of this order.',
    '',
    'Regards,',
    signature,
  ];
  return { subject: `Purchase Order ${purchaseOrderNumber}`, body: body.join('\n') };
}
