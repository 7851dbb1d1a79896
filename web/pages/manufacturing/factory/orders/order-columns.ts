/*
 * Provides the columns, the new-order action and the row behaviour that the lists of orders have
 * in common. Each list picks the columns it wants and spreads the result of useOrderRows into its
 * table.
 */
import type { ProductionOrder } from '#contract/manufacturing/order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import type { RecordListProps } from '#ui/table/record-list.tsx';
import { flowAction } from '../../forms/open-flow.ts';
import { orders } from '../factory-data.ts';
import { orderStatuses, statusOf } from './order-terms.ts';

type OrderColumn = Column<ProductionOrder>;

export const numberOfOrder = (): OrderColumn =>
  textColumn(lang('Order', 'Oda'), (order) => order.orderNumber, { strong: true, nowrap: true });

export const productOfOrder = (): OrderColumn => textColumn(WORDS.product(), (order) => order.productName);

/**
 * The status passes through statusOf first, so different spellings of one status get the same
 * badge.
 */
export const statusOfOrder = (): OrderColumn =>
  badgeColumn(WORDS.status(), (order) => orderStatuses.look(statusOf(order)));

export const newOrderAction = () => flowAction('production-order', lang('New order', 'Oda mpya'));

/** What every list of orders shares. */
export function useOrderRows(): Pick<RecordListProps<ProductionOrder>, 'source' | 'rowKey' | 'onRowClick'> {
  // As this is a hook, useOrderRows must be called while a component renders, and on every render.
  useFresh(orders, 1000);
  return {
    source: orders,
    rowKey: (order) => order.orderId,
    // The drawer's code is loaded at the first click; if forDialog gives nothing back, the click
    // does nothing. Only the order number is passed on, as the drawer finds the order itself.
    onRowClick: async (order) => (await forDialog(import('./order-detail.tsx')))?.openOrderDetail(order.orderNumber),
  };
}
