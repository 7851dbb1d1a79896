import { WALK_IN } from '#contract/accounting/walk-in.ts';
import { inBoth } from '#contract/both-languages.ts';
import { addDays, calendarDay, startOfDay } from '#contract/calendar-day.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { type Details, detailText, entriesOf, type ItemRow, itemRows } from '#contract/manufacturing/action.ts';
import { SALE_KEYS, soldRow, vatRateIn } from '#contract/manufacturing/trade-lines.ts';
import { sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { requirePaidInMoney } from '#server/accounting/documents/cashiers.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { dayAfterCount, linkTypedLines } from '#server/accounting/documents/typed-lines.ts';
import { lineWithVatIncluded } from '#server/accounting/documents/vat-included.ts';
import { followNames } from '#server/inventory/new-items.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { followCosts, inOneRun, signedQuantity } from '#server/stock/cost-run.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { holdingAt } from '#server/stock/record-movement.ts';
import { movements, purchaseOf } from '#server/stock/stock-records.ts';
import { bookDocument, dayOf, itemNamed, movedBy, movementsOf, withStockTakenBack } from '../action-books.ts';
import { type ActionRecord, actions } from '../action-records.ts';
import {
  type CorrectedRecord,
  defineActionRules,
  requirePositive,
  requireText,
  requireVatRate,
} from '../action-rules.ts';
import { comboNamed, goodsOf, itemSold, packageNamed, type Recipe, recipesOf, takenBy } from './product-items.ts';

/** The details of a record that say what was in its combo, and what goes into whatever was made for it. */
export const [COMBO_KEY, RECIPES_KEY] = ['_combo', '_recipes'];

export const recipesIn = ({ details }: ActionRecord): Recipe[] =>
  entriesOf(details[RECIPES_KEY]).map((recipe) => ({
    name: detailText(recipe, 'name'),
    items: itemRows(recipe.items),
  }));

/** What a combo holds, or a recipe takes, may change later, and a record of before keeps what it was then. */
export function contentsNow(context: MemberContext, name: string): Details {
  const combo = comboNamed(context, name);
  const made = combo?.map((part) => part.name) ?? [name];
  return { [COMBO_KEY]: combo, [RECIPES_KEY]: recipesOf(context, made) };
}

/** How many of this item the sale's invoice takes. */
const readyIn = (context: TenantContext, sale: ActionRecord, { itemId }: Pick<Item, 'itemId'>): number =>
  sumBy(
    documents.find(context, sale.documentIds?.sale)?.lines.filter(({ productId }) => productId === itemId) ?? [],
    ({ quantity }) => quantity,
  );

/** What lies where this sale takes its goods from, besides what it has taken itself, as far as no later day needs it. */
function freeFor(context: MemberContext, action: ActionRecord, { itemId }: Pick<Item, 'itemId'>): number {
  const places = placesFor(context, movedBy(action));
  const own = action.documentIds?.sale;
  const shops = places.map(({ warehouseId }) => warehouseId);
  const later = movements
    .listFields(context, ['warehouseId', 'direction', 'quantity', 'occurredAt', 'referenceId'], {
      itemId,
      occurredAt: { from: startOfDay(addDays(dayOf(action), 1)), to: '9999' },
    })
    .filter(({ warehouseId, referenceId }) => shops.includes(warehouseId) && (!own || referenceId !== own));
  const byDay = Map.groupBy(later, ({ occurredAt }) => calendarDay(occurredAt));
  let held =
    sumBy(places, (place) => holdingAt(context, itemId, place).quantity) + readyIn(context, action, { itemId });
  let free = held;
  for (const [, moved] of [...byDay].toSorted(([one], [other]) => (one < other ? 1 : -1))) {
    held -= sumBy(moved, signedQuantity);
    free = Math.min(free, held);
  }
  return Math.max(roundQuantity(free), 0);
}

/** So much of what a record had taken before its correction. What a recipe gave back again counts for nothing. */
export const movedAgain = (context: TenantContext, { moved }: Pick<CorrectedRecord, 'moved'>, share: number) =>
  [...Map.groupBy(moved, ({ itemId }) => itemId)].flatMap(([itemId, ofItem]) => {
    const item = items.find(context, itemId);
    const quantity = roundQuantity(-sumBy(ofItem, signedQuantity) * share);
    return item && quantity > 0 ? [{ item, quantity }] : [];
  });

/** What the sale's invoice said, unless the correction names other goods or another day. */
function soldBefore(context: TenantContext, action: ActionRecord, before?: CorrectedRecord) {
  const isAsBefore =
    before && isSameName(soldRow(before.details).name, soldRow(action.details).name) && dayOf(before) === dayOf(action);
  return isAsBefore ? documents.find(context, before.documentIds?.sale)?.lines : undefined;
}

/** What a set costs that was put together from its contents, as far as Inventory holds them. */
function costOfSet(context: TenantContext, sale: ActionRecord, sets: number): number | undefined {
  const issued = movementsOf(context, sale);
  return issued.length > 0 ? -sumBy(issued, ({ bookValue }) => bookValue) / sets : undefined;
}

/** Profit by item reads it from the invoice, and what goods have cost may turn out later. */
followCosts((context, changed) => {
  for (const id of new Set(changed.map(({ referenceId }) => referenceId))) {
    const sale = actions.find(context, id);
    const invoice = documents.find(context, sale?.documentIds?.sale);
    if (sale?.actionType !== 'sale-record' || !invoice) continue;
    const lines = invoice.lines.map((line) =>
      line.productId ? line : { ...line, costPrice: costOfSet(context, sale, line.quantity) },
    );
    documents.update(context, invoice.invoiceId, { lines });
  }
});

/**
 * The one rule for what a sale takes out of stock. Its invoice takes the item or the package of that name, or else its
 * recipe is taken. Of a combo, the sets that were made ahead go first, and the rest is put together from its contents. A
 * corrected sale takes the same goods as before, whatever their names have come to mean since.
 */
function bookSale(context: MemberContext, action: ActionRecord, before?: CorrectedRecord): void {
  const { name, qty, unitPrice } = soldRow(action.details);
  const held = itemRows(action.details[COMBO_KEY] ?? comboNamed(context, name));
  const isCombo = held.length > 0;
  const earlier = soldBefore(context, action, before);
  const named = () => itemSold(context, name, isCombo) ?? (isCombo ? undefined : packageNamed(context, name));
  const known = items.find(context, earlier?.find(({ productId }) => productId)?.productId);
  const sold = known ?? (earlier && !isCombo ? undefined : named());
  const isLocked = firstOpenDay(context, dayOf(action)) !== dayOf(action);
  const setsFor = isLocked ? readyIn : freeFor;
  const recipes = recipesIn(action);
  const isPutTogether = isCombo || (!sold && recipes.length > 0);
  const ready = isPutTogether ? Math.min(sold ? setsFor(context, action, sold) : 0, qty) : qty;
  const rest = roundQuantity(qty - ready);
  const hasLeft = new Set(movementsOf(context, action).map(({ itemId }) => itemId));
  const putTogether = sumBy(earlier?.filter(({ productId }) => !productId) ?? [], ({ quantity }) => quantity);
  const parts = () =>
    before && putTogether > 0
      ? movedAgain(context, before, rest / putTogether)
      : goodsOf(context, isCombo ? held : [{ name, qty: 1 }], rest, recipes);
  for (const { item, quantity } of rest > 0 ? parts() : []) {
    if (hasLeft.has(item.itemId)) continue;
    issueStock(context, {
      ...movedBy(action),
      occurredAt: firstOpenDay(context, dayOf(action)),
      itemId: item.itemId,
      quantity,
      movementType: 'sale_issue',
      narration: name,
      allowNegative: true,
    });
  }
  const lines = [
    { description: name, quantity: ready, unitPrice, productId: sold?.itemId },
    { description: name, quantity: rest, unitPrice, costPrice: costOfSet(context, action, rest) },
  ];
  bookDocument(context, action, 'sale', {
    documentType: 'invoice',
    customerName: detailText(action.details, ...SALE_KEYS.customer) || inBoth(WALK_IN),
    lines: lines
      .filter(({ quantity }) => quantity > 0)
      .map((line) => lineWithVatIncluded(line, vatRateIn(action.details))),
  });
}

/** The day that a record's form named, else the day on which it was recorded. */
const DAY = `coalesce(nullif(substr(data ->> '$.details.Date', 1, 10), ''), date(data ->> '$.createdAt', '+3 hours'))`;

function salesSince(context: TenantContext, day: string): ActionRecord[] {
  const where = { actionType: 'sale-record', isVoided: false };
  return actions.list(context, where, { conditions: [[`${DAY} >= ?`, day]] });
}

/** Whoever it is that brings goods in, what was sold or thrown away of them before leaves the place where it was. */
export const withEveryPlace = (context: MemberContext): MemberContext => ({
  ...context,
  member: { ...context.member, accessAllBranches: true, accessAllWarehouses: true },
  activeWarehouseId: undefined,
});

const whereSold = (context: MemberContext, sale: ActionRecord): MemberContext => ({
  ...withEveryPlace(context),
  activeWarehouseId: documents.find(context, sale.documentIds?.sale)?.warehouseId,
});

/** Once there are more or fewer sets of a combo, its sales from that day on take as many as there are. */
export function shareSets(context: MemberContext, item: Item, day: string): void {
  if (!comboNamed(context, item.name)) return;
  const sales = salesSince(context, firstOpenDay(context, day)).filter(
    ({ details }) => isSameName(soldRow(details).name, item.name) && itemRows(details[COMBO_KEY]).length > 0,
  );
  const inOrder = sales.toSorted((one, other) => (dayOf(one) < dayOf(other) ? -1 : 1));
  const share = (sale: ActionRecord) => {
    const there = whereSold(context, sale);
    const [ready, { qty }] = [readyIn(context, sale, item), soldRow(sale.details)];
    const held = sumBy(placesFor(there, movedBy(sale)), (place) => holdingAt(context, item.itemId, place).quantity);
    const isShort = held < 0 && ready > 0;
    if (isShort || (held > 0 && ready < qty && freeFor(there, sale, item) > 0))
      withStockTakenBack(there, sale, () => bookSale(there, sale));
  };
  inOneRun(context, () => inOrder.forEach(share));
}

/** Whether a combo holds these goods, or a recipe takes some of them. */
export function isPartOf(sale: ActionRecord, item: Item): boolean {
  const isIt = ({ name }: ItemRow) => isSameName(name, item.name);
  return (
    itemRows(sale.details[COMBO_KEY]).some(isIt) ||
    recipesIn(sale).some(({ items }) => items.some((row) => isIt(row) && takenBy(row, item) > 0))
  );
}

/** Whether something of that name was sold since then as what its recipe takes. */
export const isSoldByRecipe = (context: TenantContext, name: string, day: string): boolean =>
  salesSince(context, day).some((sale) => recipesIn(sale).some((recipe) => isSameName(recipe.name, name)));

/** Whether these goods belong to a sale that has not taken them out yet. */
function isOwed(context: TenantContext, sale: ActionRecord, item: Item): boolean {
  const isCombo = itemRows(sale.details[COMBO_KEY]).length > 0;
  const isPart = isPartOf(sale, item);
  if (!isPart && (isCombo || !isSameName(soldRow(sale.details).name, item.name))) return false;
  // A recipe counts for nothing once the sale has goods of its own name.
  if (!isCombo && documents.find(context, sale.documentIds?.sale)?.lines[0]?.productId) return false;
  return !isPart || !movementsOf(context, sale).some(({ itemId }) => itemId === item.itemId);
}

/** What a recipe had taken for something that turns out to have been made ahead. */
function giveIngredientsBack(context: MemberContext, sale: ActionRecord): void {
  const { name } = soldRow(sale.details);
  const combo = itemRows(sale.details[COMBO_KEY]);
  const recipes = recipesIn(sale);
  const needed = goodsOf(context, combo.length > 0 ? combo : [{ name, qty: 1 }], 1, recipes);
  const spared = new Set(recipes.flatMap(({ items }) => items.map((row) => itemNamed(context, row.name)?.itemId)));
  for (const { item } of needed) spared.delete(item.itemId);
  for (const [itemId, moved] of Map.groupBy(movementsOf(context, sale), (movement) => movement.itemId)) {
    const quantity = roundQuantity(-sumBy(moved, signedQuantity));
    if (!spared.has(itemId) || quantity <= 0) continue;
    receiveStock(context, {
      ...movedBy(sale),
      occurredAt: firstOpenDay(context, dayOf(sale)),
      itemId,
      quantity,
      movementType: 'sale_return',
      costFrom: moved[0]?.id,
      narration: name,
    });
  }
}

/**
 * Goods may be sold before anything brings them into Inventory: in the morning, where the batch is typed in the evening.
 * What was sold or invoiced from that day on leaves the stock then, and what a locked month sold on the first open day.
 */
export function issueEarlierSales(context: MemberContext, item: Item, day: string): void {
  const since = dayAfterCount(context, item.itemId, day);
  linkTypedLines(context, item, since);
  for (const sale of salesSince(context, since)) {
    if (!isOwed(context, sale, item)) continue;
    const there = whereSold(context, sale);
    const isLocked = firstOpenDay(context, dayOf(sale)) !== dayOf(sale);
    if (isLocked) {
      bookSale(there, sale);
      giveIngredientsBack(there, sale);
    } else withStockTakenBack(there, sale, () => bookSale(there, sale));
  }
  shareSets(context, item, day);
  // What came back of these sales comes back into the stock.
  linkTypedLines(context, item, since, ['credit_note']);
}

/**
 * Where a counter sells, goods may come in by a purchase order after they were sold there. A package may be sold before
 * it is entered: what it holds has left since then, unless it came in or was counted later.
 */
followNames((context, item, arrivedOn) => {
  if (arrivedOn && actions.findBy(context, { actionType: 'sale-record' })) issueEarlierSales(context, item, arrivedOn);
  if (item.itemType !== 'package') return;
  const known = stockedParts(context, item.itemId, 1).map(({ item: { itemId } }) => {
    const bought = purchaseOf(context, itemId);
    return dayAfterCount(context, itemId, bought ? calendarDay(bought.occurredAt) : '');
  });
  issueEarlierSales(context, item, known.toSorted().at(-1) ?? '');
});

/** A corrected or cancelled sale may leave sets that others can take. */
function shareSetsOf(context: MemberContext, { details }: ActionRecord): void {
  const { name } = soldRow(details);
  const item = comboNamed(context, name) && itemSold(context, name, true);
  if (item) shareSets(context, item, '');
}

defineActionRules('sale-record', {
  admit: (context, details) => requirePaidInMoney(context, { paymentMethod: detailText(details, ...SALE_KEYS.method) }),
  check(details) {
    requireText(details, ...SALE_KEYS.name, 'Item');
    requirePositive(details, ...SALE_KEYS.qty, 'Qty');
    requirePositive(details, ...SALE_KEYS.unitPrice, 'Bei');
    requireVatRate(details);
  },
  complete(context, details, before) {
    const { name } = soldRow(details);
    return before && isSameName(soldRow(before.details).name, name) ? {} : contentsNow(context, name);
  },
  apply: bookSale,
  settle: shareSetsOf,
});
