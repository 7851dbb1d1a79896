/*
 * Takes the action messages that farm work sends to accounting, payments, procurement,
 * notifications and inventory. The first four routes check the action type, reply ok and change
 * nothing. The inventory route does real work: it checks the member's right, looks for an earlier
 * movement of the same activity, matches the input to a stock item, converts the quantity, issues
 * the stock and hands the result to countCostOnce. Its reply tells by issued whether stock covers
 * the input, now or from an earlier request.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import type { Activity } from '#contract/farming/manage/farm-records.ts';
import { isInputCalled } from '#contract/farming/manage/practice-words.ts';
import { amount, day, requiredText } from '#contract/field-shapes.ts';
import { countedIn } from '#contract/inventory/counted-units.ts';
import { toAmount } from '#contract/money.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { items } from '#server/stock/items.ts';
import { issueStock } from '#server/stock/move-stock.ts';
import { movements } from '#server/stock/stock-records.ts';
import { holds, keptRecords, mayWork, refuseRole } from '../farming-rights.ts';
import { farmBlobOf } from './farm-copy.ts';
import { ACTIVITY_SOURCE, countCostOnce } from './input-costs.ts';

/**
 * Only the item and quantity are required. An activityId is what lets a member without the payment
 * right pass, and what makes a repeated request recognisable.
 */
const inputUsed = v.object({
  actionType: v.pipe(v.string(), v.value('farm-input-deduct')),
  details: v.object({
    item: requiredText(),
    qty: amount,
    unit: v.optional(v.string()),
    plotId: v.optional(v.string()),
    activityId: v.optional(v.string()),
    date: v.optional(day),
  }),
});

type InputUsed = v.InferOutput<typeof inputUsed>['details'];

/** Whoever may not pay takes out only what paid work has used: its cost comes back to where the payment came from. */
function mayIssue(context: MemberContext, { activityId, item, qty, unit = '' }: InputUsed): boolean {
  // The match is exact: a paid activity for 50 does not cover a request for 40. A unit missing on
  // both sides compares as equal.
  const isUsed = (own: Activity) =>
    own.paid &&
    own.id === activityId &&
    own.input === item &&
    toAmount(own.qty ?? own.quantity) === qty &&
    (own.unitQty || own.unit || '') === unit;
  return holds(context, 'payment.approve') || farmBlobOf(context).activities.some(isUsed);
}

/** An input that is no stock item, or whose unit says nothing about the stock's, was bought for the job. */
function issueInput(context: MemberContext, used: InputUsed): boolean {
  // The right is checked before the stock is searched, so a repeated request has to pass it too.
  if (!mayIssue(context, used)) refuseRole();
  const source = used.activityId ? { type: ACTIVITY_SOURCE, id: used.activityId } : undefined;
  // Another member may have sent it before, when the reply was lost.
  if (source && movements.findBy(context, { referenceType: source.type, referenceId: source.id })) return true;
  const item = items.list(context).find(({ name }) => isInputCalled(name, used.item));
  // The quantity is now in the item's own unit. Nothing or zero from the conversion ends in false,
  // with no stock moved.
  const quantity = item && countedIn(item.unitOfMeasure, used.qty, used.unit);
  if (!item || !quantity) return false;
  const narration = inBoth(['Used on the farm', 'Imetumika shambani']);
  // firstOpenDay has the say over the given day; without a date the issue carries none.
  const occurredAt = used.date && firstOpenDay(context, used.date);
  const issue = {
    itemId: item.itemId,
    quantity,
    occurredAt,
    movementType: 'adjustment_out',
    narration,
    source,
  } as const;
  // issueStock runs first, because its result is an argument of countCostOnce. The date is
  // replaced so that the cost and the movement carry the same day.
  countCostOnce(context, { ...used, date: occurredAt }, issueStock(context, issue));
  return true;
}

/** These only inform: the money moves with the document that the farm posts to Accounting. */
function notice(...actionTypes: string[]) {
  // An action type outside the list fails validation, so each route takes only its own messages.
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
