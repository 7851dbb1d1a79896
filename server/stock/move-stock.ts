import { expiryState } from '#contract/inventory/expiry.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { sumBy } from '#contract/money.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { refuse } from '#server/platform/refuse.ts';
import { items, stockedParts } from './items.ts';
import type { Holding, HoldingChange } from './moving-average.ts';
import { placesFor, type PlaceRequest, type StockContext } from './places.ts';
import { holdingAt, recordMovement, type MovementDetails } from './record-movement.ts';
import { holdings, type MovementRecord, type Place } from './stock-records.ts';

interface StockRequest extends PlaceRequest, MovementDetails {
  itemId: string;
  quantity: number;
}

function stockedItem(context: StockContext, itemId: string): Item {
  const item = items.get(context, itemId);
  return holdsStock(item)
    ? item
    : refuse(400, 'item_not_stocked', [`${item.name} holds no stock.`, `${item.name} haina stoki.`]);
}

function positiveQuantity(quantity: number): number {
  const rounded = roundQuantity(quantity);
  return rounded > 0
    ? rounded
    : refuse(400, 'invalid_quantity', ['The quantity must be at least 0.001.', 'Idadi lazima iwe angalau 0.001.']);
}

/** The cost at this place, else wherever the item has one, else its cost price. */
function knownCost(context: StockContext, item: Item, place: Place): Omit<Holding, 'quantity'> {
  const here = holdingAt(context, item.itemId, place);
  if (here.cost > 0 || here.quantity > 0) return here;
  const elsewhere = holdings.list(context, { itemId: item.itemId }).find(({ cost }) => cost > 0);
  return (
    elsewhere ?? { cost: item.standardCost, bookCost: item.standardCost * shillingsPerUnit(context, item.currencyCode) }
  );
}

function changeAt(quantity: number, { cost, bookCost }: Omit<Holding, 'quantity'>): HoldingChange {
  return { quantity, value: quantity * cost, bookValue: quantity * bookCost };
}

interface Receipt extends StockRequest {
  movementType: 'adjustment_in' | 'purchase_receipt' | 'sale_return';
  /** In the item's currency. With neither cost, the stock comes in at the cost that it is carried at. */
  unitCost?: number | undefined;
  /** In shillings, for a document that has restated its own currency. */
  bookCost?: number | undefined;
}

function costOf(context: StockContext, receipt: Omit<Receipt, 'movementType'>, item: Item, place: Place) {
  const rate = shillingsPerUnit(context, item.currencyCode);
  const cost = receipt.unitCost ?? (receipt.bookCost === undefined ? undefined : receipt.bookCost / rate);
  return cost === undefined ? knownCost(context, item, place) : { cost, bookCost: receipt.bookCost ?? cost * rate };
}

/** Debits Inventory. A purchase credits Goods Received Not Invoiced, which the supplier's bill then clears. */
export function receiveStock(context: StockContext, receipt: Receipt): MovementRecord {
  const item = stockedItem(context, receipt.itemId);
  const [place] = placesFor(context, receipt);
  const change = changeAt(positiveQuantity(receipt.quantity), costOf(context, receipt, item, place));
  return recordMovement(context, { ...receipt, item, place, change });
}

function refuseShortage(item: Item, available: number, missing?: number): never {
  const words = [
    `Only ${available} of ${item.name} in stock here.${missing ? ` ${missing} missing.` : ''}`,
    `Kuna ${available} tu za ${item.name} kwenye stoki hapa.${missing ? ` Zinakosekana ${missing}.` : ''}`,
  ] as const;
  refuse(409, 'insufficient_stock', words, { available });
}

/** Takes back what a purchase receipt brought by mistake, at the cost that it came in at. */
export function takeBackReceipt(context: StockContext, receipt: Omit<Receipt, 'movementType'>): MovementRecord {
  const item = stockedItem(context, receipt.itemId);
  const [place] = placesFor(context, receipt);
  const quantity = positiveQuantity(receipt.quantity);
  const available = Math.max(holdingAt(context, item.itemId, place).quantity, 0);
  if (available < quantity) refuseShortage(item, available, roundQuantity(quantity - available));
  const change = changeAt(-quantity, costOf(context, receipt, item, place));
  return recordMovement(context, { ...receipt, item, place, movementType: 'purchase_return', change });
}

interface Issue extends StockRequest {
  movementType: 'adjustment_out' | 'project_issue' | 'sale_issue' | 'purchase_return' | 'transfer_out';
  /** Lets the stock go below zero, as when goods are invoiced before their receipt is recorded. */
  allowNegative?: boolean | undefined;
}

/** Credits Inventory at the carried cost. Without a named place it draws on each place of the branch in turn. */
export function issueStock(context: StockContext, issue: Issue): MovementRecord[] {
  const item = stockedItem(context, issue.itemId);
  const places = placesFor(context, issue);
  let remaining = positiveQuantity(issue.quantity);
  const draws = places.map((place) => {
    const quantity = Math.min(remaining, Math.max(holdingAt(context, item.itemId, place).quantity, 0));
    remaining = roundQuantity(remaining - quantity);
    return { place, quantity };
  });
  if (remaining > 0 && !issue.allowNegative) {
    refuseShortage(item, roundQuantity(sumBy(draws, (draw) => draw.quantity)));
  }

  return draws
    .map(({ place, quantity }, index) => ({
      place,
      quantity: index === 0 ? roundQuantity(quantity + remaining) : quantity,
    }))
    .filter(({ quantity }) => quantity > 0)
    .map(({ place, quantity }) =>
      recordMovement(context, { ...issue, item, place, change: changeAt(-quantity, knownCost(context, item, place)) }),
    );
}

/** The stock arrives at the cost at which it left. */
export function transferStock(context: StockContext, request: StockRequest, toWarehouseId: string): MovementRecord[] {
  const [place] = placesFor(context, { warehouseId: toWarehouseId });
  const item = stockedItem(context, request.itemId);
  return issueStock(context, { ...request, movementType: 'transfer_out' }).flatMap((sent) => {
    if (sent.warehouseId === toWarehouseId)
      refuse(400, 'same_location', ['Choose two different locations.', 'Chagua maeneo mawili tofauti.']);
    const change = { quantity: sent.quantity, value: sent.quantity * (sent.unitCost ?? 0), bookValue: -sent.bookValue };
    return [sent, recordMovement(context, { ...request, item, place, movementType: 'transfer_in', change })];
  });
}

/** Adds shillings to the value of the stock held, such as a landed cost, and leaves its quantity. */
export function adjustStockValue(
  context: StockContext,
  request: Omit<StockRequest, 'quantity'>,
  shillings: number,
): MovementRecord {
  const item = stockedItem(context, request.itemId);
  const [place] = placesFor(context, request);
  const change = { quantity: 0, value: shillings / shillingsPerUnit(context, item.currencyCode), bookValue: shillings };
  return recordMovement(context, { ...request, item, place, movementType: 'cost_adjustment', change });
}

/** Expired stock cannot be quoted or sold until it is disposed of or returned. */
export function requireSellable(context: StockContext, itemId: string | undefined): void {
  for (const { item } of stockedParts(context, itemId, 1)) {
    const isHeld = () => holdings.list(context, { itemId: item.itemId }).some(({ quantity }) => quantity > 0);
    if (expiryState(item) === 'expired' && isHeld()) {
      refuse(409, 'item_expired', [
        `${item.name} has expired. Dispose of the stock or return it first.`,
        `Muda wa ${item.name} umeisha. Tupa stoki hiyo au irudishe kwanza.`,
      ]);
    }
  }
}
