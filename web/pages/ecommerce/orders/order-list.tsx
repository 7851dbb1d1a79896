/*
 * Shows the orders as a table with editing, deletion and bulk deletion. Both kinds of deletion
 * send the same request through `sendDelete` and take their warning from `deletionNote`, so the
 * wording and the effect match for one order or many.
 */
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { bulkDelete } from '../bulk-delete.ts';
import { storeData } from '../store-data.ts';
import { STORE_WORDS } from '../store-words.ts';
import { deletionNote } from './deletion-note.ts';
import { noOrders, orderColumns, orders } from './order-data.ts';
import type { OrderRow } from './order-row.ts';

const sendDelete = ({ id }: OrderRow) =>
  storeData.call('DELETE /ecommerce/orders/:orderId', { params: { orderId: id }, bare: true });

/**
 * `deletionNote` gives an empty string for a settled order, and `trim` then removes the space left
 * after the question.
 */
function deleteOrder(order: OrderRow) {
  const question = lang('Delete this order? This cannot be undone.', 'Futa oda hii? Hili haliwezi kutenduliwa.');
  return runRequest({
    confirm: {
      message: `${question} ${deletionNote([order])}`.trim(),
      danger: true,
    },
    request: () => sendDelete(order),
    success: lang('Order deleted', 'Oda imefutwa'),
    failure: lang('Failed to delete order', 'Imeshindwa kufuta oda'),
  });
}

export const load = () => orders.load();

export function View() {
  useFresh(orders, 1000);
  // A row without an id cannot be addressed by the delete or status request, so it can't be
  // selected and has no actions. Its order number serves as the row key instead.
  return (
    <Screen id="tab-orders" title={STORE_WORDS.orders()}>
      <RecordList<OrderRow>
        source={orders}
        rowKey={(order) => order.id || order.orderNumber}
        empty={noOrders()}
        columns={orderColumns()}
        canSelect={(order) => order.id !== ''}
        bulkActions={bulkDelete(lang('orders', 'oda'), sendDelete, deletionNote)}
        rowActions={(order) =>
          order.id
            ? [
                {
                  label: WORDS.edit(),
                  // The dialog's code is loaded on the first edit. If `forDialog` yields nothing,
                  // `?.` ends the action quietly.
                  run: async () => void (await forDialog(import('./order-dialog.tsx')))?.editOrder(order),
                },
                { label: WORDS.delete(), danger: true, run: () => deleteOrder(order) },
              ]
            : []
        }
      />
    </Screen>
  );
}
