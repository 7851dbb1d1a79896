import { inBoth } from '#contract/both-languages.ts';
import { addDays, calendarDay, startOfDay } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import type { Item } from '#contract/inventory/item.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { type Details, detailText, itemRows } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { fromMinorUnits, sumBy, toMinorUnits } from '#contract/money.ts';
import { dayAfterCount } from '#server/accounting/documents/typed-lines.ts';
import { followNames } from '#server/inventory/new-items.ts';
import { accounts, addAccount } from '#server/ledger/accounts.ts';
import { credit, debit, heldByBranch, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { followCosts, signedQuantity } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { placesFor } from '#server/stock/places.ts';
import { changeCost, holdingAt } from '#server/stock/record-movement.ts';
import { holdings, movements } from '#server/stock/stock-records.ts';
import { dayOf, itemNamed, movedBy, movementsOf } from '../action-books.ts';
import { type ActionRecord, actions, liveActions } from '../action-records.ts';
import { type CorrectedRecord, defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { isSoldByRecipe, issueEarlierSales, shareSets, withEveryPlace } from './counter-sales.ts';
import { openOrderOf, type OrderRecord, orders, recordsOfOrder } from './order-records.ts';
import { productItem, refusePackage } from './product-items.ts';
import { requireQuantities, stockedItemOf } from './stocked-rows.ts';

/** A company that is older than this account gets it with its first issue. */
function workInProgressAccount(context: MemberContext): string {
  const accountCode = ACCOUNT.workInProgress;
  if (!accounts.findBy(context, { accountCode }))
    addAccount(context, { accountCode, name: 'Work in Progress', isSystem: true });
  return accountCode;
}

/** In minor units. */
function workInProgressOf(context: TenantContext, order: OrderRecord): number {
  const issued = recordsOfOrder(context, order, 'material-issue').flatMap((issue) => movementsOf(context, issue));
  return sumBy(issued, ({ bookValue }) => -toMinorUnits(bookValue));
}

const madeIn = ({ orderNumber }: OrderRecord) =>
  inBoth([`Made in ${orderNumber}`, `Imetengenezwa kwenye ${orderNumber}`]);

/** Materials may be typed, and corrected, after their batch was closed, as long as they stay with it. */
function orderOfIssue(context: MemberContext, details: Details, before?: ActionRecord): OrderRecord {
  const orderNumber = detailText(details, ORDER_KEY);
  const isMoved = before && detailText(before.details, ORDER_KEY) !== orderNumber;
  if (isMoved) openOrderOf(context, before.details);
  return (!isMoved && orders.findBy(context, { orderNumber })) || openOrderOf(context, details);
}

/** The branch that raised an order holds its work in progress, wherever its materials and its goods lie. */
const branchOf = (context: TenantContext, { actionId }: OrderRecord) => actions.find(context, actionId)?.branchId;

/** What could not be put into stock has cost of sales at once. */
function postBatchCost(
  context: TenantContext,
  closed: ActionRecord,
  order: OrderRecord,
  { cost, ...posting }: { date: string; narration: string; cost: number },
): void {
  const { source } = movedBy(closed);
  const branchId = branchOf(context, order) ?? closed.branchId;
  const lines = [debit(ACCOUNT.costOfSales, cost), credit(ACCOUNT.workInProgress, cost)];
  postEntry(context, { ...posting, source, branchId, lines });
}

/**
 * A closed batch costs what was issued to it, also when that is typed or corrected later, or turns out to have cost
 * another sum.
 */
function recostBatch(context: TenantContext, order: OrderRecord): void {
  const [closed] = recordsOfOrder(context, order, 'batch-close');
  if (!closed) return;
  const cost = workInProgressOf(context, order);
  const [made] = movementsOf(context, closed);
  if (made) return changeCost(context, made.id, { bookCost: fromMinorUnits(cost) / made.quantity });
  const booked = heldByBranch(context, [closed.actionId], ACCOUNT.costOfSales);
  postBatchCost(context, closed, order, {
    date: firstOpenDay(context, dayOf(closed)),
    narration: inBoth([`${order.orderNumber}: cost correction`, `${order.orderNumber}: marekebisho ya gharama`]),
    cost: cost - sumBy(booked, ({ minorUnits }) => minorUnits),
  });
}

defineActionRules('material-issue', {
  check: (details) => requireQuantities(itemRows(details.items)),
  apply(context, action, before) {
    const order = orderOfIssue(context, action.details, before);
    // It may have become a package after it was ordered.
    if (!before) refusePackage(context, order.productName);
    const isClosed = order.status === 'closed';
    // What a closed batch of a locked month took leaves the stock on the first open day.
    const occurredAt = isClosed ? firstOpenDay(context, dayOf(action)) : dayOf(action);
    // It may show that work on the order began earlier. What was sold of it since then gives its ingredients back first.
    const start = startOf(context, order);
    const isSold = !isClosed && isSoldByRecipe(context, order.productName, start);
    const made = isSold ? productItem(context, order) : isClosed && itemNamed(context, order.productName);
    if (made && holdsStock(made)) issueEarlierSales(context, made, start);
    // A material that is not in Inventory was an expense when it came in, and has no cost left to move.
    for (const row of itemRows(action.details.items)) {
      const item = stockedItemOf(context, row);
      if (!item) continue;
      issueStock(context, {
        ...movedBy(action),
        occurredAt,
        itemId: item.itemId,
        quantity: row.qty ?? 0,
        movementType: 'adjustment_out',
        counterAccount: workInProgressAccount(context),
        counterBranchId: branchOf(context, order),
        narration: inBoth([`Issued to ${order.orderNumber}`, `Imetolewa kwa ${order.orderNumber}`]),
      });
    }
    if (order.status === 'planned') orders.update(context, order.orderId, { status: 'in_progress' });
    if (isClosed && !before) recostBatch(context, order);
  },
  reverse: (context, action) => void orderOfIssue(context, action.details, action),
  settle(context, { details }) {
    const order = orders.findBy(context, { orderNumber: detailText(details, ORDER_KEY) });
    if (order?.status === 'closed') recostBatch(context, order);
  },
});

/** The day on which work on an order began, which may be typed after its batch. Before that there was none of it to sell. */
function startOf(context: TenantContext, order: OrderRecord): string {
  const steps = recordsOfOrder(context, order, 'production-order', 'material-issue', 'batch-close');
  return steps.map(dayOf).toSorted()[0] ?? '';
}

function reopen(context: MemberContext, { details }: ActionRecord): void {
  const order = orders.findBy(context, { orderNumber: detailText(details, ORDER_KEY) });
  if (order) orders.update(context, order.orderId, { status: 'in_progress', actualQuantity: undefined });
}

followCosts((context, changed) => {
  const known = changed.filter(({ isNew }) => !isNew);
  const issues = [...new Set(known.map(({ referenceId }) => referenceId))]
    .flatMap((id) => actions.find(context, id) ?? [])
    .filter(({ actionType }) => actionType === 'material-issue');
  for (const orderNumber of new Set(issues.map(({ details }) => detailText(details, ORDER_KEY)))) {
    const order = orders.findBy(context, { orderNumber });
    if (order?.status === 'closed') recostBatch(context, order);
  }
});

defineActionRules('batch-close', {
  apply(context, action, before) {
    const orderNumber = requireText(action.details, ORDER_KEY);
    if (before) {
      reverseEntries(context, movedBy(before).source);
      reopen(context, before);
    }
    const order = openOrderOf(context, action.details);
    const isSameOrder = before && detailText(before.details, ORDER_KEY) === orderNumber;
    if (order.qcStatus !== 'pass' && !isSameOrder)
      refuse(409, 'qc_pass_required', [
        'The batch must pass its quality check first.',
        'Kundi lazima lipite ukaguzi wa ubora kwanza.',
      ]);
    if (!before) refusePackage(context, order.productName);
    const quantity = requirePositive(action.details, 'Actual qty');
    const cost = workInProgressOf(context, order);
    // It may have been renamed in Inventory since.
    const made = isSameOrder ? items.find(context, before.moved[0]?.itemId) : undefined;
    const item = made ?? productItem(context, order);
    const narration = madeIn(order);
    if (holdsStock(item)) {
      receiveStock(context, {
        ...movedBy(action),
        narration,
        itemId: item.itemId,
        quantity,
        bookCost: fromMinorUnits(cost) / quantity,
        movementType: 'adjustment_in',
        counterAccount: ACCOUNT.workInProgress,
        counterBranchId: branchOf(context, order),
      });
      issueEarlierSales(context, item, startOf(context, order));
      // What was thrown away on the day itself had not come into stock yet.
      takeOutEarlierScrap(context, item, addDays(dayOf(action), 1), orderNumber);
    } else {
      postBatchCost(context, action, order, { date: dayOf(action), narration, cost });
    }
    orders.update(context, order.orderId, { status: 'closed', actualQuantity: quantity });
  },
  reverse(context, action) {
    reverseEntries(context, movedBy(action).source);
    reopen(context, action);
    const order = orders.findBy(context, { orderNumber: detailText(action.details, ORDER_KEY) });
    const item = order && itemNamed(context, order.productName);
    if (item) shareSets(context, item, dayOf(action));
  },
});

/**
 * Of an order, scrapped goods had come into stock on the day on which its batch was closed. Without one they are what lies
 * there.
 */
function isFromStock(context: MemberContext, details: Details, day: string): boolean {
  if (detailText(details, 'Outcome') !== 'Scrap') return false;
  const named = orders.findBy(context, { orderNumber: detailText(details, ORDER_KEY) });
  if (named) return recordsOfOrder(context, named, 'batch-close').some((closed) => dayOf(closed) <= day);
  const itemId = itemNamed(context, detailText(details, 'Product'))?.itemId;
  return itemId !== undefined && holdings.list(context, { itemId }).some(({ quantity }) => quantity > 0);
}

const isKept = (before: ActionRecord, details: Details, keys: string[]) =>
  keys.every((key) => detailText(before.details, key) === detailText(details, key));

/** What decides whether scrapped goods had come into stock. */
const SCRAP_KEYS = [ORDER_KEY, 'Product', 'Outcome', 'Date'];

/** A correction of anything else takes out what it took before, however much lies there by now. */
function takeOutScrap(context: MemberContext, action: ActionRecord, before?: CorrectedRecord): void {
  const earlier = before && isKept(before, action.details, SCRAP_KEYS) ? before.moved : [];
  const item = items.find(context, earlier[0]?.itemId) ?? itemNamed(context, detailText(action.details, 'Product'));
  if (action.details['_isFromStock'] !== true || !item || !holdsStock(item)) return;
  const scrapped = requirePositive(action.details, 'Quantity');
  const places = placesFor(context, movedBy(action));
  const held = sumBy(places, (place) => Math.max(holdingAt(context, item.itemId, place).quantity, 0));
  const isAsBefore = before && isKept(before, action.details, [...SCRAP_KEYS, 'Quantity']);
  const there = isAsBefore ? sumBy(earlier, (moved) => moved.quantity) : held;
  const quantity = detailText(action.details, ORDER_KEY) ? scrapped : Math.min(scrapped, there);
  if (quantity <= 0) return;
  issueStock(context, {
    ...movedBy(action),
    itemId: item.itemId,
    quantity,
    movementType: 'adjustment_out',
    narration: inBoth(['Scrapped', 'Imetupwa']),
    allowNegative: isAsBefore,
  });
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
export function takeOutEarlierScrap(context: MemberContext, { itemId }: Item, day: string, orderNumber = ''): void {
  const [there, since] = [withEveryPlace(context), dayAfterCount(context, itemId, day)];
  for (const scrap of liveActions(context, 'scrap-rework')) {
    const { actionId, details } = scrap;
    const isOfIt = [orderNumber, ''].includes(detailText(details, ORDER_KEY));
    const isScrap = details['_isFromStock'] === false && detailText(details, 'Outcome') === 'Scrap';
    if (!isOfIt || !isScrap || dayOf(scrap) < since) continue;
    if (itemNamed(context, detailText(details, 'Product'))?.itemId !== itemId) continue;
    if (heldWhenScrapped(there, itemId, scrap) > 0)
      takeOutScrap(there, actions.update(context, actionId, { details: { ...details, _isFromStock: true } }));
  }
}

followNames((context, item, arrivedOn) => {
  if (arrivedOn) takeOutEarlierScrap(context, item, arrivedOn);
});

defineActionRules('scrap-rework', {
  // It stays as it was found: an order that was closed since says nothing of what was scrapped before.
  complete(context, details, before) {
    const isAsBefore = before && isKept(before, details, SCRAP_KEYS);
    const day = detailText(details, 'Date').slice(0, 10) || calendarDay(before?.createdAt ?? now());
    return isAsBefore ? {} : { _isFromStock: isFromStock(context, details, day) };
  },
  apply: takeOutScrap,
});
