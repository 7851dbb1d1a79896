import { isDeepStrictEqual } from 'node:util';
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { newItemInput } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { type Details, detailText, nameKey } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { inventoryItemFor, productNamed } from '#contract/manufacturing/crushing/products.ts';
import { netTonnes, stockFlowsOf } from '#contract/manufacturing/crushing/stock-position.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { observeDocuments } from '#server/accounting/documents/keep-books.ts';
import { createItem } from '#server/inventory/new-items.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { validate } from '#server/platform/validate.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { itemNamed, movedBy } from '../action-books.ts';
import { type ActionRecord, actions, liveActions } from '../action-records.ts';
import { defineActionRules } from '../action-rules.ts';
import { crushingSettings, storedSettings } from './crushing-rights.ts';

const WEIGHED_GOODS = 'crushing_weighed_goods';

/** On a ticket that named no invoice: the invoice that was later raised for exactly its load. */
const MATCHED_INVOICE = '_invoiceRef';

/** A product's first record puts it in Inventory, and links it so that a rename keeps the item. */
function itemOfProduct(context: MemberContext, label: string) {
  const settings = crushingSettings(context);
  const product = productNamed(settings.products, label);
  if (!product) return itemNamed(context, label);
  const item =
    items.find(context, product.inventoryItemId) ??
    itemNamed(context, product.name) ??
    createItem(context, validate(newItemInput, inventoryItemFor(product.name)));
  if (item.itemId !== product.inventoryItemId) {
    const linked = { ...product, inventoryItemId: item.itemId };
    const products = settings.products.map((other) => (other === product ? linked : other));
    storedSettings.merge(context, { settings: { ...settings, products } });
  }
  return item;
}

function moveStock(context: MemberContext, action: ActionRecord): void {
  for (const { name, tonnes, flow } of stockFlowsOf(action)) {
    const item = itemOfProduct(context, name);
    if (!item || !holdsStock(item) || roundQuantity(tonnes) === 0) continue;
    const moved = {
      ...movedBy(action),
      itemId: item.itemId,
      quantity: tonnes,
      narration: action.summary,
      counterAccount: ACCOUNT.costOfSales,
    };
    // Output enters at no cost, since what it cost has been expensed.
    if (flow === 'produced' || flow === 'mixIn') {
      receiveStock(context, { ...moved, movementType: 'adjustment_in', bookCost: 0 });
    } else issueStock(context, { ...moved, movementType: 'adjustment_out', allowNegative: true });
  }
}

export function invoiceNamed(context: TenantContext, reference: string): AccountingDocument | undefined {
  if (!reference) return undefined;
  const alike = documents.list(
    context,
    { documentType: 'invoice' },
    { search: { text: reference, fields: ['referenceNumber'] } },
  );
  return alike.find(({ referenceNumber }) => nameKey(referenceNumber) === nameKey(reference));
}

/** Every ticket, with its item and the reference of its invoice: its own, its gate pass's, or a matched one. */
function weighedLoads(context: TenantContext) {
  const { products } = crushingSettings(context);
  const keyOf = (details: Details = {}, key: string) => nameKey(detailText(details, key));
  const atTheGate = new Map(
    liveActions(context, TYPE.pass).map(({ details }) => [keyOf(details, 'Weighbridge ticket'), details]),
  );
  return liveActions(context, TYPE.ticket).map(({ actionId, details }) => {
    const pass = atTheGate.get(keyOf(details, 'Ticket ID'));
    const named = keyOf(details, 'Invoice ref') || keyOf(pass, 'Invoice ref');
    return {
      actionId,
      details,
      itemId: productNamed(products, detailText(details, 'Product'))?.inventoryItemId,
      tonnes: roundQuantity(netTonnes(details)),
      invoice: named || keyOf(details, MATCHED_INVOICE),
      isMatched: !named,
      /** Whom the ticket or its gate pass names, by id and by name. */
      customers: [details, pass].flatMap((paper) => [keyOf(paper, 'Customer id'), keyOf(paper, 'Customer')]),
    };
  });
}

type Load = ReturnType<typeof weighedLoads>[number];

/** Where the search for a mixture of loads gives up, since each load can double the weights that they make up. */
const MOST_MIXED = 200;
const MOST_WEIGHTS = 20_000;

const kilograms = (tonnes: number) => Math.round(tonnes * 1000);

/** The loads that together weigh exactly this much: one alone, else the latest in a row, else the latest that do. */
function loadsWeighing(tonnes: number, loads: readonly Load[]): Load[] {
  const single = loads.findLast((load) => load.tonnes === tonnes);
  if (single) return [single];
  const wanted = kilograms(tonnes);
  const latestFirst = loads.filter((load) => load.tonnes > 0).toReversed();
  let inARow = 0;
  for (const [index, load] of latestFirst.entries()) {
    inARow += kilograms(load.tonnes);
    if (inARow === wanted) return latestFirst.slice(0, index + 1);
  }
  const madeUp = new Map<number, Load[]>([[0, []]]);
  for (const load of latestFirst.slice(0, MOST_MIXED)) {
    const before = [...madeUp];
    for (const [weight, chosen] of before) {
      const together = weight + kilograms(load.tonnes);
      if (together <= wanted && !madeUp.has(together)) madeUp.set(together, [...chosen, load]);
    }
    const found = madeUp.get(wanted);
    if (found) return found;
    if (madeUp.size > MOST_WEIGHTS) break;
  }
  return [];
}

function quarryLines(context: TenantContext, invoice: AccountingDocument) {
  const itemIds = new Set(crushingSettings(context).products.flatMap(({ inventoryItemId }) => inventoryItemId ?? []));
  return invoice.lines.flatMap(({ productId: itemId = '', quantity }) =>
    itemIds.has(itemId) ? { itemId, quantity } : [],
  );
}

/** A ticket and its invoice each take the goods out, so the tonnes that both name are put back once. */
function offsetWeighedGoods(context: TenantContext, invoice: AccountingDocument): void {
  const sold = isInForce(invoice) ? quarryLines(context, invoice) : [];
  // An invoice may return from the Trash when its goods are no longer kept.
  const lines = sold.filter(({ itemId }) => items.find(context, itemId));
  const loads = lines.length > 0 ? weighedLoads(context) : [];
  const own = loads.filter((load) => load.invoice === nameKey(invoice.referenceNumber));
  const wanted = [...Map.groupBy(lines, ({ itemId }) => itemId)].flatMap(([itemId, ofItem]) => {
    const weighed = sumBy(own, (load) => (load.itemId === itemId ? load.tonnes : 0));
    const invoiced = sumBy(ofItem, (line) => line.quantity);
    const quantity = roundQuantity(Math.min(weighed, invoiced));
    return quantity > 0 ? { itemId, quantity } : [];
  });
  const source = { type: WEIGHED_GOODS, id: invoice.invoiceId };
  const made = movements
    .list(context, { referenceType: source.type, referenceId: source.id })
    .map(({ itemId, quantity }) => ({ itemId, quantity }));
  if (isDeepStrictEqual(made, wanted)) return;
  const whereverSold = { ...context, activeWarehouseId: undefined };
  const billed = movements.list(context, { referenceType: 'invoice_goods', referenceId: invoice.invoiceId });
  undoMovements(context, source);
  for (const goods of wanted) {
    receiveStock(whereverSold, {
      ...goods,
      source,
      costFrom: billed.find(({ itemId }) => itemId === goods.itemId)?.id,
      occurredAt: firstOpenDay(context, invoice.issueDate),
      branchId: invoice.branchId,
      warehouseId: invoice.warehouseId,
      movementType: 'adjustment_in',
      counterAccount: ACCOUNT.costOfSales,
      narration: inBoth([
        `${invoice.referenceNumber}: already weighed out`,
        `${invoice.referenceNumber}: mzigo umeshapimwa kutoka`,
      ]),
    });
  }
}

function setMatch(context: TenantContext, load: Load, reference?: string): void {
  const { [MATCHED_INVOICE]: _earlier, ...details } = load.details;
  actions.update(context, load.actionId, {
    details: reference ? { ...details, [MATCHED_INVOICE]: reference } : details,
  });
}

/**
 * An invoice that no ticket names is for the latest unbilled loads of its product that weigh exactly as much: those of
 * its customer, or else those that name nobody. Once its quantity is corrected it may be for others.
 */
function matchLoads(context: TenantContext, invoice: AccountingDocument): void {
  const lines = quarryLines(context, invoice);
  const loads = lines.length > 0 ? weighedLoads(context) : [];
  const reference = nameKey(invoice.referenceNumber);
  const matched = loads.filter((load) => load.invoice === reference);
  if (matched.some((load) => !load.isMatched)) return;
  const buyer = [invoice.customerId, invoice.customerName].flatMap((text) => (text ? nameKey(text) : []));
  function loadsFor(quantity: number, free: Load[]): Load[] {
    const own = free.filter(({ customers }) => customers.some((customer) => buyer.includes(customer)));
    const possible = free.filter((load) => own.includes(load) || !load.customers.some(Boolean));
    const forBuyer = loadsWeighing(quantity, own);
    return forBuyer.length > 0 ? forBuyer : loadsWeighing(quantity, possible);
  }
  for (const [itemId, ofItem] of Map.groupBy(lines, (line) => line.itemId)) {
    const before = matched.filter((load) => load.itemId === itemId);
    if (roundQuantity(sumBy(before, ({ tonnes }) => tonnes) - sumBy(ofItem, ({ quantity }) => quantity)) === 0)
      continue;
    const free = [...loads.filter((load) => !load.invoice && load.itemId === itemId), ...before];
    const chosen = new Set<Load>();
    for (const { quantity } of ofItem) {
      const found = loadsFor(
        quantity,
        free.filter((load) => !chosen.has(load)),
      );
      for (const load of found) chosen.add(load);
    }
    if (chosen.size === 0) continue;
    for (const load of before) if (!chosen.has(load)) setMatch(context, load);
    for (const load of chosen) if (!before.includes(load)) setMatch(context, load, reference);
  }
}

/** Frees the loads of a voided or deleted invoice for the one that replaces it. */
function releaseLoads(context: TenantContext, invoice: AccountingDocument): void {
  if (quarryLines(context, invoice).length === 0) return;
  for (const load of weighedLoads(context)) {
    if (load.details[MATCHED_INVOICE] === nameKey(invoice.referenceNumber)) setMatch(context, load);
  }
}

observeDocuments((context, document) => {
  if (document.documentType !== 'invoice' || !storedSettings.read(context).settings) return;
  if (isInForce(document)) matchLoads(context, document);
  else releaseLoads(context, document);
  offsetWeighedGoods(context, document);
});

/** The invoices that these tickets or passes name, and those that their loads are otherwise tied to. */
function restateInvoices(context: TenantContext, ...changed: (ActionRecord | undefined)[]): void {
  const details = changed.flatMap((record) => (record ? [record.details] : []));
  const numberOf = (one: Details) => nameKey(detailText(one, 'Ticket ID', 'Weighbridge ticket'));
  const numbers = new Set(details.map(numberOf).filter(Boolean));
  const tied = liveActions(context, TYPE.ticket, TYPE.pass)
    .map((record) => record.details)
    .filter((other) => numbers.has(numberOf(other)));
  const references = [...details, ...tied].flatMap((one) => [
    detailText(one, 'Invoice ref'),
    detailText(one, MATCHED_INVOICE),
  ]);
  for (const reference of new Set(references)) {
    const invoice = invoiceNamed(context, reference);
    if (invoice) offsetWeighedGoods(context, invoice);
  }
}

defineActionRules([TYPE.run, TYPE.mix, TYPE.ticket], { apply: moveStock });

defineActionRules([TYPE.ticket, TYPE.pass], {
  apply: (context, action, before) => restateInvoices(context, action, before),
  reverse: restateInvoices,
});
