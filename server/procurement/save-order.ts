/*
 * Creates and edits draft purchase orders and writes an audit entry for each change. createOrder
 * and updateOrder both prepare their lines' ids and request links first, then pass the input to
 * orderFields, which settles currency, supplier, lines and total before anything is stored.
 * changeOrder and auditOrder are the shared last steps, also usable for changes made elsewhere in
 * procurement.
 */
import { documentTotals } from '#contract/accounting/document-totals.ts';
import { firstLineOf } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import type { OrderInput, OrderLine, OrderLineInput } from '#contract/procurement/purchase-order.ts';
import { supplierIdOf, vendors } from '#server/accounting/parties/party-books.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { requireBranch } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Changes } from '#server/platform/store/collection.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items } from '#server/stock/items.ts';
import { placesFor } from '#server/stock/places.ts';
import { nextYearlyNumber, type OrderRecord, purchaseOrders } from './procurement-records.ts';

/**
 * Kept apart from OrderLineInput because updateOrder takes these two fields from the stored lines,
 * not from its input.
 */
type RequestLink = Pick<OrderLine, 'orderRequestLineId' | 'note'>;

interface NewOrder extends OrderInput, Pick<OrderRecord, 'orderRequestId' | 'orderRequestNumber'> {
  lines: (OrderLineInput & RequestLink)[];
}

const priced = ({ quantity, unitCost, taxRate = 0 }: OrderLineInput) => ({ quantity, unitPrice: unitCost, taxRate });

/**
 * An empty or missing purchaseOrderLineId gets a new id; callers blank it for lines that continue
 * nothing. quantityReceived starts at 0 on every save, which holds because only drafts are
 * rewritten.
 */
function orderLine(context: TenantContext, line: OrderLineInput & RequestLink): OrderLine {
  const item = line.itemId ? items.get(context, line.itemId) : undefined;
  return {
    purchaseOrderLineId: line.purchaseOrderLineId || newId('line'),
    itemId: item?.itemId,
    itemName: firstLineOf(line.description),
    description: line.description,
    sku: item?.sku,
    note: line.note,
    unitOfMeasure: line.unitOfMeasure || item?.unitOfMeasure,
    quantityOrdered: line.quantity,
    quantityReceived: 0,
    unitCost: line.unitCost,
    taxRate: line.taxRate ?? 0,
    lineTotal: documentTotals([priced(line)]).totalAmount,
    orderRequestLineId: line.orderRequestLineId,
  };
}

function orderFields(context: MemberContext, input: NewOrder) {
  const { currencyCode = BASE_CURRENCY, warehouseId } = input;
  // The base currency forces a rate of 1 even if another was sent. For other currencies a missing
  // or zero rate is refused below.
  const exchangeRate = currencyCode === BASE_CURRENCY ? 1 : input.exchangeRate;
  if (!exchangeRate)
    refuse(400, 'exchange_rate_required', [
      `Enter a valid exchange rate for ${currencyCode}.`,
      `Weka kiwango sahihi cha ubadilishaji wa ${currencyCode}.`,
    ]);
  const supplierId = supplierIdOf(context, input.supplierId);
  // The name in the supplier book wins over the one sent, which serves only when the book has
  // none.
  const supplierName = vendors.find(context, supplierId)?.displayName || input.supplierName;
  if (!supplierName)
    refuse(400, 'supplier_not_found', [
      'The supplier is not in the supplier book.',
      'Msambazaji hayupo kwenye orodha ya wasambazaji.',
    ]);
  // The total is computed over all lines at once, so it can differ by a cent from the sum of the
  // lineTotals, each of which rounds its own tax. adoptedAs keeps the supplier id as sent when
  // supplierIdOf answered with a different one.
  return {
    ...input,
    supplierId,
    supplierName,
    adoptedAs: supplierId === input.supplierId ? undefined : input.supplierId,
    warehouseId: warehouseId ? placesFor(context, { warehouseId })[0].warehouseId : undefined,
    currencyCode,
    exchangeRate,
    lines: input.lines.map((line) => orderLine(context, line)),
    totalAmount: documentTotals(input.lines.map(priced)).totalAmount,
  };
}

/**
 * Returns the order it was given, so callers can audit and return in one expression.
 */
export function auditOrder(context: TenantContext, order: OrderRecord, action: string): OrderRecord {
  const { purchaseOrderId: entityId, purchaseOrderNumber: summary } = order;
  recordAudit(context, { entityType: 'purchase_order', entityId, action, summary });
  return order;
}

export function changeOrder(context: TenantContext, order: OrderRecord, action: string, changes: Changes<OrderRecord>) {
  return auditOrder(context, purchaseOrders.update(context, order.purchaseOrderId, changes), action);
}

export function createOrder(context: MemberContext, input: NewOrder): OrderRecord {
  const orderDate = input.orderDate || today();
  // Ids sent by the caller are dropped, so a new order never shares line ids with the order it may
  // have been copied from.
  const lines = input.lines.map((line) => ({ ...line, purchaseOrderLineId: undefined }));
  // orderFields is evaluated first, so its refusals come before an order number is drawn. The
  // number follows the order's own date, which may lie in another year than today.
  const order = purchaseOrders.insert(context, {
    ...orderFields(context, { ...input, lines }),
    purchaseOrderNumber: nextYearlyNumber(context, 'PO', orderDate),
    // A writer without a branch of its own says "main".
    branchId: requireBranch(context, input.branchId === 'main' ? undefined : input.branchId),
    orderDate,
    status: 'draft',
  });
  return auditOrder(context, order, 'created');
}

/** A line that continues a stored one keeps its id, and stays tied to its order request. */
export function updateOrder(context: MemberContext, stored: OrderRecord, input: OrderInput): OrderRecord {
  if (stored.status !== 'draft')
    refuse(409, 'order_not_draft', [
      'Only draft purchase orders can be edited.',
      'Ni rasimu za oda za manunuzi pekee zinazoweza kuhaririwa.',
    ]);
  const continued = new Map(stored.lines.map((line) => [line.purchaseOrderLineId, line]));
  const lines = input.lines.map((line) => {
    const { purchaseOrderLineId = '', note, orderRequestLineId } = continued.get(line.purchaseOrderLineId ?? '') ?? {};
    // Each stored line can be continued once. If the input names line A twice, the first keeps the
    // id and the request link; the second finds nothing, gets an empty id and so a new one, and
    // does not count towards the request.
    continued.delete(purchaseOrderLineId);
    return { ...line, purchaseOrderLineId, note, orderRequestLineId };
  });
  const fields = orderFields(context, { ...input, lines });
  // The stored branch overrides whatever the input says. An edit that sends back the already
  // resolved supplier id yields no adoptedAs, so the stored one is kept; it is dropped once the
  // supplier changes.
  return changeOrder(context, stored, 'updated', {
    ...fields,
    branchId: stored.branchId,
    adoptedAs: fields.adoptedAs ?? (fields.supplierId === stored.supplierId ? stored.adoptedAs : undefined),
    orderDate: input.orderDate || stored.orderDate,
  });
}
