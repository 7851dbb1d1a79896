/*
 * Sets what happens when a production order, an update to it or a quality check is recorded. The
 * first record inserts the order, and later ones find it by its number through openOrderOf, so a
 * closed order refuses them. Status and planned quantity are worked out again from the live
 * records after each update, while a quality result is written straight to the order.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { ORDER_DETAIL_KEYS as KEYS, ORDER_KEY } from '#contract/manufacturing/order.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { actions } from '../action-records.ts';
import { defineActionRules, requirePositive, requireText } from '../action-rules.ts';
import { openOrderOf, type OrderRecord, orders, recordsOfOrder } from './order-records.ts';
import { refusePackage } from './product-items.ts';

/**
 * Results are compared in lower case. The starting value, pending, is not among them, so a check
 * cannot set it back.
 */
const QUALITY_RESULTS = ['pass', 'hold', 'reject'];
const STATUSES = ['planned', 'in_progress', 'hold'];

/** An order that names only a day is due by the end of that working day. */
function dueMoment(details: Details): string | undefined {
  const due = detailText(details, KEYS.dueAt);
  if (!due) return undefined;
  if (!calendarDay(due)) refuse(400, 'invalid_date', ['The due date is not valid.', 'Tarehe ya mwisho si sahihi.']);
  // Ten characters mean a bare day: 18:00 at +03:00 is stored as 15:00 UTC. Longer text is parsed
  // as it stands.
  const moment = new Date(due.length === 10 ? `${due}T18:00:00+03:00` : due);
  return Number.isNaN(moment.getTime())
    ? refuse(400, 'invalid_date', ['The due date is not valid.', 'Tarehe ya mwisho si sahihi.'])
    : moment.toISOString();
}

/**
 * Serves both as the check and as the source of the stored fields, so the two cannot differ.
 */
function orderFields(details: Details) {
  return {
    productName: requireText(details, KEYS.productName),
    plannedQuantity: requirePositive(details, KEYS.plannedQuantity),
    unitLabel: detailText(details, KEYS.unitLabel),
    dueAt: dueMoment(details),
    lineLabel: detailText(details, KEYS.lineLabel),
    shiftLabel: detailText(details, KEYS.shiftLabel),
    notes: detailText(details, KEYS.notes),
  };
}

defineActionRules('production-order', {
  check: orderFields,
  // A correction adds nothing here, so the order keeps the number it was first given.
  complete: (context, _details, before) => (before ? {} : { [ORDER_KEY]: nextNumber(context, 'MO-') }),
  apply(context, { actionId, details }, _before, patch) {
    // A correction that leaves the product alone passes, even if that name has become a package
    // since.
    if (!patch || KEYS.productName in patch) refusePackage(context, detailText(details, KEYS.productName));
    if (!patch) {
      const orderNumber = detailText(details, ORDER_KEY);
      orders.insert(context, {
        ...orderFields(details),
        actionId,
        orderNumber,
        status: 'planned',
        qcStatus: 'pending',
      });
      return;
    }
    const order = openOrderOf(context, details);
    // An update may have changed the quantity since. If 100 was raised to 150, correcting the
    // notes must keep 150, though this record's details still say 100.
    const kept = !(KEYS.plannedQuantity in patch) && { plannedQuantity: order.plannedQuantity };
    orders.update(context, order.orderId, { ...orderFields(details), ...kept });
  },
  reverse(context, { details }) {
    const order = openOrderOf(context, details);
    if (recordsOfOrder(context, order, 'material-issue').length > 0) {
      refuse(409, 'order_has_materials', [
        'Cancel the materials issued to this order first.',
        'Ghairi kwanza malighafi zilizotolewa kwa oda hii.',
      ]);
    }
    orders.remove(context, order.orderId);
  },
});

/**
 * Turns "In progress" into in_progress. Only the first space is replaced, which is enough for
 * these statuses.
 */
const newStatus = (details: Details) => detailText(details, 'New status').toLowerCase().replace(' ', '_');

/**
 * An order stands as its latest update left it, whichever update was just written, corrected or cancelled.
 * Materials issued since then have started a planned one.
 */
function followUpdates(context: TenantContext, order: OrderRecord, ...changed: (Details | undefined)[]): void {
  const steps = recordsOfOrder(context, order, 'order-update', 'material-issue');
  const updates = steps.filter(({ actionType }) => actionType === 'order-update').map(({ details }) => details);
  const quantityIn = (details: Details = {}) => detailNumber(details, KEYS.plannedQuantity);
  const latest = updates.at(-1);
  const status = latest ? newStatus(latest) : 'planned';
  // An issue starts the order only if it is the last step and the status is planned, so a hold
  // stays a hold.
  const isStarted = status === 'planned' && steps.at(-1)?.actionType === 'material-issue';
  // Updates without a quantity are passed over. Once no live update has one, the order's own
  // record decides.
  const planned = updates.findLast(quantityIn) ?? actions.get(context, order.actionId).details;
  orders.update(context, order.orderId, {
    status: isStarted ? 'in_progress' : status,
    ...(changed.some(quantityIn) && { plannedQuantity: quantityIn(planned) }),
  });
}

defineActionRules('order-update', {
  check(details) {
    if (!STATUSES.includes(newStatus(details)))
      refuse(400, 'invalid_status', [
        'An order ends only when its batch is closed.',
        'Oda humalizwa kwa kufunga kundi pekee.',
      ]);
    if (detailText(details, KEYS.plannedQuantity)) requirePositive(details, KEYS.plannedQuantity);
  },
  apply(context, { details }, before) {
    // A correction may name another order, so the one it named before is worked out again too.
    if (before) followUpdates(context, openOrderOf(context, before.details), before.details);
    followUpdates(context, openOrderOf(context, details), details);
  },
  reverse: (context, { details }) => followUpdates(context, openOrderOf(context, details), details),
});

defineActionRules('qc-check', {
  apply(context, { details }) {
    const qcStatus = detailText(details, 'Result').toLowerCase();
    if (!QUALITY_RESULTS.includes(qcStatus))
      refuse(400, 'invalid_result', [
        'The result is pass, hold or reject.',
        'Matokeo ni: imepita, isubiri au imekataliwa.',
      ]);
    orders.update(context, openOrderOf(context, details).orderId, { qcStatus });
  },
});
