import { inBoth } from '#contract/both-languages.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { type Item, newItemInput } from '#contract/inventory/item.ts';
import { detailText, itemRows } from '#contract/manufacturing/action.ts';
import { ORDER_KEY } from '#contract/manufacturing/order.ts';
import { fromMinorUnits, sumBy, toMinorUnits } from '#contract/money.ts';
import { createItem } from '#server/inventory/new-items.ts';
import { accounts, addAccount } from '#server/ledger/accounts.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { validate } from '#server/platform/validate.ts';
import { issueStock, receiveStock } from '#server/stock/move-stock.ts';
import { itemNamed, movedBy, movementsOf } from '../action-books.ts';
import { defineActionRules, requirePositive } from '../action-rules.ts';
import { openOrderOf, type OrderRecord, orders, recordsOfOrder } from './order-records.ts';
import { requireQuantities, stockedItemOf } from './stocked-rows.ts';

/** A company that is older than this account gets it with its first issue. */
function workInProgressAccount(context: MemberContext): string {
  const accountCode = ACCOUNT.workInProgress;
  if (!accounts.findBy(context, { accountCode }))
    addAccount(context, { accountCode, name: 'Work in Progress', isSystem: true });
  return accountCode;
}

defineActionRules('material-issue', {
  check: (details) => requireQuantities(itemRows(details.items)),
  apply(context, action, before) {
    if (before) openOrderOf(context, before.details);
    const order = openOrderOf(context, action.details);
    // A material that is not in Inventory was an expense when it came in, and has no cost left to move.
    for (const row of itemRows(action.details.items)) {
      const item = stockedItemOf(context, row);
      if (!item) continue;
      issueStock(context, {
        ...movedBy(action),
        itemId: item.itemId,
        quantity: row.qty ?? 0,
        movementType: 'adjustment_out',
        counterAccount: workInProgressAccount(context),
        narration: inBoth([`Issued to ${order.orderNumber}`, `Imetolewa kwa ${order.orderNumber}`]),
      });
    }
    if (order.status === 'planned') orders.update(context, order.orderId, { status: 'in_progress' });
  },
  reverse(context, { details }) {
    openOrderOf(context, details);
  },
});

/** In minor units. */
function workInProgressOf(context: MemberContext, order: OrderRecord): number {
  const issued = recordsOfOrder(context, order, 'material-issue').flatMap((issue) => movementsOf(context, issue));
  return sumBy(issued, ({ bookValue }) => -toMinorUnits(bookValue));
}

/** A product's first batch puts it in Inventory. */
function productItem(context: MemberContext, { productName: name, unitLabel }: OrderRecord): Item {
  const product = { name, itemType: 'goods', unitOfMeasure: unitLabel || undefined };
  return itemNamed(context, name) ?? createItem(context, validate(newItemInput, product));
}

defineActionRules('batch-close', {
  apply(context, action) {
    const order = openOrderOf(context, action.details);
    if (order.qcStatus !== 'pass')
      refuse(409, 'qc_pass_required', [
        'The batch must pass its quality check first.',
        'Kundi lazima lipite ukaguzi wa ubora kwanza.',
      ]);
    const quantity = requirePositive(action.details, 'Actual qty');
    const cost = workInProgressOf(context, order);
    const item = productItem(context, order);
    const made = {
      ...movedBy(action),
      narration: inBoth([
        `Made in ${detailText(action.details, ORDER_KEY)}`,
        `Imetengenezwa kwenye ${detailText(action.details, ORDER_KEY)}`,
      ]),
    };
    if (holdsStock(item)) {
      receiveStock(context, {
        ...made,
        itemId: item.itemId,
        quantity,
        bookCost: fromMinorUnits(cost) / quantity,
        movementType: 'adjustment_in',
        counterAccount: ACCOUNT.workInProgress,
      });
    } else {
      postEntry(context, { ...made, lines: [debit(ACCOUNT.costOfSales, cost), credit(ACCOUNT.workInProgress, cost)] });
    }
    orders.update(context, order.orderId, { status: 'closed', actualQuantity: quantity });
  },
});
