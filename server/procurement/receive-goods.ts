import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { isPlaced, type OpenLine, poRemainingLines } from '#contract/procurement/order-progress.ts';
import type { OrderLine, ReceiptInput } from '#contract/procurement/purchase-order.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { receiveStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { type OrderRecord, receipts, type StockedPart } from './procurement-records.ts';
import { changeOrder } from './save-order.ts';

/** Pairs each entry with its order line, and refuses one that asks for more than is open. */
export function matchOpenLines<Entry extends { purchaseOrderLineId: string; quantity: number }>(
  order: OrderRecord,
  openLines: readonly OpenLine[],
  entries: readonly Entry[],
  refuseExcess: (line: OrderLine) => never,
): (Entry & { line: OrderLine })[] {
  if (!isPlaced(order))
    refuse(409, 'order_not_placed', [
      `This order is ${order.status}: approve or reinstate it first.`,
      `Hali ya oda hii ni "${statusInSwahili(order.status)}": iidhinishe au irejeshe kwanza.`,
    ]);
  const left = new Map(openLines.map(({ purchaseOrderLineId, open }) => [purchaseOrderLineId, open]));
  return entries.map((entry) => {
    const id = entry.purchaseOrderLineId;
    const line = order.lines.find(({ purchaseOrderLineId }) => purchaseOrderLineId === id);
    if (!line) refuse(400, 'line_not_found', ['A line is not on this order.', 'Mstari mmoja haupo kwenye oda hii.']);
    const rest = roundQuantity((left.get(id) ?? 0) - entry.quantity);
    if (rest < 0) refuseExcess(line);
    left.set(id, rest);
    return { ...entry, line };
  });
}

/** A package's cost is shared among its components by what each costs, in shillings. */
function partsOf(context: TenantContext, { itemId }: OrderLine): StockedPart[] {
  const parts = stockedParts(context, itemId, 1);
  const weightOf = ({ item, quantity }: (typeof parts)[number]) =>
    quantity * (item.standardCost * shillingsPerUnit(context, item.currencyCode) || 1);
  const whole = sumBy(parts, weightOf);
  return parts.map((part) => ({ itemId: part.item.itemId, perUnit: part.quantity, costShare: weightOf(part) / whole }));
}

export function receiveGoods(context: MemberContext, order: OrderRecord, input: ReceiptInput) {
  const { purchaseOrderId, purchaseOrderNumber, supplierName, branchId, warehouseId } = order;
  const arrived = matchOpenLines(
    order,
    poRemainingLines(order),
    input.lines.map(({ purchaseOrderLineId, quantityReceived }) => ({
      purchaseOrderLineId,
      quantity: quantityReceived,
    })),
    (line) =>
      refuse(409, 'over_receipt', [
        `More than is left to receive for ${line.itemName}`,
        `Ni zaidi ya kilichobaki kupokea kwa ${line.itemName}`,
      ]),
  ).map((entry) => ({ ...entry, parts: partsOf(context, entry.line) }));
  const [place] = placesFor(context, warehouseId ? { warehouseId } : { branchId });
  const receiptId = newId('receipt');
  const receivedAt = new Date().toISOString();

  for (const { line, quantity, parts } of arrived) {
    for (const { itemId, perUnit, costShare } of parts) {
      const cost = (line.unitCost * costShare) / perUnit;
      receiveStock(context, {
        ...place,
        itemId,
        movementType: 'purchase_receipt',
        quantity: quantity * perUnit,
        unitCost: items.get(context, itemId).currencyCode === order.currencyCode ? cost : undefined,
        bookCost: cost * order.exchangeRate,
        narration: `${purchaseOrderNumber} · ${supplierName}`,
        source: { type: 'goods_receipt', id: receiptId },
      });
    }
  }

  const receipt = receipts.insert(context, {
    receiptId,
    purchaseOrderId,
    purchaseOrderNumber,
    supplierName,
    branchId,
    place,
    receivedAt,
    receivedByUserId: members.find(context, input.receivedByUserId)?.userId ?? context.userId,
    status: 'posted',
    lines: arrived.map(({ purchaseOrderLineId, quantity, parts }) => ({
      purchaseOrderLineId,
      quantityReceived: quantity,
      parts,
    })),
  });
  const lines = order.lines.map((line) => {
    const came = sumBy(arrived, (entry) => (entry.line === line ? entry.quantity : 0));
    return { ...line, quantityReceived: roundQuantity(line.quantityReceived + came) };
  });
  const status = poRemainingLines({ lines }).length > 0 ? 'partially_received' : 'fully_received';
  return { receipt, order: changeOrder(context, order, 'received', { lines, status, receivedAt }) };
}
