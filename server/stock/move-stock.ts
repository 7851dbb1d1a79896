import { addDays, calendarDay, formatDayFirst } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { expiryState } from '#contract/inventory/expiry.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import { refuse } from '#server/platform/refuse.ts';
import { inOneRun } from './cost-run.ts';
import { items, stockedParts } from './items.ts';
import { placesFor, type PlaceRequest, type StockContext } from './places.ts';
import { holdingAt, recordMovement, type MovementDetails } from './record-movement.ts';
import { holdings, type MovementRecord, movements, type UnitCost } from './stock-records.ts';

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

interface Receipt extends StockRequest {
  movementType: 'adjustment_in' | 'purchase_receipt' | 'sale_return';
  /** In the item's currency. With neither cost, the stock comes in at the cost that it is carried at. */
  unitCost?: number | undefined;
  /** In shillings, for a document that has restated its own currency. */
  bookCost?: number | undefined;
}

/** None where it is not known: 0 is a cost. */
function costOf(context: StockContext, { unitCost, bookCost }: Pick<Receipt, 'unitCost' | 'bookCost'>, item: Item) {
  const rate = shillingsPerUnit(context, item.currencyCode);
  const cost = unitCost ?? (bookCost === undefined ? undefined : bookCost / rate);
  return cost === undefined ? undefined : { cost, bookCost: bookCost ?? cost * rate };
}

/** What comes back, from a customer or a project, has the date that it left with. Opening stock has its own typed beside it. */
function isNewBatch({ movementType, counterAccount, costFrom, projectId }: Receipt): boolean {
  if (movementType !== 'adjustment_in') return movementType === 'purchase_receipt';
  return counterAccount !== ACCOUNT.openingBalances && !costFrom && !projectId;
}

/**
 * Once all goods are gone, so is their date. One that was typed after they had left is that of the new batch, unless it has
 * passed. What a count finds was there before.
 */
function forgetFormerExpiry(context: StockContext, item: Item, receipt: Receipt): void {
  const { itemId, updatedAt } = items.get(context, item.itemId);
  const day = calendarDay(receipt.occurredAt || now());
  const state = expiryState(item, day);
  if (!state || !isNewBatch(receipt)) return;
  // What was sold before any came, or only after these came, was of the goods that have the date.
  const last = (direction: 'in' | 'out') =>
    movements.latest(context, 1, { itemId, direction, occurredAt: { below: addDays(day, 1) } })[0];
  const wasSoldOut = () => last('in') && (last('out')?.createdAt ?? '') > updatedAt;
  if (state !== 'expired' && (receipt.countKey || !wasSoldOut())) return;
  const isHeld = holdings.list(context, { itemId }).some(({ quantity }) => quantity > 0);
  if (!isHeld) items.update(context, itemId, { expiryDate: undefined });
}

/** Debits Inventory. A purchase credits Goods Received Not Invoiced, which the supplier's bill then clears. */
export function receiveStock(context: StockContext, receipt: Receipt): MovementRecord {
  const item = stockedItem(context, receipt.itemId);
  const [place] = placesFor(context, receipt);
  const quantity = positiveQuantity(receipt.quantity);
  forgetFormerExpiry(context, item, receipt);
  return recordMovement(context, { ...receipt, quantity, item, place, cost: costOf(context, receipt, item) });
}

function refuseShortage(item: Item, available: number, missing = 0): never {
  const [left, lacking] = [available.toLocaleString('en-US'), missing.toLocaleString('en-US')];
  const words = [
    `Only ${left} of ${item.name} in stock here.${missing ? ` ${lacking} missing.` : ''}`,
    `Kuna ${left} tu za ${item.name} kwenye stoki hapa.${missing ? ` Zinakosekana ${lacking}.` : ''}`,
  ] as const;
  refuse(409, 'insufficient_stock', words, { available });
}

/**
 * Takes back what a receipt brought, at the cost that it came in at. Without a day it came by mistake, and goes on the day
 * of the receipt: as though it had never come, also when some of it was sold since. Only what is there can really go back.
 */
export function takeBackReceipt(
  context: StockContext,
  receiptId: string,
  { quantity: wanted, ...details }: MovementDetails & { quantity: number },
): MovementRecord {
  const receipt = movements.get(context, receiptId);
  const item = stockedItem(context, receipt.itemId);
  const [place] = placesFor(context, { warehouseId: receipt.warehouseId });
  const quantity = positiveQuantity(wanted);
  if (details.occurredAt) {
    const available = Math.max(holdingAt(context, item.itemId, place).quantity, 0);
    if (available < quantity) refuseShortage(item, available, roundQuantity(quantity - available));
  }
  const cost = { cost: receipt.unitCost ?? 0, bookCost: receipt.bookValue / receipt.quantity };
  const movementType = 'purchase_return';
  const occurredAt = details.occurredAt ?? firstOpenDay(context, calendarDay(receipt.occurredAt));
  const { counterBranchId } = receipt;
  const goods = { occurredAt, quantity: -quantity, item, place, cost, counterBranchId };
  const returned = { ...details, ...goods, movementType, receiptId } as const;
  return recordMovement(context, returned);
}

interface Issue extends StockRequest {
  movementType: 'adjustment_out' | 'project_issue' | 'sale_issue' | 'purchase_return' | 'transfer_out';
  /** Lets the stock go below zero, as when goods are invoiced before their receipt is recorded. */
  allowNegative?: boolean | undefined;
  /** What it takes back of a receipt, and at which cost that came. */
  receiptId?: string | undefined;
  cost?: UnitCost | undefined;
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
    .map(({ place, quantity }) => recordMovement(context, { ...issue, item, place, quantity: -quantity }));
}

/** The stock arrives at the cost at which it left. */
export function transferStock(context: StockContext, request: StockRequest, toWarehouseId: string): MovementRecord[] {
  const [place] = placesFor(context, { warehouseId: toWarehouseId });
  const item = stockedItem(context, request.itemId);
  const occurredAt = request.occurredAt || now().toISOString();
  return inOneRun(context, () =>
    issueStock(context, { ...request, occurredAt, movementType: 'transfer_out' }).flatMap((sent) => {
      if (sent.warehouseId === toWarehouseId)
        refuse(400, 'same_location', ['Choose two different locations.', 'Chagua maeneo mawili tofauti.']);
      const { id: costFrom, quantity } = sent;
      const arrival = { ...request, occurredAt, quantity, costFrom, item, place, movementType: 'transfer_in' } as const;
      return [sent, recordMovement(context, arrival)];
    }),
  );
}

/** Adds shillings to what a receipt has cost, such as its freight, from its day on. */
export function adjustReceiptCost(
  context: StockContext,
  receiptId: string,
  shillings: number,
  details: Pick<MovementDetails, 'narration' | 'source'>,
): MovementRecord {
  const {
    itemId,
    warehouseId,
    occurredAt,
    projectId,
    quantity,
    unitCost = 0,
    bookValue,
    counterBranchId,
  } = movements.get(context, receiptId);
  const item = items.get(context, itemId);
  const [place] = placesFor(context, { warehouseId });
  const rate = bookValue / (quantity * unitCost) || shillingsPerUnit(context, item.currencyCode);
  const cost = { cost: shillings / rate, bookCost: shillings };
  const movementType = 'cost_adjustment';
  const change = {
    ...details,
    item,
    place,
    occurredAt,
    projectId,
    movementType,
    quantity: 0,
    cost,
    receiptId,
    counterBranchId,
  } as const;
  return recordMovement(context, change);
}

/** Expired stock cannot be quoted or sold until it is disposed of or returned. What was sold before may be typed later. */
export function requireSellable(context: StockContext, itemId: string | undefined, soldOn?: string): void {
  for (const { item } of stockedParts(context, itemId, 1)) {
    const isHeld = () => holdings.list(context, { itemId: item.itemId }).some(({ quantity }) => quantity > 0);
    if (expiryState(item, soldOn) === 'expired' && isHeld()) {
      const day = formatDayFirst(item.expiryDate);
      refuse(409, 'item_expired', [
        `${item.name} expired on ${day}. Dispose of the stock or return it first, or correct the date if it is wrong.`,
        `Muda wa ${item.name} uliisha tarehe ${day}. Tupa stoki hiyo au irudishe kwanza, au rekebisha tarehe ikiwa si sahihi.`,
      ]);
    }
  }
}
