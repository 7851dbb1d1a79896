import { inBoth } from '#contract/both-languages.ts';
import { addDays, calendarDay, startOfDay } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { roundQuantity } from '#contract/inventory/stock.ts';
import { type Details, detailText, itemRows } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { sumBy } from '#contract/money.ts';
import { isSameName } from '#contract/name-key.ts';
import { dayAfterCount } from '#server/accounting/documents/typed-lines.ts';
import { followNames } from '#server/inventory/new-items.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { signedQuantity } from '#server/stock/cost-run.ts';
import { items, stockedParts } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { holdingAt } from '#server/stock/record-movement.ts';
import { holdings, movements } from '#server/stock/stock-records.ts';
import { dayOf, itemNamed, movedBy, movementsOf, withStockTakenBack } from '../action-books.ts';
import { type ActionRecord, actions, liveActions } from '../action-records.ts';
import { type CorrectedRecord, defineActionRules, requirePositive } from '../action-rules.ts';
import {
  COMBO_KEY,
  contentsNow,
  isPartOf,
  movedAgain,
  RECIPES_KEY,
  recipesIn,
  withEveryPlace,
} from './counter-sales.ts';
import { orders, recordsOfOrder } from './order-records.ts';
import { goodsOf, ingredientsOf, packageNamed } from './product-items.ts';

const isScrap = (details: Details) => detailText(details, 'Outcome') === 'Scrap';

/**
 * Of an order, scrapped goods had come into stock on the day on which its batch was closed. Without one they are what lies
 * there.
 */
function isFromStock(context: MemberContext, details: Details, day: string): boolean {
  if (!isScrap(details)) return false;
  const named = orders.findBy(context, { orderNumber: detailText(details, ORDER_KEY) });
  if (named) return recordsOfOrder(context, named, 'batch-close').some((closed) => dayOf(closed) <= day);
  const itemId = itemNamed(context, detailText(details, 'Product'))?.itemId;
  return itemId !== undefined && holdings.list(context, { itemId }).some(({ quantity }) => quantity > 0);
}

const isKept = (before: ActionRecord, details: Details, keys: string[]) =>
  keys.every((key) => detailText(before.details, key) === detailText(details, key));

/** What decides whether scrapped goods had come into stock. */
const SCRAP_KEYS = [ORDER_KEY, 'Product', 'Outcome', 'Date'];

const isAsBefore = (details: Details, before?: CorrectedRecord): before is CorrectedRecord =>
  before !== undefined && isKept(before, details, [...SCRAP_KEYS, 'Quantity']);

function takeOut(context: MemberContext, action: ActionRecord, item: Item, quantity: number, allowNegative: boolean) {
  issueStock(context, {
    ...movedBy(action),
    itemId: item.itemId,
    quantity,
    movementType: 'adjustment_out',
    narration: inBoth(['Scrapped', 'Imetupwa']),
    allowNegative,
  });
}

/**
 * What lay there under the product's own name. A correction of anything else takes out what it took before, however much
 * lies there by now. Answers what left.
 */
function takeOutGoods(
  context: MemberContext,
  action: ActionRecord,
  before?: CorrectedRecord,
): { itemId?: string; quantity: number } {
  const earlier = before && isKept(before, action.details, SCRAP_KEYS) ? before.moved : [];
  const item = items.find(context, earlier[0]?.itemId) ?? itemNamed(context, detailText(action.details, 'Product'));
  if (action.details['_isFromStock'] !== true || !item || !holdsStock(item)) return { quantity: 0 };
  const { itemId } = item;
  const scrapped = requirePositive(action.details, 'Quantity');
  const places = placesFor(context, movedBy(action));
  const held = sumBy(places, (place) => Math.max(holdingAt(context, itemId, place).quantity, 0));
  const isSame = isAsBefore(action.details, before);
  const own = earlier.filter((moved) => moved.itemId === itemId);
  const there = isSame ? sumBy(own, (moved) => moved.quantity) : held;
  const quantity = detailText(action.details, ORDER_KEY) ? scrapped : Math.min(scrapped, there);
  if (quantity > 0) takeOut(context, action, item, quantity, isSame);
  return { itemId, quantity };
}

/** A dish is made as it is served: thrown away or eaten by the staff, it has taken what a sale of that day would. */
function takeOutScrap(context: MemberContext, action: ActionRecord, before?: CorrectedRecord): void {
  const { details } = action;
  const ready = takeOutGoods(context, action, before);
  const [combo, recipes] = [itemRows(details[COMBO_KEY]), recipesIn(action)];
  if (!isScrap(details) || combo.length + recipes.length === 0) return;
  const rest = roundQuantity(requirePositive(details, 'Quantity') - ready.quantity);
  const contents = () =>
    combo.length > 0
      ? goodsOf(context, combo, rest, recipes)
      : recipes.flatMap((recipe) => ingredientsOf(context, recipe.items, rest));
  const goods = isAsBefore(details, before)
    ? movedAgain(context, { moved: before.moved.filter(({ itemId }) => itemId !== ready.itemId) }, 1)
    : contents();
  for (const { item, quantity } of goods) if (quantity > 0) takeOut(context, action, item, quantity, true);
}

function takeOutAgain(context: MemberContext, scrap: ActionRecord, changes: Details): void {
  const there = { ...withEveryPlace(context), activeWarehouseId: movementsOf(context, scrap)[0]?.warehouseId };
  withStockTakenBack(there, scrap, () => {
    takeOutScrap(there, actions.update(there, scrap.actionId, { details: { ...scrap.details, ...changes } }));
  });
}

const withoutRecipeOf = (scrap: ActionRecord, name: string): Details => ({
  [RECIPES_KEY]: recipesIn(scrap).filter((recipe) => !isSameName(recipe.name, name)),
});

/** Work on an order of this product began on that day. What was scrapped of it since was made of the order's materials. */
export function giveScrapBack(context: MemberContext, name: string, day: string): void {
  const since = firstOpenDay(context, day);
  for (const scrap of liveActions(context, 'scrap-rework')) {
    const isMadeOfIt = recipesIn(scrap).some((recipe) => isSameName(recipe.name, name));
    if (isMadeOfIt && dayOf(scrap) >= since) takeOutAgain(context, scrap, withoutRecipeOf(scrap, name));
  }
}

/** What the records say now of how many there were at the end of its day, where it was scrapped. */
function heldWhenScrapped(context: MemberContext, itemId: string, scrap: ActionRecord): number {
  const shops = placesFor(context, movedBy(scrap)).map(({ warehouseId }) => warehouseId);
  const later = { itemId, occurredAt: { from: startOfDay(addDays(dayOf(scrap), 1)), to: '9999' } };
  const isThere = ({ warehouseId }: { warehouseId: string }) => shops.includes(warehouseId);
  return (
    sumBy(holdings.list(context, { itemId }).filter(isThere), ({ quantity }) => quantity) -
    sumBy(
      movements.listFields(context, ['warehouseId', 'direction', 'quantity'], later).filter(isThere),
      signedQuantity,
    )
  );
}

/** What was thrown away from that day on came out of these goods, though it was typed before them, as far as some were left. */
export function takeOutEarlierScrap(context: MemberContext, item: Item, day: string, orderNumber = ''): void {
  const [there, since] = [withEveryPlace(context), dayAfterCount(context, item.itemId, day)];
  for (const scrap of liveActions(context, 'scrap-rework')) {
    const { details } = scrap;
    const isOfIt = [orderNumber, ''].includes(detailText(details, ORDER_KEY));
    if (!isOfIt || !isScrap(details) || dayOf(scrap) < since) continue;
    const name = detailText(details, 'Product');
    const isIt = details['_isFromStock'] === false && itemNamed(context, name)?.itemId === item.itemId;
    if (isIt && heldWhenScrapped(there, item.itemId, scrap) > 0)
      takeOutAgain(context, scrap, { _isFromStock: true, ...withoutRecipeOf(scrap, name) });
    else if (isPartOf(scrap, item) && !movementsOf(context, scrap).some(({ itemId }) => itemId === item.itemId))
      takeOutAgain(context, scrap, {});
  }
}

followNames((context, item, arrivedOn) => {
  if (arrivedOn) takeOutEarlierScrap(context, item, arrivedOn);
});

/** Of an order, it is made of what was issued to that. */
function contentsOf(context: MemberContext, details: Details, before?: CorrectedRecord): Details {
  if (detailText(details, ORDER_KEY)) return { [COMBO_KEY]: undefined, [RECIPES_KEY]: undefined };
  if (before?.details[RECIPES_KEY] && isKept(before, details, ['Product'])) return {};
  const name = detailText(details, 'Product');
  const basket = stockedParts(context, packageNamed(context, name)?.itemId, 1);
  const held = basket.map(({ item, quantity }) => ({ name: item.name, qty: quantity, unit: item.unitOfMeasure }));
  return { ...contentsNow(context, name), ...(held.length > 0 && { [COMBO_KEY]: held }) };
}

defineActionRules('scrap-rework', {
  // It stays as it was found: an order that was closed since says nothing of what was scrapped before.
  complete(context, details, before) {
    if (before && isKept(before, details, SCRAP_KEYS)) return {};
    const day = detailText(details, 'Date').slice(0, 10) || calendarDay(before?.createdAt ?? now());
    return { _isFromStock: isFromStock(context, details, day), ...contentsOf(context, details, before) };
  },
  apply: takeOutScrap,
});
