import * as v from 'valibot';
import { partyInput } from '#contract/accounting/party.ts';
import { purchaseInvoiceInput } from '#contract/procurement/purchase-invoice.ts';
import { orderInput, orderPaymentInput, receiptInput } from '#contract/procurement/purchase-order.ts';
import { followDocumentsOf } from '#server/accounting/documents/keep-books.ts';
import { vendors } from '#server/accounting/parties/party-books.ts';
import { defineSendableDocuments } from '#server/email/send-document.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, inView, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply, route } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { applyLandedCost } from './landed-cost.ts';
import { approveOrder, cancelOrder, markOrderSent, purgeOrder, restoreOrder, trashOrder } from './order-lifecycle.ts';
import { billedInvoices, presentOrder } from './order-standing.ts';
import { orderPayments, payOrder } from './pay-order.ts';
import { type InvoiceRecord, purchaseInvoices, purchaseOrders, receipts } from './procurement-records.ts';
import { receiveGoods } from './receive-goods.ts';
import { followBill, recordInvoice } from './record-invoice.ts';
import { createOrder, updateOrder } from './save-order.ts';

const ADMIN = { admin: true };

const restoration = v.object({ reinstate: v.optional(v.boolean(), false) });

function namedOrder(context: MemberContext & { params: { id: string } }) {
  return getInScope(context, purchaseOrders, context.params.id);
}

function presentInvoice(context: MemberContext, { purchaseOrderId, purchaseInvoiceId }: InvoiceRecord) {
  const billed = billedInvoices(context, purchaseOrderId).find(
    ({ invoice }) => invoice.purchaseInvoiceId === purchaseInvoiceId,
  );
  return billed?.invoice ?? refuseAsMissing('purchase invoice');
}

followDocumentsOf('procurement', followBill);

defineSendableDocuments('purchase_order', (context, id) => {
  const { purchaseOrderNumber, supplierId } = getInScope(context, purchaseOrders, id);
  return { referenceNumber: purchaseOrderNumber, partyId: supplierId };
});

export const ordersArea = defineArea({
  prefix: '/api/procurement/purchase-orders',
  // Accounting's purchase-order tab works on these same records.
  modules: ['procurement', 'accounting'],
  readModules: ['dashboard', 'reporting'],
  routes: [
    route('GET /', (context) => ({
      purchaseOrders: inView(context, purchaseOrders.list(context), context.query.branchId)
        .map((order) => presentOrder(context, order))
        .toReversed(),
    })),
    route('GET /trash', ADMIN, (context) => ({
      purchaseOrders: inView(context, purchaseOrders.listTrash(context)).toReversed(),
    })),
    route('GET /:id', (context) => presentOrder(context, namedOrder(context))),
    route('POST /', { body: orderInput }, (context) =>
      reply(201, presentOrder(context, createOrder(context, context.body))),
    ),
    route('PUT /:id', { body: orderInput }, (context) =>
      presentOrder(context, updateOrder(context, namedOrder(context), context.body)),
    ),
    route('POST /:id/approve', (context) => presentOrder(context, approveOrder(context, namedOrder(context)))),
    route('POST /:id/send', (context) => presentOrder(context, markOrderSent(context, namedOrder(context)))),
    route('POST /:id/cancel', ADMIN, (context) => presentOrder(context, cancelOrder(context, namedOrder(context)))),
    route('POST /:id/restore', { ...ADMIN, body: restoration }, (context) =>
      presentOrder(context, restoreOrder(context, context.params.id, context.body.reinstate)),
    ),
    route('DELETE /:id', ADMIN, (context) => {
      if (['1', 'true'].includes(context.query.permanent ?? '')) purgeOrder(context, context.params.id);
      else trashOrder(context, context.params.id);
      return { ok: true };
    }),
    route('POST /:id/receive', { body: receiptInput }, (context) => {
      const { receipt, order } = receiveGoods(context, namedOrder(context), context.body);
      return reply(201, { receipt, purchaseOrder: presentOrder(context, order) });
    }),
    route('POST /:id/invoices', { body: purchaseInvoiceInput }, (context) => {
      const order = namedOrder(context);
      const purchaseInvoice = presentInvoice(context, recordInvoice(context, order, context.body));
      return reply(201, { purchaseInvoice, purchaseOrder: presentOrder(context, order) });
    }),
    route('GET /:id/payments', (context) => ({ payments: orderPayments(context, namedOrder(context)) })),
    route('POST /:id/pay', { body: orderPaymentInput }, (context) =>
      presentOrder(context, payOrder(context, namedOrder(context), context.body)),
    ),
  ],
});

export const purchasingArea = defineArea({
  prefix: '/api/procurement',
  modules: ['procurement', 'accounting'],
  routes: [
    route('GET /receipts', (context) => ({ receipts: listInView(context, receipts).toReversed() })),
    route('GET /purchase-invoices', (context) => {
      const invoices = billedInvoices(context, context.query.purchaseOrderId).map(({ invoice }) => invoice);
      return { purchaseInvoices: inView(context, invoices).toReversed() };
    }),
    route('POST /purchase-invoices/:id/landed-cost', (context) => {
      const invoice = presentInvoice(context, getInScope(context, purchaseInvoices, context.params.id));
      // A repeated retry must not add the charges twice.
      if (invoice.landedCost?.status !== 'failed') return { landedCost: invoice.landedCost };
      const order = purchaseOrders.get(context, invoice.purchaseOrderId);
      return { landedCost: applyLandedCost(context, order, invoice).landedCost };
    }),
    route('POST /suppliers', { body: partyInput }, (context) => {
      const supplier = vendors.insert(context, { status: 'active', ...context.body });
      return reply(201, { ...supplier, supplierId: supplier.vendorId });
    }),
  ],
});
