/*
 * Shows the purchase orders in Trash, with who deleted them and when, and lets each be restored or
 * deleted forever. The rows come from trashedOrders, and the two row actions are those of the
 * order lifecycle. What the screen adds is the wording for a failed load and the question before a
 * final deletion.
 */
import { orderTotal } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { poSupplierName } from '#features/purchase-orders/order-supplier.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { userName } from '../frame/member-names.ts';
import { trashedOrders } from '../frame/procurement-data.ts';
import { statusBadge } from '../frame/statuses.tsx';
import { purgePO, restorePO } from './order-lifecycle.ts';

/**
 * A refusal for lack of rights gets its own text, because trying again would not help there. The
 * status must be "failed" before failure is read, as the other states need not have one.
 */
function loadFailure(): string {
  const state = trashedOrders.state.value;
  return state.status === 'failed' && state.failure.status === 403
    ? lang('Trash is available to owners, admins and directors.', 'Tupio ni la wamiliki, wasimamizi na wakurugenzi.')
    : lang('Could not load Trash', 'Imeshindwa kupakia Tupio');
}

/**
 * loadFailure is called on each render, so its text follows the current state of the resource.
 */
export function View() {
  // Stands first, before anything is drawn from the resource. It is a hook, so it must not be put
  // behind a condition.
  useFresh(trashedOrders);
  // purgePO asks nothing itself, which is why purgeQuestion is given here; without it, the warning
  // that the deletion cannot be undone would be lost. Amounts come from orderTotal and appear in
  // the order's own currency.
  return (
    <Screen id="tab-trash" title={WORDS.trash()}>
      <TrashList<PurchaseOrder>
        source={trashedOrders}
        rowKey={(order) => order.purchaseOrderId}
        failed={loadFailure()}
        columns={[
          textColumn(lang('PO number', 'Namba ya oda'), (order) => order.purchaseOrderNumber, {
            strong: true,
            nowrap: true,
          }),
          textColumn(WORDS.supplier(), poSupplierName),
          amountColumn<PurchaseOrder>(WORDS.amount(), orderTotal, { currency: (order) => order.currencyCode }),
          badgeColumn(WORDS.status(), (order) => statusBadge(order.status)),
        ]}
        deletedAt={(order) => order.deletedAt}
        deletedBy={(order) => userName(order.deletedByUserId)}
        restore={restorePO}
        purge={purgePO}
        words={{
          purgeQuestion: lang(
            'Delete this purchase order forever? This cannot be undone.',
            'Futa oda hii kabisa? Hatua hii haiwezi kutenduliwa.',
          ),
        }}
      />
    </Screen>
  );
}
