/*
 * Lists the purchase orders with search, status and month filters, key figures above and actions
 * on each row. The rows are copies of the loaded orders with the supplier's name taken from the
 * supplier book, and searching, showing and acting all work on these copies. The chosen month
 * lives in a signal shared between the filter and the code that builds its options.
 */
import { useSignal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { calendarDay, today } from '#contract/calendar-day.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { formatMonth } from '#core/time/dates.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { poSupplierName } from '#features/purchase-orders/order-supplier.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { isOverdue } from '../dashboard/order-figures.ts';
import { OrderKpis } from '../dashboard/order-kpis.tsx';
import { openNewPOModal, viewPurchaseOrder } from '../frame/openers.ts';
import { OrderStatus, statusBadge } from '../frame/statuses.tsx';
import { orderActions } from './order-actions.ts';

/**
 * Fixes the order of the choices in the status filter. A status missing here can still appear in a
 * row, but cannot be filtered for.
 */
const STATUSES = ['draft', 'approved', 'sent', 'partially_received', 'fully_received', 'cancelled'];

/**
 * The order date wins, and the creation time stands in when there is none. The "Ordered" column
 * and the month filter both use this, so a row falls under the month it shows.
 */
const poOrderWhen = (order: PurchaseOrder) => calendarDay(order.orderDate || order.createdAt);
/**
 * The first seven characters are the year and month: "2025-03-14" gives "2025-03".
 */
const monthOf = (order: PurchaseOrder) => poOrderWhen(order).slice(0, 7);

/**
 * Builds the month choices from the orders at hand, so months without orders are not offered.
 */
function monthOptions(chosen: string) {
  // The chosen month is added so that it stays selectable even if its last order disappears. The
  // set removes repeats and filter(Boolean) drops the empty choice: with nothing chosen and orders
  // in 2025-01, 2025-03 and 2025-01, the result after sorting is 2025-03, then 2025-01. Year-month
  // text sorts in time order, so reversing it puts the newest first.
  const months = new Set([chosen, ...(purchaseOrders.data ?? []).map(monthOf)].filter(Boolean));
  return [...months]
    .toSorted()
    .toReversed()
    .map((value) => ({ value, label: formatMonth(value) }));
}

/**
 * The row copies are rebuilt when either the orders or the suppliers change, because a renamed
 * supplier alters the rows even if no order did.
 */
export function View() {
  // An empty string stands for all months. The signal is kept here rather than inside the list
  // because monthOptions needs to know the choice too.
  const month = useSignal('');
  // Rows carry the book's names, so that a search finds an order by its supplier's new name.
  const named = useMemo(
    () => purchaseOrders.data?.map((order) => ({ ...order, supplierName: poSupplierName(order) })) ?? [],
    [purchaseOrders.data, suppliers.data],
  );

  // The list takes its loading and failure state from purchaseOrders, while partOf swaps in the
  // named rows. Search covers the status both as its raw value and as its translated label, so
  // either finds the order.
  return (
    <Screen
      id="tab-pos"
      title={lang('Purchase Orders', 'Oda za Manunuzi')}
      mainAction={{ label: lang('New Purchase Order', 'Oda Mpya ya Manunuzi'), run: () => openNewPOModal() }}
    >
      <div class="vxmh-repeat">
        <OrderKpis />
      </div>
      <RecordList<PurchaseOrder>
        source={partOf(purchaseOrders, () => named)}
        rowKey={(order) => order.purchaseOrderId}
        searchId="poSearch"
        search={lang('Search purchase orders…', 'Tafuta oda za manunuzi…')}
        searchText={(order) => [
          order.purchaseOrderNumber,
          order.supplierName,
          order.status,
          statusBadge(order.status).label,
        ]}
        filters={[
          {
            ...statusFilter(STATUSES.map((value) => ({ value, label: statusBadge(value).label }))),
            id: 'poStatusFilter',
          },
          {
            id: 'poMonthFilter',
            label: WORDS.month(),
            all: lang('All Months', 'Miezi Yote'),
            options: monthOptions(month.value),
            chosen: month,
            value: monthOf,
          },
        ]}
        failed={lang('Failed to load purchase orders', 'Imeshindwa kupakia oda za manunuzi')}
        empty={lang(
          'No purchase orders yet. Create your first purchase order.',
          'Bado hakuna oda. Unda oda yako ya kwanza.',
        )}
        columns={[
          textColumn(lang('PO number', 'Namba ya oda'), (order) => order.purchaseOrderNumber, {
            strong: true,
            nowrap: true,
          }),
          textColumn(WORDS.supplier(), (order) => order.supplierName),
          dateColumn(lang('Ordered', 'Imeagizwa'), poOrderWhen),
          dateColumn(lang('Expected', 'Inatarajiwa'), (order) => order.expectedDeliveryDate, {
            // Marks the expected date of an overdue order in the danger tone; otherwise the tone
            // is false and the date looks ordinary.
            tone: (order) => isOverdue(order, today()) && 'danger',
          }),
          amountColumn(WORDS.amount(), (order) => order.totalAmount, {
            // Orders may differ in currency, so it is taken from each row. Amounts are shown as
            // they are, not converted.
            currency: (order) => order.currencyCode,
          }),
          {
            header: WORDS.status(),
            // The column's value is the plain status, while cell draws the badge in its place.
            value: (order) => order.status,
            phone: 'status',
            cell: (order) => <OrderStatus order={order} />,
          },
        ]}
        rowKind={(order) => order.status === 'cancelled' && 'muted'}
        onRowClick={(order) => viewPurchaseOrder(order.purchaseOrderId)}
        rowActions={orderActions}
      />
    </Screen>
  );
}
