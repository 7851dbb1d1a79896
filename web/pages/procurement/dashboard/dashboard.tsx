/*
 * Shows the procurement dashboard: key figures on top, and below them four queues of orders, each
 * waiting for one step. The figures and the queues read the same purchase order resource, so they
 * rest on the same list. The queues are cut from that list by status, delivery, invoicing and
 * balance, and a click on an order opens its details. An order can stand in more than one queue,
 * for instance when part of its goods has come and is yet to be invoiced.
 */
import type { ComponentChildren } from 'preact';
import { today } from '#contract/calendar-day.ts';
import { isPlaced, poPayable } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { poSupplierName } from '#features/purchase-orders/order-supplier.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { openNewPOModal, viewPurchaseOrder } from '../frame/openers.ts';
import { OrderStatus } from '../frame/statuses.tsx';
import { isAwaited, isInvoiceDue, isOverdue } from './order-figures.ts';
import { OrderKpis } from './order-kpis.tsx';

const SHOWN_ORDERS = 5;

interface QueueProps {
  /**
   * The order of this list matters, because the queue takes its rows from the end.
   */
  title: string;
  /** Newest first, as the list has them. */
  orders: PurchaseOrder[];
  /**
   * Draws the right-hand side of a row, called only for the orders that are shown.
   */
  trailing: (order: PurchaseOrder) => ComponentChildren;
}

/** The orders that have waited longest for one step. */
function Queue({ title, orders, trailing }: QueueProps) {
  // The badge counts all the orders, though at most five are listed. Of eight orders, newest
  // first, the slice keeps the fourth to the eighth, and reversing puts the eighth, the oldest, on
  // top. With fewer than five, all are shown.
  return (
    <Card title={title} actions={<Badge>{orders.length}</Badge>}>
      {orders.length === 0 && <EmptyState compact>{lang('Nothing is waiting.', 'Hakuna kinachosubiri.')}</EmptyState>}
      <ItemList>
        {orders
          .slice(-SHOWN_ORDERS)
          .toReversed()
          .map((order) => (
            <Item
              key={order.purchaseOrderId}
              title={poSupplierName(order)}
              detail={order.purchaseOrderNumber}
              trailing={trailing(order)}
              onClick={() => viewPurchaseOrder(order.purchaseOrderId)}
            />
          ))}
      </ItemList>
    </Card>
  );
}

function Queues({ orders }: { orders: PurchaseOrder[] }) {
  // The payment queue depends on this filter, since its own test looks only at the balance. The
  // tests for receiving and invoicing check for a placed order themselves. Drafts are taken from
  // the full list instead. Amounts in the queues stay in each order's own currency.
  const placed = orders.filter(isPlaced);
  return (
    <Grid>
      <Queue
        title={lang('To approve', 'Za kuidhinisha')}
        orders={orders.filter(({ status }) => status === 'draft')}
        trailing={(order) => <Text figure>{formatMoney(order.totalAmount, order.currencyCode)}</Text>}
      />
      <Queue
        title={lang('To receive', 'Za kupokea')}
        orders={placed.filter(isAwaited)}
        trailing={(order) => (
          <Text figure tone={isOverdue(order, today()) ? 'danger' : undefined}>
            {formatCalendarDate(order.expectedDeliveryDate)}
          </Text>
        )}
      />
      <Queue
        title={lang('To invoice', 'Zinazosubiri ankara')}
        orders={placed.filter(isInvoiceDue)}
        trailing={(order) => <OrderStatus order={order} />}
      />
      <Queue
        title={lang('To pay', 'Za kulipa')}
        orders={placed.filter((order) => poPayable(order).balance > 0)}
        trailing={(order) => <Text figure>{formatMoney(poPayable(order).balance, order.currencyCode)}</Text>}
      />
    </Grid>
  );
}

/**
 * The main action is wrapped so that it passes no argument: the opener would take one for an order
 * to edit.
 */
export function View() {
  return (
    <Screen
      id="tab-dashboard"
      title={lang('Procurement', 'Manunuzi')}
      mainAction={{ label: lang('New Purchase Order', 'Oda Mpya ya Manunuzi'), run: () => openNewPOModal() }}
    >
      <OrderKpis />
      <Loaded resource={purchaseOrders}>{(orders) => <Queues orders={orders} />}</Loaded>
    </Screen>
  );
}
