/*
 * Serves the store's orders, shoppers and reviews, and keeps orders in step with their invoices in
 * Accounting. Two hooks registered on load react to invoices that came from orders: one copies
 * payment status and total back and adjusts coupon use, the other voids the invoice of a cancelled
 * order once its payment is deleted. Cancelling or deleting an order goes the other way and voids
 * an unpaid invoice. That step comes before the order itself changes, so a refusal leaves the
 * order as it was.
 */
import * as v from 'valibot';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { fiscalState } from '#contract/accounting/fiscal-state.ts';
import { inBoth } from '#contract/both-languages.ts';
import { isSentOut, ORDER_STATUSES, REVIEW_STATUSES } from '#contract/ecommerce/records.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { undoWhenUnpaid } from '#server/accounting/documents/payments.ts';
import { updateDocument } from '#server/accounting/documents/save-document.ts';
import { isOpenDay } from '#server/ledger/transaction-lock.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { contentsOf, inAccounting, leftToRefund, paymentStatusOf } from './order-money.ts';
import { shopperPhone, SOURCE_MODULE } from './place-order.ts';
import { coupons, type Order, orders, products, reviews, shoppers, STORE_AREA } from './store-records.ts';

/** A coupon is used as long as its order's invoice stands, also when that was voided by a slip. */
followDocumentsOf(SOURCE_MODULE, (context, before, after) => {
  const order = orders.find(context, before.sourceRecordId);
  // Skips other documents of the same order, such as a credit note, and also orders that have been
  // deleted, for which the left side is undefined.
  if (order?.invoiceId !== after.invoiceId) return;
  const coupon = coupons.find(context, order.couponId);
  // Voiding gives 0 - 1 = -1 and reinstating gives 1 - 0 = 1, while an edit that leaves the
  // invoice in force gives 0. A coupon used 3 times goes to 2 when one invoice is voided.
  const change = Number(isInForce(after)) - Number(isInForce(before));
  if (coupon && change !== 0)
    coupons.update(context, coupon.couponId, { usedCount: Math.max(0, coupon.usedCount + change) });
  // These copies are what inAccounting falls back on when the invoice can no longer be found.
  orders.update(context, order.orderId, { paymentStatus: paymentStatusOf(after), total: after.totalAmount });
});

/**
 * Both conditions must hold: the day of issue is still open in the ledger, and the fiscal state is
 * not submitted.
 */
const isVoidable = (context: TenantContext, invoice: AccountingDocument) =>
  isOpenDay(context, invoice.issueDate) && fiscalState(invoice) !== 'submitted';

/** An invoice with a payment or a credit note is left for Accounting to settle. */
function undoIfUnpaid(context: TenantContext, { invoiceId }: Order): void {
  const invoice = documents.find(context, invoiceId);
  // Leaves quietly in each of these cases, so the caller goes on to cancel or delete the order
  // while the invoice stays as it is.
  if (!invoice || !isInForce(invoice) || invoice.paidAmount !== 0 || invoice.creditedAmount !== 0) return;
  const { referenceNumber } = invoice;
  // Only an unpaid invoice in force gets here. The refusal stops the caller too, so no order is
  // cancelled while its invoice still claims the money.
  if (!isVoidable(context, invoice))
    refuse(409, 'invoice_kept', [
      `${referenceNumber} was filed with TRA, or its month is locked. Credit it in Accounting first.`,
      `${referenceNumber} imewasilishwa TRA, au mwezi wake umefungwa. Iwekee krediti kwenye Uhasibu kwanza.`,
    ]);
  updateDocument(context, invoice, { status: 'voided' });
}

// A payment that was typed by mistake may be deleted only after the order was cancelled.
undoWhenUnpaid(SOURCE_MODULE, (context, invoice) => {
  const order = orders.find(context, invoice.sourceRecordId);
  // isVoidable is asked first because undoIfUnpaid would refuse otherwise, and that would come up
  // in the middle of deleting a payment. Here the invoice is simply kept.
  if (order?.status === 'cancelled' && isVoidable(context, invoice)) undoIfUnpaid(context, order);
});

const orderRoutes = [
  serve('GET /ecommerce/orders', (context) => ({
    orders: orders.list(context, {}, { orderBy: 'orderNumber', descending: true }).map((order) => {
      // Total and payment status come from the invoice where there is one, not from the copies on
      // the order.
      const { total, paymentStatus, kept } = inAccounting(context, order);
      const { goods, services } = contentsOf(context, order);
      return {
        order_id: order.orderId,
        order_number: order.orderNumber,
        customer_id: order.customerId,
        customer_name: order.customerName,
        items: goods,
        services,
        total_amount: total,
        kept_amount: kept,
        payment_status: paymentStatus,
        order_status: order.status,
        created_at: order.placedAt,
      };
    }),
  })),
  serve(
    'PUT /ecommerce/orders/:orderId/status',
    { body: v.object({ status: v.picklist(ORDER_STATUSES) }) },
    (context) => {
      const { status } = context.body;
      const order = orders.get(context, context.params.orderId);
      // Stands before the check for cancelled orders, so repeating a cancellation is answered with
      // ok and writes no second audit entry.
      if (status === order.status) return { ok: true };
      if (order.status === 'cancelled')
        refuse(409, 'order_cancelled', [
          'A cancelled order cannot be reopened.',
          'Oda iliyoghairiwa haiwezi kufunguliwa tena.',
        ]);
      // Must run before the update below: it may refuse, and the order then has to keep its old
      // status.
      if (status === 'cancelled') undoIfUnpaid(context, order);
      orders.update(context, order.orderId, { status });
      recordAudit(context, {
        entityType: 'order',
        entityId: order.orderId,
        action: status,
        summary: order.orderNumber,
      });
      // Read after the undo, so a voided invoice gives 0. With 50,000 paid and 20,000 paid back
      // through a credit note, 30,000 is left to refund.
      return { ok: true, paid_amount: leftToRefund(context, order) };
    },
  ),
  serve('DELETE /ecommerce/orders/:orderId', (context) => {
    const order = orders.get(context, context.params.orderId);
    const { orderId, orderNumber, status } = order;
    // The invoice of an order that was sent out stands, since the goods have left; for other
    // orders an unpaid one is voided first.
    if (!isSentOut(status)) undoIfUnpaid(context, order);
    // Comes after the undo, because the invoice hook finds the coupon through the order and would
    // give no use back once the order is gone.
    orders.remove(context, orderId);
    recordAudit(context, { entityType: 'order', entityId: orderId, action: 'deleted', summary: orderNumber });
    return { ok: true };
  }),
];

const customerRoutes = serveCollection(shoppers, {
  path: '/ecommerce/customers',
  listKey: 'customers',
  omit: ['read', 'create'],
  body: v.object({
    fullName: requiredName(inBoth(['Enter a name.', 'Weka jina.'])),
    phoneNumber: shopperPhone,
    isActive: v.boolean(),
  }),
  // Stops a shopper from being removed while an order is neither delivered nor cancelled, and
  // names the first such order in the refusal.
  beforeDelete(context, { customerId, fullName }) {
    const open = orders
      .list(context, { customerId })
      .find(({ status }) => status !== 'delivered' && status !== 'cancelled');
    if (open)
      refuse(409, 'order_open', [
        `${fullName} is still waiting for order ${open.orderNumber}. Deliver or cancel it first.`,
        `${fullName} bado anasubiri oda ${open.orderNumber}. Ifikishe au ighairi kwanza.`,
      ]);
  },
  prepare(context, shopper, previous) {
    // A phone number belongs to one shopper; finding the shopper who is being saved is no clash.
    const twin = shoppers.findBy(context, { phoneNumber: shopper.phoneNumber });
    if (twin && twin.customerId !== previous?.customerId)
      refuse(409, 'phone_taken', [`${twin.fullName} has that number.`, `${twin.fullName} ana namba hiyo.`]);
    return shopper;
  },
  present(context, { customerId, fullName, phoneNumber, isActive, createdAt }) {
    // The list is needed whole: the order count leaves cancelled orders out, but the money does
    // not. A single cancelled order with 10,000 still kept gives a count of 0 and 10,000 spent.
    const all = orders.list(context, { customerId });
    const placed = all.filter(({ status }) => status !== 'cancelled');
    // A cancelled order counts until its money has gone back, as in the store's revenue.
    const paid = all
      .map((order) => inAccounting(context, order))
      .filter(({ paymentStatus }) => paymentStatus === 'paid');
    // The date shown goes back to the first listed order's placedAt when that is earlier than the
    // shopper's own record.
    return {
      customer_id: customerId,
      full_name: fullName,
      phone_number: phoneNumber,
      is_active: isActive,
      order_count: placed.length,
      total_spent: sumBy(paid, ({ kept }) => kept),
      created_at: placed[0] && placed[0].placedAt < createdAt ? placed[0].placedAt : createdAt,
    };
  },
});

const reviewRoutes = serveCollection(reviews, {
  path: '/ecommerce/reviews',
  listKey: 'reviews',
  filters: ['status'],
  omit: ['read', 'create'],
  body: v.object({ status: v.picklist(REVIEW_STATUSES) }),
  // Only the status is taken from the request and the rest from the stored review, so staff cannot
  // alter what a buyer wrote. Without a stored review there is nothing to change, and the request
  // is refused.
  prepare: (_context, { status }, previous) => ({ ...(previous ?? refuseAsMissing('review')), status }),
  // The product is looked up at reading time, so the name is undefined when it cannot be found,
  // and the review is still listed.
  present: (context, review) => ({
    review_id: review.reviewId,
    product_id: review.productId,
    product_name: products.find(context, review.productId)?.ecomTitle,
    customer_name: review.customerName,
    is_verified_buyer: review.isVerifiedBuyer,
    rating: review.rating,
    title: review.title,
    body: review.body,
    status: review.status,
    created_at: review.createdAt,
  }),
});

export const storeOrdersArea = defineArea({ ...STORE_AREA, routes: [orderRoutes, customerRoutes, reviewRoutes] });
