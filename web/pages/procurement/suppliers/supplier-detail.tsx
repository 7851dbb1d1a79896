/*
 * Shows one supplier in a large dialog: its status and contact facts on top, and below them the
 * purchase orders placed with it. The orders are not asked for separately but picked out of the
 * shared purchase order list. A click on an order leads on to that order's own view. The supplier
 * record is the one handed in by the caller, so the facts stay as they were when the dialog was
 * opened.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { formatPhone } from '#contract/phone-number.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { partyAddressLines } from '#documents/text/party-lines.ts';
import { purchaseOrders } from '#features/purchase-orders/order-requests.ts';
import { supplierName } from '#features/suppliers/supplier-book.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { viewPurchaseOrder } from '../frame/openers.ts';
import { Status, statusBadge } from '../frame/statuses.tsx';

export function viewSupplier(supplier: Vendor): void {
  // The two ids are the same key under different names: an order's supplierId holds the vendorId
  // of the supplier. partOf wraps the shared resource and not a finished array, so RecordList gets
  // a source whose loading and failure it can show by itself. The part is made once, outside the
  // dialog's render function, so a new render doesn't create another one.
  const orders = partOf(purchaseOrders, (all) => all.filter(({ supplierId }) => supplierId === supplier.vendorId));
  // The content is passed as a function, so its labels are worded when the dialog renders. A
  // supplier without a status is shown as active, which is the same fallback as in the supplier
  // list.
  void openDialog(() => (
    <Dialog size="large" title={supplierName(supplier)} actions={<Status of={supplier.status ?? 'active'} />}>
      <Stack>
        <Facts
          facts={[
            { label: lang('Contact Person', 'Mhusika'), value: supplier.contactPerson },
            { label: WORDS.email(), value: supplier.email, wide: true },
            { label: WORDS.phone(), value: formatPhone(supplier.phone) },
            { label: 'TIN', value: supplier.tin },
            { label: 'VRN', value: supplier.vrn },
            { label: WORDS.address(), value: partyAddressLines(supplier).join(', '), wide: true },
          ]}
        />
        <RecordList<PurchaseOrder>
          source={orders}
          rowKey={(order) => order.purchaseOrderId}
          search={false}
          empty={lang('No purchase orders with this supplier yet.', 'Bado hakuna oda kwa msambazaji huyu.')}
          columns={[
            textColumn(lang('PO number', 'Namba ya oda'), (order) => order.purchaseOrderNumber, {
              strong: true,
              nowrap: true,
            }),
            dateColumn(lang('Ordered', 'Imeagizwa'), (order) => order.orderDate),
            amountColumn(WORDS.amount(), (order) => order.totalAmount, {
              // The currency is read from each order, since one supplier's orders may be in
              // different currencies and no single one fits the column.
              currency: (order) => order.currencyCode,
            }),
            badgeColumn(WORDS.status(), (order) => statusBadge(order.status)),
          ]}
          onRowClick={(order) => viewPurchaseOrder(order.purchaseOrderId)}
        />
      </Stack>
    </Dialog>
  ));
}
