import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { unitKey } from '#contract/farming/manage/unit-rename.ts';
import { amount, requiredText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { items } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { keptRecords, mayWork } from '../farming-rights.ts';
import { countCostOnce } from './input-costs.ts';

const inputUsed = v.object({
  actionType: v.pipe(v.string(), v.value('farm-input-deduct')),
  details: v.object({
    item: requiredText(),
    qty: amount,
    unit: v.optional(v.string()),
    plotId: v.optional(v.string()),
  }),
});

/** An input that is no stock item, or that is counted there in another unit, was bought for the job. */
function issueInput(context: MemberContext, used: v.InferOutput<typeof inputUsed>['details']): boolean {
  const item = items.list(context).find(({ name }) => name.trim().toLowerCase() === used.item.toLowerCase());
  const isSameUnit = !used.unit || !item?.unitOfMeasure || unitKey(item.unitOfMeasure) === unitKey(used.unit);
  if (!item || !isSameUnit || used.qty === 0) return false;
  const narration = inBoth(['Used on the farm', 'Imetumika shambani']);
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
  routes: keptRecords(
    [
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
    mayWork,
  ),
});
