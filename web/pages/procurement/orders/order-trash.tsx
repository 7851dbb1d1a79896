import { orderTotal } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/resource.ts';
import { Screen } from '#ui/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { userName } from '../frame/member-names.ts';
import { poSupplierName, trashedOrders } from '../frame/procurement-data.ts';
import { statusBadge } from '../frame/statuses.tsx';
import { purgePO, restorePO } from './order-lifecycle.ts';

function loadFailure(): string {
  const state = trashedOrders.state.value;
  return state.status === 'failed' && state.failure.status === 403
    ? lang('Trash is available to owners, admins and directors.', 'Tupio ni la wamiliki, wasimamizi na wakurugenzi.')
    : lang('Could not load Trash', 'Imeshindwa kupakia Tupio');
}

export function View() {
  useFresh(trashedOrders);
  return (
    <Screen id="tab-trash" title={lang('Trash', 'Tupio')}>
      <RecordList<PurchaseOrder>
        source={trashedOrders}
        rowKey={(order) => order.purchaseOrderId}
        failed={loadFailure()}
        empty={lang('Trash is empty.', 'Tupio ni tupu.')}
        columns={[
          textColumn(lang('PO number', 'Namba ya oda'), (order) => order.purchaseOrderNumber, {
            strong: true,
            nowrap: true,
          }),
          textColumn(lang('Supplier', 'Msambazaji'), poSupplierName),
          amountColumn<PurchaseOrder>(lang('Amount', 'Kiasi'), orderTotal, { currency: (order) => order.currencyCode }),
          badgeColumn(lang('Status', 'Hali'), (order) => statusBadge(order.status)),
          dateColumn(lang('Deleted', 'Imefutwa'), (order) => order.deletedAt, {
            detail: (order) => userName(order.deletedByUserId),
          }),
        ]}
        rowActions={(order) => [
          { label: lang('Restore', 'Rudisha'), run: () => restorePO(order) },
          { label: lang('Delete forever', 'Futa kabisa'), danger: true, run: () => purgePO(order) },
        ]}
      />
    </Screen>
  );
}
