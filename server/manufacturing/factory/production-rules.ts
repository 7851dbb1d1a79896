import { inBoth } from '#contract/both-languages.ts';
import { addDays } from '#contract/calendar-day.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { type Details, detailText, itemRows } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { fromMinorUnits, sumBy, toMinorUnits } from '#contract/money.ts';
import { accounts, addAccount } from '#server/ledger/accounts.ts';
import { credit, debit, heldByBranch, postEntry, reverseEntries } from '#server/ledger/posting.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { followCosts } from '#server/stock/cost-run.ts';
import { items } from '#server/stock/items.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { changeCost } from '#server/stock/record-movement.ts';
import { dayOf, itemNamed, movedBy, movementsOf } from '../action-books.ts';
import { type ActionRecord, actions } from '../action-records.ts';
import { defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { isSoldByRecipe, issueEarlierSales, shareSets } from './counter-sales.ts';
import { openOrderOf, type OrderRecord, orders, recordsOfOrder } from './order-records.ts';
import { productItem, refusePackage } from './product-items.ts';
import { giveScrapBack, takeOutEarlierScrap } from './scrap-rules.ts';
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

/**
 * The branch that raised an order holds its work in progress, wherever its materials and its goods lie. What an earlier
 * release moved for it stands where the goods lay, and the rest follows that.
 */
function branchOf(context: TenantContext, order: OrderRecord): string | undefined {
  const steps = recordsOfOrder(context, order, 'material-issue', 'batch-close');
  const [first] = steps.flatMap((step) => movementsOf(context, step));
  return first ? (first.counterBranchId ?? first.branchId) : actions.find(context, order.actionId)?.branchId;
}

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
    giveScrapBack(context, order.productName, start);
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
