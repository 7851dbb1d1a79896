/*
 * Books crushing costs and bought fuel as accounting expenses, and gives bought fuel a purchase
 * order as well. Both rule sets check the details before `apply` books anything; `apply` gets the
 * former record as `before` when a record is corrected. The order's id is written back into the
 * record's own details, and that stored id is how a later correction or cancellation finds the
 * order to withdraw.
 */
import { isDeepStrictEqual } from 'node:util';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { isFleetCost, isFuelPurchase, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { approveOrder } from '#server/procurement/order-lifecycle.ts';
import { purchaseOrders } from '#server/procurement/procurement-records.ts';
import { changeOrder, createOrder } from '#server/procurement/save-order.ts';
import { bookDocument, dayOf } from '../action-books.ts';
import { type ActionRecord, actions } from '../action-records.ts';
import { defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { costAccount } from '../cost-accounts.ts';

const AMOUNT = 'Amount (TZS)';
const TRANSPORT_AND_FUEL = '6710';

/**
 * Reads the record again before merging, because `action` may hold details from before an earlier
 * write. Keys in `own` win; the other details stay.
 */
function note(context: MemberContext, { actionId }: ActionRecord, own: Details): void {
  actions.update(context, actionId, { details: { ...actions.get(context, actionId).details, ...own } });
}

/**
 * Books the whole amount as one untaxed line of quantity 1, so 300 litres for 885,000 become 1 ×
 * 885,000 and not a price per litre.
 */
function expenseOf(details: Details, description: string, customerName: string, accountCode?: string) {
  const unitPrice = detailNumber(details, AMOUNT, 'Amount');
  const lines = [{ description, quantity: 1, unitPrice, taxRate: 0, accountCode }];
  return { documentType: 'expense' as const, customerName, lines };
}

defineActionRules(TYPE.cost, {
  check(details) {
    requireText(details, 'Cost type');
    requirePositive(details, AMOUNT, 'Amount');
    requireText(details, isFleetCost(details) ? 'Vehicle' : 'Payee');
  },
  apply(context, action, before) {
    const { details } = action;
    // This must come before the early return below: a cost that was corrected into a fleet cost
    // would otherwise return there and leave its earlier expense standing.
    if (before && isFleetCost(before.details) !== isFleetCost(details)) {
      refuse(409, 'destination_fixed', [
        'A cost stays where it was posted. Cancel it and record it again.',
        'Gharama hubaki ilipoingizwa. Ighairi kisha uirekodi upya.',
      ]);
    }
    // The fleet books its own copy.
    if (isFleetCost(details)) return;
    // While the cost type is unchanged, the account comes from the expense already booked. A
    // changed type takes the usual account of the new type, or general expenses if the company has
    // no such account.
    const accountCode = costAccount(context, action, before, 'Cost type');
    bookDocument(context, action, 'expense', {
      ...expenseOf(details, detailText(details, 'Cost type'), detailText(details, 'Payee'), accountCode),
      notes: detailText(details, 'Note'),
    });
    note(context, action, { _handoff: [{ label: 'expense_accounting', ok: true }] });
  },
});

/**
 * Without a supplier the order gets this name in both languages, but its `supplierId` is the fixed
 * text `Fuel supplier`, so such orders share one id.
 */
const fuelSupplier = (details: Details) =>
  detailText(details, 'Supplier / note') || inBoth(['Fuel supplier', 'Muuzaji wa mafuta']);

/**
 * Does nothing when no order is found or it is cancelled already, so corrections and `reverse` can
 * call it without checking first.
 */
function withdrawOrder(context: MemberContext, { details }: ActionRecord): void {
  const order = purchaseOrders.find(context, detailText(details, '_orderId'));
  if (order && order.status !== 'cancelled') changeOrder(context, order, 'cancelled', { status: 'cancelled' });
}

/** Nothing for fuel that was not bought. */
function orderFor(action: ActionRecord | undefined) {
  const details = action?.details ?? {};
  const unitCost = detailNumber(details, AMOUNT);
  if (!action || !isFuelPurchase(details) || unitCost <= 0) return undefined;
  const supplierName = fuelSupplier(details);
  const litres = detailNumber(details, 'Litres');
  // `apply` compares these fields to tell whether the order changed. Litres count through the
  // line's description, so correcting them replaces the order even at the same amount.
  return {
    supplierId: detailText(details, 'Supplier / note') || 'Fuel supplier',
    supplierName,
    orderDate: dayOf(action),
    notes: inBoth([
      'Paid and booked as an expense when the fuel was bought.',
      'Yalilipwa na kuingizwa kama matumizi mafuta yaliponunuliwa.',
    ]),
    lines: [{ description: inBoth([`Fuel, ${litres} L`, `Mafuta, lita ${litres}`]), quantity: 1, unitCost }],
  };
}

function raiseOrder(context: MemberContext, action: ActionRecord, order: NonNullable<ReturnType<typeof orderFor>>) {
  const draft = createOrder(context, order);
  const { purchaseOrderId, lines } = approveOrder(context, draft);
  // The fuel is in the tank and paid for, so nothing of its order stays open.
  purchaseOrders.update(context, purchaseOrderId, {
    isPaidAsExpense: true,
    status: 'fully_received',
    receivedAt: now().toISOString(),
    lines: lines.map((line) => ({ ...line, quantityReceived: line.quantityOrdered })),
  });
  // `withdrawOrder` reads this id when the record is corrected or cancelled; without it the order
  // would stay behind.
  note(context, action, { _orderId: purchaseOrderId });
}

defineActionRules(TYPE.fuel, {
  check(details) {
    requirePositive(details, 'Litres');
    if (!isFuelPurchase(details)) requireText(details, 'Equipment');
  },
  apply(context, action, before) {
    const { details } = action;
    const order = orderFor(action);
    // A correction of anything else leaves the order, and its number, alone.
    if (!before || !isDeepStrictEqual(orderFor(before), order)) {
      // The old order goes before the new one comes. A purchase corrected into an issue has no new
      // order, so it ends with the withdrawal.
      if (before) withdrawOrder(context, before);
      if (order) raiseOrder(context, action, order);
    }
    // What goes into one of the fleet's tanks is booked with that tank's transaction.
    const isBookedHere = order && !detailText(details, 'Fuel tank');
    // `expenseOf` gets no account here, so the line has none and the account stands on the
    // document itself. An issue also passes through here, but its expense is dropped below because
    // `order` is undefined.
    const expense = { ...expenseOf(details, 'Fuel purchase', fuelSupplier(details)), accountCode: TRANSPORT_AND_FUEL };
    bookDocument(context, action, 'expense', isBookedHere ? expense : undefined);
  },
  reverse: withdrawOrder,
});
