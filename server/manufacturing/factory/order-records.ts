/*
 * Stores production orders and links them to the action records about them. The link is the order
 * number in a record's details, not the order's id: openOrderOf follows it from a record to its
 * order, and recordsOfOrder follows it back.
 */
import { type Details, detailText } from '#contract/manufacturing/action.ts';
import { ORDER_KEY, type ProductionOrder } from '#contract/manufacturing/order.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { type ActionRecord, liveActions } from '../action-records.ts';
import { requireText } from '../action-rules.ts';

export interface OrderRecord extends ProductionOrder {
  /** The record that raised it, through which it is corrected. */
  actionId: string;
}

/**
 * The number is indexed because openOrderOf looks orders up by it.
 */
export const orders = defineCollection<OrderRecord, 'orderId'>({
  name: 'manufacturing-orders',
  module: 'manufacturing',
  noun: 'order',
  idField: 'orderId',
  indexes: ['orderNumber'],
});

/** The order that a record names, which must not be closed. */
export function openOrderOf(context: TenantContext, details: Details): OrderRecord {
  const orderNumber = requireText(details, ORDER_KEY);
  const order =
    orders.findBy(context, { orderNumber }) ??
    refuse(404, 'order_not_found', ['The order was not found.', 'Oda haikupatikana.']);
  if (order.status === 'closed')
    refuse(409, 'order_closed', [
      `${orderNumber} is already closed. Correct what was recorded for it instead.`,
      `${orderNumber} imeshafungwa. Rekebisha kilichorekodiwa kwa oda hiyo badala yake.`,
    ]);
  return order;
}

/**
 * Filtering keeps the sequence of liveActions, and followUpdates takes the last entry as the
 * latest, so sorting here would change an order's status.
 */
export function recordsOfOrder(context: TenantContext, order: OrderRecord, ...types: string[]): ActionRecord[] {
  return liveActions(context, ...types).filter(({ details }) => detailText(details, ORDER_KEY) === order.orderNumber);
}
