import * as v from 'valibot';
import { unitAmount } from '#contract/field-shapes.ts';
import { sumBy, toMinorUnits } from '#contract/money.ts';
import { shillingsPerUnit } from '#server/ledger/exchange-rate.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { items } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import type { MovementRecord } from '#server/stock/stock-records.ts';

/** Amounts are in the item's currency. */
export const disposalInput = v.object({
  itemId: v.string(),
  branchId: v.optional(v.string()),
  warehouseId: v.optional(v.string()),
  quantity: unitAmount,
  outcome: v.picklist(['disposed', 'returned']),
  /** The whole value of the stock when absent. */
  supplierCredit: v.optional(unitAmount),
  returnCost: v.optional(unitAmount, 0),
  narration: v.optional(v.string(), ''),
});

/** The stock is written off. For a return, the supplier's credit lessens that loss and the cost of returning adds to it. */
export function disposeStock(context: MemberContext, input: v.InferOutput<typeof disposalInput>): MovementRecord[] {
  const isReturn = input.outcome === 'returned';
  const narration = [isReturn ? 'Returned to supplier' : 'Disposed of', input.narration].filter(Boolean).join(': ');
  const issued = issueStock(context, {
    ...input,
    narration,
    movementType: isReturn ? 'purchase_return' : 'adjustment_out',
    counterAccount: ACCOUNT.stockAdjustments,
  });
  const [first] = issued;
  if (!isReturn || !first) return issued;

  const rate = shillingsPerUnit(context, items.get(context, input.itemId).currencyCode);
  const wholeValue = -sumBy(issued, ({ bookValue }) => bookValue);
  const refund = toMinorUnits(input.supplierCredit === undefined ? wholeValue : input.supplierCredit * rate);
  const returnCost = toMinorUnits(input.returnCost * rate);
  postEntry(context, {
    narration: `${first.itemName}: ${narration}`,
    branchId: first.branchId,
    source: { type: 'stock_return', id: first.id },
    lines: [
      debit(ACCOUNT.payables, refund),
      credit(ACCOUNT.cash, returnCost),
      debit(ACCOUNT.stockAdjustments, returnCost - refund),
    ],
  });
  return issued;
}
