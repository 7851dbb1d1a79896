/*
 * Records goods that arrive on a purchase order and goods that go back, in one call that moves
 * stock, writes receipts and updates the order. `receiveGoods` splits the entries by sign, checks
 * both halves against what is open, and only then moves goods, so a request that asks for too much
 * leaves nothing half done. Receipts keep the movement behind each part, and a later return uses
 * it to undo that very arrival. Loading the module also registers a handler with the stock
 * disposals, which sends unbilled goods back through the same function.
 */
import { today } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { inItemUnit } from '#contract/inventory/counted-units.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy, toMinorUnits } from '#contract/money.ts';
import { isPlaced, type OpenLine, poRemainingLines, poReturnableLines } from '#contract/procurement/order-progress.ts';
import type { OrderLine, PurchaseOrder, ReceiptInput } from '#contract/procurement/purchase-order.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { dayAfterCount, linkTypedLines } from '#server/accounting/documents/typed-lines.ts';
import { itemNamed } from '#server/inventory/catalog.ts';
import { takeUnbilledBack } from '#server/inventory/dispose-stock.ts';
import { firstArrivalOn, tellArrival } from '#server/inventory/new-items.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { members } from '#server/platform/company/members.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInEnglish, statusInSwahili } from '#server/platform/status-words.ts';
import { newId } from '#server/platform/store/ids.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { receiveStock, takeBackReceipt, transferStock } from '#server/stock/move-stock.ts';
import { isOpenPlace, placesFor } from '#server/stock/places.ts';
import { momentOf } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { type Arrival, arrivalsOf, changeLoss, isLost } from './arrivals.ts';
import { presentOrder } from './order-standing.ts';
import { type OrderRecord, purchaseOrders, receipts, type StockedPart } from './procurement-records.ts';
import { changeOrder } from './save-order.ts';

/** Pairs each entry with its order line, and refuses one that asks for more than is open. */
export function matchOpenLines<Entry extends { purchaseOrderLineId: string; quantity: number }>(
  order: Pick<PurchaseOrder, 'status' | 'lines'>,
  openLines: readonly OpenLine[],
  entries: readonly Entry[],
  refuseExcess: (line: OrderLine) => never,
): (Entry & { line: OrderLine })[] {
  // Checked before the entries are looked at, so even an empty list is refused on an order that is
  // not placed.
  if (!isPlaced(order))
    refuse(409, 'order_not_placed', [
      `This order is ${statusInEnglish(order.status)}: approve or reinstate it first.`,
      `Hali ya oda hii ni "${statusInSwahili(order.status)}": iidhinishe au irejeshe kwanza.`,
    ]);
  // The rest is shared by all entries: of 10 open, an entry of 6 leaves 4, and a second one of 5
  // for the same line is refused. A line that is not among the open ones counts as 0.
  const left = new Map(openLines.map(({ purchaseOrderLineId, open }) => [purchaseOrderLineId, open]));
  return entries.map((entry) => {
    const id = entry.purchaseOrderLineId;
    const line = order.lines.find(({ purchaseOrderLineId }) => purchaseOrderLineId === id);
    if (!line) refuse(400, 'line_not_found', ['A line is not on this order.', 'Mstari mmoja haupo kwenye oda hii.']);
    // Without rounding, 0.3 − 0.1 − 0.2 ends a hair below zero and the last entry would be
    // refused.
    const rest = roundQuantity((left.get(id) ?? 0) - entry.quantity);
    if (rest < 0) refuseExcess(line);
    left.set(id, rest);
    return { ...entry, line };
  });
}

/**
 * A line without an item id was only typed, which is not the same as deleted.
 */
const isDeleted = (context: TenantContext, { itemId }: OrderLine) => Boolean(itemId) && !items.find(context, itemId);

/** A package's cost is shared among its components by what each costs, in shillings. */
function partsOf(context: TenantContext, line: OrderLine): StockedPart[] {
  const { itemId, itemName, unitOfMeasure: unit = 'pcs' } = line;
  if (isDeleted(context, line))
    refuse(409, 'item_deleted', [
      `${itemName} was deleted from Inventory. Enter it there again, counted in ${unit}, and then record the receipt.`,
      `${itemName} ilifutwa kwenye Stoki. Iingize tena huko, ikihesabiwa kwa ${unit}, kisha urekodi mapokezi.`,
    ]);
  const parts = stockedParts(context, itemId, 1);
  // A component without a cost weighs as if one unit cost 1 shilling, so the sum below cannot be
  // zero when costs are missing. With 2 units at 3000 and 1 at 4000 the weights are 6000 and 4000,
  // and the shares 0.6 and 0.4.
  const weightOf = ({ item, quantity }: (typeof parts)[number]) =>
    quantity * (item.standardCost * shillingsPerUnit(context, item.currencyCode) || 1);
  const whole = sumBy(parts, weightOf);
  return parts.map((part) => ({ itemId: part.item.itemId, perUnit: part.quantity, costShare: weightOf(part) / whole }));
}

/** Goods that come, or that go again in a negative quantity. */
interface Delivery extends Omit<Arrival, 'purchaseOrderLineId' | 'parts'> {
  /**
   * Must be the same object as in the lines of the order, because `receiveGoods` adds up the
   * quantities by identity.
   */
  line: OrderLine;
  /**
   * For goods that go back, these are the parts of the original arrival, with its movement ids.
   */
  parts: StockedPart[];
}

/** What is taken back leaves the places where it arrived, the latest first. */
function departures(
  context: TenantContext,
  order: OrderRecord,
  { line, quantity, from }: { line: OrderLine; quantity: number; from: string | undefined },
): Delivery[] {
  // With arrivals of 4 and then 6, taking back 7 gives −6 from the later and −1 from the earlier.
  // The caller has already checked the quantity against the order, so a rest at the end means that
  // receipts are missing.
  let left = quantity;
  const taken = arrivalsOf(context, order)
    .filter(({ purchaseOrderLineId }) => purchaseOrderLineId === line.purchaseOrderLineId)
    .filter(({ place }) => !from || place.warehouseId === from)
    .toReversed()
    .flatMap(({ place, parts, quantity: came }) => {
      const gone = Math.min(left, came);
      left = roundQuantity(left - gone);
      return gone > 0 ? [{ place, parts, line, quantity: -gone }] : [];
    });
  if (left > 0)
    refuse(409, 'receipt_missing', [
      `The receipt of ${line.itemName} is missing, so nobody can tell where it arrived. Adjust its stock instead.`,
      `Rekodi ya mapokezi ya ${line.itemName} haipo, kwa hiyo haijulikani zilifika wapi. Badala yake, rekebisha stoki ya bidhaa hii.`,
    ]);
  return taken;
}

/**
 * Moves every part of one delivery and returns the parts with the ids of the new movements, which
 * go into the receipt. There are three cases: goods that were lost since they came, goods that go
 * back, and goods that come in.
 */
function moveGoods(
  context: TenantContext,
  order: OrderRecord,
  { receiptId, receivedAt: occurredAt, isReturn }: { receiptId: string; receivedAt: string; isReturn: boolean },
  delivery: Delivery,
): StockedPart[] {
  const { line, place, quantity } = delivery;
  const details = {
    occurredAt,
    narration: `${order.purchaseOrderNumber} · ${order.supplierName}`,
    source: { type: 'goods_receipt', id: receiptId },
  };
  return delivery.parts.map((part) => {
    const { itemId, perUnit, costShare, movementId = '' } = part;
    const moved = Math.abs(quantity) * perUnit;
    // Nothing is left in stock to take, so the value comes off the loss instead. `quantity` is
    // negative here, and so is the cost: −4 × 20,000 gives −80,000.
    if (quantity < 0 && isLost(context, movementId)) {
      const { narration, source } = details;
      const cost = toMinorUnits(quantity * line.unitCost * costShare * order.exchangeRate);
      changeLoss(context, cost, { narration, source, branchId: order.branchId });
      return part;
    }
    if (quantity < 0) {
      // Stands after the spread so that it replaces the date in `details`: a return to the
      // supplier has its own moment, while the correction of a mistake passes none.
      const back = { ...details, quantity: moved, occurredAt: isReturn ? occurredAt : undefined };
      return { ...part, movementId: takeBackReceipt(context, movementId, back).id };
    }
    // The cost of one unit of the component. A package at 10,000 with a share of 0.6 for 2 units
    // gives 3000 each. The item's own currency gets this cost only if it is that of the order, and
    // the books always get it at the order's rate.
    const cost = (line.unitCost * costShare) / perUnit;
    const received = receiveStock(context, {
      ...details,
      ...place,
      itemId,
      quantity: moved,
      unitCost: items.get(context, itemId).currencyCode === order.currencyCode ? cost : undefined,
      bookCost: cost * order.exchangeRate,
      movementType: 'purchase_receipt',
      counterBranchId: order.branchId,
    });
    return { ...part, movementId: received.id };
  });
}

/**
 * When the goods came, where Accounting's note of them, which is saved just before, says so. One that an earlier receipt
 * has followed is for other goods.
 */
function dayOnNote(context: TenantContext, order: OrderRecord, deliveries: readonly Delivery[]): string | undefined {
  // Without an earlier receipt this is empty, which sorts before any timestamp, so no note is
  // ruled out by its age.
  const earlier = receipts.latest(context, 1, { purchaseOrderId: order.purchaseOrderId })[0]?.createdAt ?? '';
  // Sorted, so that the note matches whatever the order of its lines. Quantities and names must
  // agree on all of them, or the note is taken to be for other goods.
  const named = (goods: string[]) => goods.toSorted().join('\n');
  const came = named(deliveries.map(({ line, quantity }) => `${quantity} ${line.itemName}`));
  const notes = documents.list(
    context,
    { documentType: 'grn' },
    { search: { text: order.purchaseOrderNumber, fields: ['subject'] } },
  );
  return notes.findLast(
    (note) =>
      note.status !== 'voided' &&
      note.updatedAt > earlier &&
      named(note.lines.map(({ description, quantity }) => `${quantity} ${description}`)) === came,
  )?.issueDate;
}

/** Once all of it was taken back, the order is as before its first delivery. One that was cancelled stays so. */
function standingOf({ status }: OrderRecord, lines: OrderLine[], receivedAt: string) {
  const isCancelled = status === 'cancelled';
  if (lines.every((line) => line.quantityReceived === 0)) {
    // On a cancelled order only the status it would return to changes, so reinstating it leads to
    // `approved` and not to a partial delivery that no longer exists.
    const standing = isCancelled ? ({ statusBeforeCancel: 'approved' } as const) : ({ status: 'approved' } as const);
    return { ...standing, receivedAt: undefined };
  }
  if (isCancelled) return { receivedAt };
  const isWhole = poRemainingLines({ lines }).length === 0;
  return { receivedAt, status: isWhole ? 'fully_received' : 'partially_received' } as const;
}

/**
 * What nobody has billed yet goes back through its order, the latest first: it was never owed. Goods that had been sent on
 * to this shop leave from the one where they came.
 */
takeUnbilledBack((context, { itemId, supplierId, warehouseId, quantity: wanted, narration }) => {
  // Counts down across all orders of the supplier: what the newest cannot cover is sought in the
  // next.
  let left = wanted;
  const orders = purchaseOrders.list(context, { supplierId }, { descending: true });
  return orders
    .filter((order) => supplierId && isPlaced(order))
    .flatMap((order) => {
      const returnable = new Map(
        poReturnableLines(presentOrder(context, order)).map((line) => [line.purchaseOrderLineId, line.open]),
      );
      const isHere = ({ place }: Arrival) => place.warehouseId === warehouseId;
      const arrivals = arrivalsOf(context, order).filter(({ place }) => isOpenPlace(context, place));
      // Goods that came to this very warehouse go first, so that a transfer is needed only for the
      // rest.
      const lines = [...arrivals.filter(isHere), ...arrivals.filter((arrival) => !isHere(arrival))].flatMap(
        ({ purchaseOrderLineId, place, parts, quantity }) => {
          // Leaves out packages and lines whose unit holds several of the item, since the wanted
          // quantity counts single units.
          const isWhole = parts.length === 1 && parts[0]?.itemId === itemId && parts[0].perUnit === 1;
          const open = isWhole ? (returnable.get(purchaseOrderLineId) ?? 0) : 0;
          const quantityReceived = -Math.min(open, quantity, left);
          // One line may have several arrivals, and they share what is open on it.
          returnable.set(purchaseOrderLineId, roundQuantity(open + quantityReceived));
          left = roundQuantity(left + quantityReceived);
          return quantityReceived < 0 ? [{ purchaseOrderLineId, quantityReceived, place }] : [];
        },
      );
      // Each pass starts from the order the previous one saved. Starting from `order` again would
      // overwrite the quantities taken back for the first warehouse.
      let standing: OrderRecord = order;
      return [...Map.groupBy(lines, ({ place }) => place.warehouseId)].flatMap(([cameTo, back]) => {
        const quantity = -sumBy(back, ({ quantityReceived }) => quantityReceived);
        // `departures` takes goods only from where they arrived, so those sent on are first moved
        // back there.
        if (cameTo !== warehouseId) transferStock(context, { itemId, quantity, warehouseId, narration }, cameTo);
        const taken = receiveGoods(context, standing, { lines: back }, cameTo);
        standing = taken.order;
        const moved = taken.receipt?.lines.flatMap(({ parts }) => parts) ?? [];
        return moved.flatMap(({ movementId }) => movements.find(context, movementId) ?? []);
      });
    });
});

/**
 * Goods may be ordered by a typed name before Inventory knows them, or as an item that was deleted since. They come in as
 * the item that bears their name by then.
 */
function knownNow(context: TenantContext, order: OrderRecord): OrderRecord {
  const { lines: standing } = presentOrder(context, order);
  const lines = order.lines.map((line, place) => {
    // Once some of a typed line was received or invoiced, it stays as it is. A deleted item is
    // replaced even then, for the goods still to come.
    const isTyped = !line.itemId && line.quantityReceived === 0 && !standing[place]?.quantityInvoiced;
    const item = isTyped || isDeleted(context, line) ? itemNamed(context, line.itemName.trim()) : undefined;
    // "pcs" is what a line has as long as nobody chooses a unit.
    const unit = line.unitOfMeasure === 'pcs' ? '' : (line.unitOfMeasure ?? '');
    // The quantities on the line are not converted, so the item is taken only if one of its units
    // equals one of the line's.
    if (!item || inItemUnit(item.unitOfMeasure, 1, unit) !== 1) return line;
    return { ...line, itemId: item.itemId, sku: item.sku, unitOfMeasure: item.unitOfMeasure };
  });
  return { ...order, lines };
}

/** With a place, the goods that came there go back to the supplier now. Without, what is taken back was recorded by mistake. */
export function receiveGoods(context: MemberContext, stored: OrderRecord, input: ReceiptInput, from?: string) {
  // A copy: the new item ids reach the store only with `changeOrder` at the end, so a refusal on
  // the way leaves the order unchanged.
  const order = knownNow(context, stored);
  const { purchaseOrderId, purchaseOrderNumber, supplierName, branchId, warehouseId } = order;
  const [destination] = placesFor(context, warehouseId ? { warehouseId } : { branchId });
  const entries = input.lines.map(({ quantityReceived, ...line }) => ({ ...line, quantity: quantityReceived }));
  const arrived = matchOpenLines(
    order,
    poRemainingLines(order),
    entries.filter(({ quantity }) => quantity > 0),
    (line) =>
      refuse(409, 'over_receipt', [
        `More than is left to receive for ${line.itemName}`,
        `Ni zaidi ya kilichobaki kupokea kwa ${line.itemName}`,
      ]),
  ).map((entry) => ({ ...entry, place: destination, parts: partsOf(context, entry.line) }));
  // Returns are matched as positive quantities, against what is received and not yet invoiced.
  // Entries of 0 fall out of both halves.
  const returned = matchOpenLines(
    order,
    poReturnableLines(presentOrder(context, order)),
    entries.filter(({ quantity }) => quantity < 0).map((entry) => ({ ...entry, quantity: -entry.quantity })),
    (line) =>
      refuse(409, 'over_return', [
        `Fewer of ${line.itemName} than that were received and are not yet invoiced.`,
        `${line.itemName} zilizopokelewa ambazo bado hazina ankara ni chache kuliko hizo.`,
      ]),
  ).flatMap(({ line, quantity }) => departures(context, order, { line, quantity, from }));

  const moved: Delivery[] = [...arrived, ...returned];
  // Has to be read before the new receipts are inserted: they would count as the latest, and the
  // note saved just before them would look outdated.
  const day = dayOnNote(context, order, moved);
  const receivedAt = day && day !== today() ? momentOf(day) : now().toISOString();
  // A receipt has one place, so goods taken back from two warehouses make two receipts.
  const made = [...Map.groupBy(moved, ({ place }) => place.warehouseId).values()].flatMap((there) => {
    // Made before the goods move, because each movement names the receipt as its source.
    const receiptId = newId('receipt');
    const lines = there.map((delivery) => ({
      purchaseOrderLineId: delivery.line.purchaseOrderLineId,
      quantityReceived: delivery.quantity,
      parts: moveGoods(context, order, { receiptId, receivedAt, isReturn: from !== undefined }, delivery),
    }));
    return there.slice(0, 1).map(({ place }) =>
      receipts.insert(context, {
        receiptId,
        purchaseOrderId,
        purchaseOrderNumber,
        supplierName,
        branchId,
        place,
        receivedAt,
        receivedByUserId: members.find(context, input.receivedByUserId)?.userId ?? context.userId,
        status: 'posted',
        lines,
      }),
    );
  });

  // Only goods that came in can be the first of their item, so returns are left out.
  for (const { itemId } of arrived.flatMap(({ parts }) => parts)) {
    const arrival = { itemId, occurredAt: receivedAt };
    const first = firstArrivalOn(context, arrival);
    // What was invoiced since by a typed name, before Inventory knew it, was of these goods.
    if (first) linkTypedLines(context, items.get(context, itemId), dayAfterCount(context, itemId, first));
    tellArrival(context, arrival);
  }

  const lines = order.lines.map((line) => {
    // Returns count as negative, so the same sum raises or lowers what was received.
    const came = sumBy(moved, (entry) => (entry.line === line ? entry.quantity : 0));
    return { ...line, quantityReceived: roundQuantity(line.quantityReceived + came) };
  });
  const changes = { lines, ...standingOf(order, lines, receivedAt) };
  // The order is saved last, when the stock and the receipts stand. Only the first receipt is
  // returned, and there is none if every entry was 0.
  return { receipt: made[0], order: changeOrder(context, order, 'received', changes) };
}
