import * as v from 'valibot';
import { methodNamed } from '#contract/accounting/payment-source.ts';
import { activityCost } from '#contract/farming/manage/roll-ups.ts';
import { unitKey } from '#contract/farming/manage/unit-rename.ts';
import { amount, requiredText } from '#contract/field-shapes.ts';
import { sumBy, toAmount, toMinorUnits } from '#contract/money.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import { ACCOUNT } from '#server/ledger/standard-chart.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { items } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import type { MovementRecord } from '#server/stock/stock-records.ts';
import { farmBlobOf } from './farm-copy.ts';

const inputUsed = v.object({
  actionType: v.pipe(v.string(), v.value('farm-input-deduct')),
  details: v.object({
    item: requiredText(),
    qty: amount,
    unit: v.optional(v.string()),
    plotId: v.optional(v.string()),
  }),
});

type InputUsed = v.InferOutput<typeof inputUsed>['details'];

/**
 * The paid expense of the activity covers its input too, as though that had been bought for the job. What came from
 * the stock was not, so its cost is taken back: of 210,000 with 150,000 of stock, 60,000 left the till.
 */
function countCostOnce(context: MemberContext, used: InputUsed, issued: readonly MovementRecord[]): void {
  const activity = farmBlobOf(context).activities.findLast(
    ({ input, qty, quantity, unitQty, unit = '', plotId = '' }) =>
      input?.trim() === used.item &&
      toAmount(qty ?? quantity) === used.qty &&
      (unitQty || unit) === (used.unit ?? '') &&
      plotId === (used.plotId ?? ''),
  );
  const value = -sumBy(issued, ({ bookValue }) => bookValue);
  const counted = toMinorUnits(Math.min(value, activity ? activityCost(activity) : 0));
  const [first] = issued;
  if (!first || counted === 0) return;
  postEntry(context, {
    narration: `${first.itemName}: from stock, so not paid for again`,
    branchId: first.branchId,
    source: { type: 'farm_input', id: first.id },
    lines: [debit(cashAccountFor(methodNamed(activity?.paidBy)), counted), credit(ACCOUNT.stockAdjustments, counted)],
  });
}

/** An input that is no stock item, or that is counted there in another unit, was bought for the job. */
function issueInput(context: MemberContext, used: InputUsed): boolean {
  const item = items.list(context).find(({ name }) => name.trim().toLowerCase() === used.item.toLowerCase());
  const isSameUnit = !used.unit || !item?.unitOfMeasure || unitKey(item.unitOfMeasure) === unitKey(used.unit);
  if (!item || !isSameUnit || used.qty === 0) return false;
  const narration = 'Used on the farm';
  const issue = { itemId: item.itemId, quantity: used.qty, movementType: 'adjustment_out', narration } as const;
  countCostOnce(context, used, issueStock(context, issue));
  return true;
}

/** These only inform: the money moves with the document that the farm posts to Accounting. */
function notice(...actionTypes: string[]) {
  return { body: v.object({ actionType: v.picklist(actionTypes) }) };
}

const noted = () => ({ ok: true });

export const farmNoticesArea = defineArea({
  modules: ['contract_farming'],
  routes: [
    serve(
      'POST /accounting/actions',
      notice('farm-manual-expense', 'farm-expense', 'vibarua-expense', 'farm-revenue'),
      noted,
    ),
    serve('POST /payments/actions', notice('farm-manual-expense-pay', 'farm-activity-pay', 'vibarua-pay'), noted),
    serve('POST /procurement/actions', notice('farm-input-usage'), noted),
    serve('POST /notifications/actions', notice('farm-activity', 'vibarua-payment', 'farm-sale'), noted),
    serve('POST /inventory/actions', { body: inputUsed }, (context) => ({
      issued: issueInput(context, context.body.details),
    })),
  ],
});
