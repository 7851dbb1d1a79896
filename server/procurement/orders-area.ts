/*
 * Serves purchase orders, receipts, purchase invoices and new suppliers over HTTP in two route
 * areas, and on loading registers purchase orders with bookkeeping, attachments and email. The
 * usual path of an order route loads the record through namedOrder, hands it to the function that
 * does the work, and answers with presentOrder, so that the amounts come from the bills as they
 * stand after the change. Invoices are read through billedInvoices, which leaves out those whose
 * bill no longer stands.
 */
import * as v from 'valibot';
import { partyInput } from '#contract/accounting/party.ts';
import { now } from '#contract/clock.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { purchaseInvoiceInput } from '#contract/procurement/purchase-invoice.ts';
import { orderInput, orderPaymentInput, receiptInput } from '#contract/procurement/purchase-order.ts';
import type { ServedOrder } from '#contract/procurement/served-records.ts';
import { attachToOrders } from '#server/accounting/documents/attachments-area.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { vendors } from '#server/accounting/parties/party-books.ts';
import { defineSendableDocuments } from '#server/email/send-document.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, inView, listInView, pageInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { requireVersion } from '#server/platform/http/record-version.ts';
import { reply, type RequestParts } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { adoptTypedSuppliers } from '#server/platform/store/typed-suppliers.ts';
import { applyLandedCosts } from './landed-cost.ts';
import { approveOrder, cancelOrder, markOrderSent, purgeOrder, restoreOrder, trashOrder } from './order-lifecycle.ts';
import { billedInvoices, presentOrder } from './order-standing.ts';
import { orderPayments, payOrder } from './pay-order.ts';
import { type InvoiceRecord, purchaseInvoices, purchaseOrders, receipts } from './procurement-records.ts';
import { receiveGoods } from './receive-goods.ts';
import { followBill, recordInvoice } from './record-invoice.ts';
import { createOrder, updateOrder } from './save-order.ts';

const ADMIN = { admin: true };

/**
 * Without the reinstate field the value is false, so a cancelled order leaves the Trash still
 * cancelled.
 */
const restoration = v.object({ reinstate: v.optional(v.boolean(), false) });

/**
 * Adds up orders that share status, supplier name, currency and exchange rate, so that no sum
 * mixes currencies or rates. Two such orders of 100 and 250 become one row with totalAmount 350
 * and count 2. The amounts are the orders' own totals, and no bills are looked up for them.
 */
function orderSums(context: MemberContext): ServedOrder[] {
  const fields = ['status', 'supplierName', 'currencyCode', 'exchangeRate', 'totalAmount', 'branchId'] as const;
  const all = inView(context, purchaseOrders.listFields(context, fields));
  // The key is a string because a Map compares arrays by identity: with the bare array, each order
  // would form its own group.
  const alike = Map.groupBy(all, ({ status, supplierName, currencyCode, exchangeRate }) =>
    JSON.stringify([status, supplierName, currencyCode, exchangeRate]),
  );
  // The first order of a group lends the shared fields. Its supplierId and createdAt are blanked,
  // since a row can cover several orders. The branchId is also the first order's and says nothing
  // about the rest of the group.
  return [...alike.values()].flatMap((own) =>
    own.slice(0, 1).map((order) => ({
      ...order,
      supplierId: '',
      createdAt: '',
      totalAmount: roundMoney(sumBy(own, ({ totalAmount }) => totalAmount)),
      count: own.length,
    })),
  );
}

function listReceipts(context: MemberContext & RequestParts) {
  const { limit, offset, search } = context.query;
  // Without a limit the whole list is returned, search and offset are ignored, and the answer
  // carries no total.
  if (!limit) return { receipts: listInView(context, receipts, {}, { descending: true }) };
  const { rows, total } = pageInView(
    context,
    receipts,
    {},
    {
      ...pagingOf(context.query),
      // A receipt's number on the page is the beginning of its id.
      search: {
        words: search?.trim().replace(/^grn-/i, ''),
        fields: ['receiptId', 'purchaseOrderNumber', 'supplierName'],
      },
      descending: true,
    },
  );
  return { receipts: rows, total, offset: offset ? Number(offset) : undefined };
}

/**
 * For orders that are not in the Trash. Restoring and deleting take the bare id instead, because
 * there the order may be a trashed one.
 */
function namedOrder(context: MemberContext & { params: { purchaseOrderId: string } }) {
  return getInScope(context, purchaseOrders, context.params.purchaseOrderId);
}

/**
 * Finds the invoice among the billed ones of its order, so the result has payments and landed cost
 * worked out from the bill. An invoice whose bill is void or fully credited can therefore be
 * reported as missing although its record exists.
 */
function presentInvoice(context: MemberContext, { purchaseOrderId, purchaseInvoiceId }: InvoiceRecord) {
  const billed = billedInvoices(context, purchaseOrderId).find(
    ({ invoice }) => invoice.purchaseInvoiceId === purchaseInvoiceId,
  );
  return billed?.invoice ?? refuseAsMissing('purchase invoice');
}

followDocumentsOf('procurement', followBill);
// The lookup goes through getInScope, so attachments are held to the same branch scope as the
// order itself.
attachToOrders((context, id) => getInScope(context, purchaseOrders, id));

defineSendableDocuments('purchase_order', (context, id) => {
  const { purchaseOrderNumber, supplierId } = getInScope(context, purchaseOrders, id);
  return {
    referenceNumber: purchaseOrderNumber,
    partyId: supplierId,
    // Mailing records only the time here. The move from draft to 'sent' is made by markOrderSent,
    // behind the send route.
    noteMailed: () => purchaseOrders.update(context, id, { lastSentAt: now().toISOString() }),
  };
});

export const ordersArea = defineArea({
  // Accounting's purchase-order tab works on these same records.
  modules: ['procurement', 'accounting'],
  readModules: ['dashboard', 'reporting'],
  closedToCashiers: true,
  routes: [
    serve('GET /procurement/purchase-orders', (context) => ({
      purchaseOrders: context.query.summed
        ? orderSums(context)
        : inView(context, purchaseOrders.list(context))
            .map((order) => presentOrder(context, order))
            .toReversed(),
    })),
    serve('GET /procurement/purchase-orders/trash', ADMIN, (context) => ({
      purchaseOrders: inView(context, purchaseOrders.listTrash(context)).toReversed(),
    })),
    serve('GET /procurement/purchase-orders/:purchaseOrderId', (context) => presentOrder(context, namedOrder(context))),
    serve('POST /procurement/purchase-orders', { body: orderInput }, (context) =>
      reply(201, presentOrder(context, createOrder(context, context.body))),
    ),
    serve('PUT /procurement/purchase-orders/:purchaseOrderId', { body: orderInput }, (context) =>
      presentOrder(context, updateOrder(context, namedOrder(context), context.body)),
    ),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/approve', (context) => {
      const order = namedOrder(context);
      // The version check comes before approveOrder, so a request that fails it leaves the order
      // unchanged.
      requireVersion(context.request, [order.updatedAt]);
      return presentOrder(context, approveOrder(context, order));
    }),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/send', (context) =>
      presentOrder(context, markOrderSent(context, namedOrder(context))),
    ),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/cancel', ADMIN, (context) =>
      presentOrder(context, cancelOrder(context, namedOrder(context))),
    ),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/restore', { ...ADMIN, body: restoration }, (context) =>
      presentOrder(context, restoreOrder(context, context.params.purchaseOrderId, context.body.reinstate)),
    ),
    serve('DELETE /procurement/purchase-orders/:purchaseOrderId', ADMIN, (context) => {
      // Only the exact values '1' and 'true' purge the order. Anything else, such as 'yes' or
      // 'TRUE', puts it in the Trash, from which it can be restored.
      if (['1', 'true'].includes(context.query.permanent ?? '')) purgeOrder(context, context.params.purchaseOrderId);
      else trashOrder(context, context.params.purchaseOrderId);
      return { ok: true };
    }),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/receive', { body: receiptInput }, (context) => {
      const ordered = namedOrder(context);
      requireVersion(context.request, [ordered.updatedAt]);
      // The answer must use the order that receiveGoods returns, since `ordered` was loaded before
      // the goods were booked.
      const { receipt, order } = receiveGoods(context, ordered, context.body);
      return reply(201, { receipt, purchaseOrder: presentOrder(context, order) });
    }),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/invoices', { body: purchaseInvoiceInput }, (context) => {
      const order = namedOrder(context);
      // The invoice is recorded before the order is presented. presentOrder reads the billed
      // invoices again, so the new one already counts in the order's invoiced quantities and
      // amounts.
      const purchaseInvoice = presentInvoice(context, recordInvoice(context, order, context.body));
      return reply(201, { purchaseInvoice, purchaseOrder: presentOrder(context, order) });
    }),
    serve('GET /procurement/purchase-orders/:purchaseOrderId/payments', (context) => ({
      payments: orderPayments(context, namedOrder(context)),
    })),
    serve('POST /procurement/purchase-orders/:purchaseOrderId/pay', { body: orderPaymentInput }, (context) =>
      presentOrder(context, payOrder(context, namedOrder(context), context.body)),
    ),
  ],
});

export const purchasingArea = defineArea({
  modules: ['procurement', 'accounting'],
  closedToCashiers: true,
  routes: [
    serve('GET /procurement/receipts', listReceipts),
    serve('GET /procurement/purchase-invoices', (context) => {
      const { accountingBillId } = context.query;
      // A bill id is first traced to its purchase invoice, so that only the invoices of that one
      // order need their bills worked out. The filter below then keeps the one asked for. If no
      // invoice has that bill, the filter leaves an empty list.
      const ofBill = accountingBillId ? purchaseInvoices.findBy(context, { accountingBillId }) : undefined;
      const invoices = billedInvoices(context, ofBill?.purchaseOrderId ?? context.query.purchaseOrderId)
        .map(({ invoice }) => invoice)
        .filter((invoice) => !accountingBillId || invoice.accountingBillId === accountingBillId);
      // billedInvoices gives the oldest first, so reversing puts the newest on top.
      return { purchaseInvoices: inView(context, invoices).toReversed() };
    }),
    serve('POST /procurement/purchase-invoices/:purchaseInvoiceId/landed-cost', (context) => {
      const invoice = presentInvoice(context, getInScope(context, purchaseInvoices, context.params.purchaseInvoiceId));
      // A repeated retry must not add the charges twice.
      if (invoice.landedCost?.status !== 'failed') return { landedCost: invoice.landedCost };
      applyLandedCosts(context, invoice);
      // Read again because `invoice` was worked out before the charges were applied and still
      // carries the failed status.
      return { landedCost: presentInvoice(context, invoice).landedCost };
    }),
    serve('POST /procurement/suppliers', { body: partyInput }, (context) => {
      // The body is spread last, so a status given in it would win over 'active'.
      const supplier = vendors.insert(context, { status: 'active', ...context.body });
      // Must follow the insert, so that the new supplier is already among the vendors when this
      // runs.
      adoptTypedSuppliers(context);
      return reply(201, { ...supplier, supplierId: supplier.vendorId });
    }),
  ],
});
