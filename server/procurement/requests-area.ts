/*
 * Serves order requests over HTTP: listing and saving them, turning their lines into a draft
 * purchase order, and cancelling them. Conversion and cancelling both go through presentRequest,
 * because the stored record does not say what has been ordered. A request is editable only as a
 * draft and can be ordered only once submitted, which keeps its line ids fixed while orders refer
 * to them.
 */
import { today } from '#contract/calendar-day.ts';
import { chargedTaxRate } from '#contract/inventory/charged-tax.ts';
import {
  conversionInput,
  type ConversionInput,
  orderRequestInput,
  type RequestedLine,
} from '#contract/procurement/order-request.ts';
import { defineArea } from '#server/platform/area.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { serve } from '#server/platform/serve.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items } from '#server/stock/items.ts';
import { nextYearlyNumber, orderRequests, type RequestRecord } from './procurement-records.ts';
import { presentRequest } from './request-standing.ts';
import { createOrder } from './save-order.ts';

/** What the order's own editor fills in when the item is picked there. */
function catalogueFacts(context: MemberContext, { itemId, itemName }: RequestedLine) {
  const item = items.find(context, itemId);
  const detail = item?.description?.trim();
  const description = detail && detail !== itemName ? `${itemName}\n${detail}` : itemName;
  return { itemId: item?.itemId, taxRate: item && chargedTaxRate(item), description };
}

function orderFromRequest(context: MemberContext, request: RequestRecord, input: ConversionInput) {
  // This is the stored status, which stays submitted after a partial order, so further orders can
  // follow until nothing is open.
  if (request.status !== 'submitted')
    refuse(409, 'request_not_open', [
      'Only a submitted request can be ordered.',
      'Ni ombi lililowasilishwa pekee linaloweza kuagizwa.',
    ]);
  // Quantities are checked line by line against what is open. With 10 open, two entries of 6 for
  // the same line would each pass and order 12.
  if (new Set(input.lines.map((line) => line.orderRequestLineId)).size < input.lines.length) {
    refuse(400, 'line_repeated', ['A line is named twice.', 'Mstari mmoja umetajwa mara mbili.']);
  }
  const { orderRequestId, orderRequestNumber, branchId, lines: requested } = presentRequest(context, request);
  const lines = input.lines.map((taken) => {
    const line = requested.find(({ orderRequestLineId }) => orderRequestLineId === taken.orderRequestLineId);
    if (!line)
      refuse(400, 'line_not_found', ['A line is not on this request.', 'Mstari mmoja haupo kwenye ombi hili.']);
    if (taken.quantity > line.quantityOpen)
      refuse(409, 'over_ordered', [
        `More than is open to order for ${line.itemName}`,
        `Ni zaidi ya kinachoweza kuagizwa kwa ${line.itemName}`,
      ]);
    // The catalogue facts are spread after the caller's values and replace them.
    // orderRequestLineId stays from the caller's line and is what later ties the ordered quantity
    // to the request.
    return { ...taken, ...catalogueFacts(context, line), unitOfMeasure: line.unitOfMeasure, note: line.note };
  });
  return createOrder(context, { ...input, lines, branchId, orderRequestId, orderRequestNumber });
}

export const requestsArea = defineArea({
  modules: ['procurement'],
  routes: [
    serveCollection(orderRequests, {
      path: '/procurement/order-requests',
      listKey: 'orderRequests',
      omit: ['delete'],
      body: orderRequestInput,
      present: presentRequest,
      prepare(context, input, previous) {
        if (previous && previous.status !== 'draft')
          refuse(409, 'request_not_draft', [
            'Only a draft request can be edited.',
            'Ni rasimu ya ombi pekee inayoweza kuhaririwa.',
          ]);
        // Line ids are drawn anew on each save, which breaks no link since a draft has no orders
        // yet. Number and requester are kept from the first save, so an edit by someone else
        // changes neither.
        return {
          ...input,
          branchId: input.branchId === 'main' ? undefined : input.branchId,
          orderRequestNumber: previous?.orderRequestNumber ?? nextYearlyNumber(context, 'REQ', today()),
          requestedByName: previous?.requestedByName ?? context.member.fullName,
          lines: input.lines.map((line) => ({
            ...line,
            orderRequestLineId: newId('line'),
            sku: items.find(context, line.itemId)?.sku,
          })),
        };
      },
    }),
    serve('POST /procurement/order-requests/:orderRequestId/purchase-orders', { body: conversionInput }, (context) => {
      const request = getInScope(context, orderRequests, context.params.orderRequestId);
      const purchaseOrder = orderFromRequest(context, request, context.body);
      // Presented after the order is made, so the reply already shows the reduced open quantities.
      // Ordering leaves the request record itself unchanged, so it need not be read again.
      return reply(201, { purchaseOrder, orderRequest: presentRequest(context, request) });
    }),
    // Orders already made from the request stand; only what is still open is given up.
    serve('POST /procurement/order-requests/:orderRequestId/cancel', (context) => {
      const { orderRequestId: id } = context.params;
      // The derived status is needed here, as the stored one does not turn to ordered when orders
      // are made.
      const { status, orderRequestNumber: summary } = presentRequest(context, getInScope(context, orderRequests, id));
      if (status === 'ordered')
        refuse(409, 'request_ordered', [
          'Everything on this request has been ordered.',
          'Kila kitu kwenye ombi hili kimeshaagizwa.',
        ]);
      recordAudit(context, { entityType: 'order_request', entityId: id, action: 'cancelled', summary });
      return presentRequest(context, orderRequests.update(context, id, { status: 'cancelled' }));
    }),
  ],
});
