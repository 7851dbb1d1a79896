import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { inBoth } from '#contract/both-languages.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { newItemInput } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { detailText } from '#contract/manufacturing/action.ts';
import { MATCHED_INVOICE, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { inventoryItemFor, productNamed } from '#contract/manufacturing/crushing/products.ts';
import { stockFlowsOf } from '#contract/manufacturing/crushing/stock-position.ts';
import { sumBy } from '#contract/money.ts';
import { nameKey } from '#contract/name-key.ts';
import { observeDocuments } from '#server/accounting/documents/keep-books.ts';
import { createItem } from '#server/inventory/new-items.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { validate } from '#server/platform/validate.ts';
import { signedQuantity } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { undoMovements } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import { itemNamed, movedBy } from '../action-books.ts';
import type { ActionRecord } from '../action-records.ts';
import { defineActionRules } from '../action-rules.ts';
import { crushingSettings, storedSettings } from './crushing-rights.ts';
import {
  type Buyer,
  customerOf,
  invoiceNamed,
  invoicesTo,
  isSameBuyer,
  type Load,
  matchInvoices,
  matchLoads,
  quarryLines,
  releaseLoads,
  weighedLoads,
  weighedOf,
} from './weighed-loads.ts';

const WEIGHED_GOODS = 'crushing_weighed_goods';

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

/**
 * A ticket and its invoice each take the goods out, so the tonnes that both name are put back once: on the invoice's day.
 * Once that is locked, what was put back stays, and the first open day takes the difference.
 */
function putBack(
  context: TenantContext,
  invoice: AccountingDocument,
  claims: readonly { itemId: string; weighed: number }[],
): void {
  const source = { type: WEIGHED_GOODS, id: invoice.invoiceId };
  const made = movements.list(context, { referenceType: source.type, referenceId: source.id });
  const tonnesOf = (itemId: string) => sumBy(made, (moved) => (moved.itemId === itemId ? signedQuantity(moved) : 0));
  // An invoice may return from the Trash when its goods are no longer kept.
  const wanted = new Map(
    claims.flatMap(({ itemId, weighed }) => (items.find(context, itemId) ? [[itemId, weighed]] : [])),
  );
  const itemIds = [...new Set([...made.map(({ itemId }) => itemId), ...wanted.keys()])];
  if (itemIds.every((itemId) => roundQuantity((wanted.get(itemId) ?? 0) - tonnesOf(itemId)) === 0)) return;

  const occurredAt = firstOpenDay(context, invoice.issueDate);
  const isLocked = occurredAt !== invoice.issueDate;
  const whereverSold = { ...context, activeWarehouseId: undefined };
  const billed = movements.list(context, { referenceType: 'invoice_goods', referenceId: invoice.invoiceId });
  if (!isLocked) undoMovements(context, source);
  for (const itemId of itemIds) {
    const change = roundQuantity((wanted.get(itemId) ?? 0) - (isLocked ? tonnesOf(itemId) : 0));
    const moved = {
      itemId,
      quantity: Math.abs(change),
      source,
      // Another month's cost would not even out what the load takes at this month's.
      costFrom: isLocked ? undefined : billed.find((goods) => goods.itemId === itemId)?.id,
      occurredAt,
      branchId: invoice.branchId,
      warehouseId: invoice.warehouseId,
      counterAccount: ACCOUNT.costOfSales,
      narration: inBoth([
        `${invoice.referenceNumber}: already weighed out`,
        `${invoice.referenceNumber}: mzigo umeshapimwa na kutoka`,
      ]),
    };
    if (change > 0) receiveStock(whereverSold, { ...moved, movementType: 'adjustment_in' });
    else if (change < 0 && items.find(context, itemId))
      issueStock(whereverSold, { ...moved, movementType: 'adjustment_out', allowNegative: true });
  }
}

/** States anew what is put back for these invoices, and for the others of their buyers that share their loads. */
function restateWeighed(
  context: TenantContext,
  changed: readonly AccountingDocument[],
  loads: readonly Load[],
  buyers: readonly Buyer[] = changed,
): void {
  const ids = new Set(changed.map(({ invoiceId }) => invoiceId));
  const restated = new Set<string>();
  for (const buyer of buyers) {
    const claims = weighedOf(context, buyer, invoicesTo(context, buyer, changed), loads);
    for (const [invoice, ofInvoice] of Map.groupBy(claims, (claim) => claim.invoice)) {
      if (!ids.has(invoice.invoiceId) && !ofInvoice.some(({ needsMore }) => needsMore)) continue;
      restated.add(invoice.invoiceId);
      putBack(context, invoice, ofInvoice);
    }
  }
  for (const invoice of changed) if (!restated.has(invoice.invoiceId)) putBack(context, invoice, []);
}

observeDocuments((context, document, before) => {
  if (document.documentType !== 'invoice' || !storedSettings.read(context).settings) return;
  const states = before ? [document, before] : [document];
  if (states.every((state) => quarryLines(context, state).length === 0)) return;
  const loads = weighedLoads(context);
  const tiedBefore = loads.map(({ invoice }) => invoice);
  if (isInForce(document)) matchLoads(context, document, loads);
  else releaseLoads(context, document, loads);
  // What it lets go of may be for an invoice that was typed meanwhile.
  const free = loads.filter((load, place) => !load.invoice && tiedBefore[place]);
  if (free.length > 0) matchInvoices(context, free, loads, document);
  const moved = loads.flatMap((load, place) =>
    load.invoice === tiedBefore[place] ? [] : [load.invoice, tiedBefore[place] ?? ''],
  );
  const others = [...new Set(moved)].flatMap((reference) =>
    reference === nameKey(document.referenceNumber) ? [] : (invoiceNamed(context, reference) ?? []),
  );
  const buyers = before && !isSameBuyer(before, document) ? states : [document];
  restateWeighed(context, [document, ...others], loads, [...buyers, ...others]);
});

/** Those that these tickets or passes name, and those that their loads are otherwise tied to, now or before. */
function restateInvoices(context: TenantContext, ...changed: (ActionRecord | undefined)[]): void {
  const details = changed.flatMap((record) => (record ? [record.details] : []));
  const numbers = new Set(details.map((one) => nameKey(detailText(one, 'Ticket ID', 'Weighbridge ticket'))));
  const loads = weighedLoads(context);
  const own = loads.filter((load) => numbers.has(nameKey(detailText(load.details, 'Ticket ID'))));
  const before = [...details, ...own.map((load) => load.details)];
  matchInvoices(context, own, loads);
  const references = [
    ...before.flatMap((one) => [detailText(one, 'Invoice ref'), detailText(one, MATCHED_INVOICE)]),
    ...own.map(({ invoice }) => invoice),
  ];
  const invoices = [...new Set(references.map(nameKey))].flatMap((reference) => invoiceNamed(context, reference) ?? []);
  const buyers = [...invoices, ...details.map(customerOf), ...own.flatMap(({ customers }) => customers)];
  const isFirst = (buyer: Buyer, place: number) => buyers.findIndex((other) => isSameBuyer(other, buyer)) === place;
  restateWeighed(context, invoices, loads, buyers.filter(isFirst));
}

defineActionRules([TYPE.run, TYPE.mix, TYPE.ticket], { apply: moveStock });

defineActionRules([TYPE.ticket, TYPE.pass], {
  apply: (context, action, before) => restateInvoices(context, action, before),
  reverse: restateInvoices,
});
