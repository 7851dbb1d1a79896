/*
 * Shows the purchase orders of the accounting page and the steps that can be taken on each. The
 * list works on rows shaped like accounting documents, while badges and actions go back to the
 * full order through `orderById`, because a row lacks the details of its progress. Approving and
 * deleting reload the order store, from which the rows are derived. Paying and invoicing open
 * Procurement's own sheets, which are handed `announceBooksChanged` as a callback.
 */
import { PackageCheck } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { isSameName } from '#contract/name-key.ts';
import { isPlaced, poInvoiceableLines, poPayable, poRemainingLines } from '#contract/procurement/order-progress.ts';
import type { PurchaseOrder } from '#contract/procurement/purchase-order.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor } from '#core/session/session-store.ts';
import { orderUnread } from '#features/purchase-orders/failure-text.ts';
import { approvePurchaseOrder, purchaseOrders, readPurchaseOrder } from '#features/purchase-orders/order-requests.ts';
import { sendingNotes } from '#features/purchase-orders/sending-notes.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn } from '#ui/table/columns.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import {
  dueDateColumn,
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
} from '../documents/document-columns.ts';
import { statusBadge } from '../documents/document-labels.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { createAction } from '../frame/create-action.ts';
import { orderById, orderRow, orderRows } from './order-rows.ts';

/** Whoever may cancel and delete an order. */
const canRemove = () => isAdministrator(actor.value);

/**
 * Both words count as cancelled, so such a row is treated as voided by the list and offers no
 * mail.
 */
const isCancelled = ({ status }: AccountingDocument) => status === 'cancelled' || status === 'voided';
/**
 * The reply's content is dropped, since the list needs only to know whether the order was
 * cancelled.
 */
const cancelOrder = async (purchaseOrderId: string) => {
  const input = { params: { purchaseOrderId }, body: {}, bare: true } as const;
  const result = await companyData.call('POST /procurement/purchase-orders/:purchaseOrderId/cancel', input);
  return mapResult(result, () => ({}));
};
/**
 * Shared by the list's own trash request and the delete action of a single row, so both go through
 * the same call.
 */
const trashOrder = (purchaseOrderId: string) =>
  companyData.call('DELETE /procurement/purchase-orders/:purchaseOrderId', { params: { purchaseOrderId }, bare: true });

/**
 * The row says "received" for a part delivery too, so the order is asked first. Of 10 ordered with
 * 4 received, the row alone would look complete; this badge shows a warning instead.
 */
function orderBadge({ invoiceId, status }: AccountingDocument): BadgeLook {
  if (orderById(invoiceId)?.status === 'partially_received')
    return { label: lang('Part received', 'Imepokelewa sehemu'), tone: 'warning' };
  return status === 'received' ? { ...statusBadge(status), tone: 'success' } : statusBadge(status);
}

/** With the sum that the order has now: a colleague may have corrected it since the list was read. */
async function sendMail({ invoiceId }: AccountingDocument) {
  // The sheet's code, the order and the suppliers load side by side. Only a failed order stops the
  // mail; without suppliers the book is empty and the sheet opens with no supplier details.
  const code = import('../documents/send-document.ts');
  const loaded = await forDialog(Promise.all([code, readPurchaseOrder(invoiceId), suppliers.load()]));
  if (!loaded) return;
  const [{ openDocSendMail }, order] = loaded;
  if (!order.ok) return toast(orderUnread(order), 'error');
  // The row is built again from the order just read, and everything below uses it instead of the
  // row that was clicked.
  const row = orderRow(order.data);
  const book = suppliers.data ?? [];
  // The supplier's id decides. The name is tried only when no id matches, and then only if a
  // single supplier bears it: with two of the same name neither is taken, as the mail could go to
  // the wrong one.
  const namesakes = book.filter((supplier) => isSameName(supplierName(supplier), row.customerName));
  const supplier =
    book.find(({ vendorId }) => vendorId === row.customerId) ?? (namesakes.length === 1 ? namesakes[0] : undefined);
  void openDocSendMail('purchase_order', row, supplier ?? {}, sendingNotes(order.data));
}

/**
 * Asks for confirmation before the request, then reloads the orders so that the row leaves the
 * list.
 */
function deletePurchaseOrderAction({ invoiceId }: AccountingDocument) {
  return runRequest({
    confirm: { message: lang('Delete this purchase order?', 'Futa oda hii ya manunuzi?'), danger: true },
    request: () => trashOrder(invoiceId),
    success: lang('Purchase order deleted.', 'Oda ya manunuzi imefutwa.'),
    failure: lang('Failed to delete.', 'Imeshindwa kufuta.'),
    reload: purchaseOrders,
  });
}

/**
 * Takes the full order, not the row, because `approvePurchaseOrder` needs it. The reload brings
 * the new status, and with it the next steps in `rowActions`.
 */
function approve(order: PurchaseOrder) {
  return runRequest({
    request: () => approvePurchaseOrder(order),
    success: lang('Purchase order approved.', 'Oda ya manunuzi imeidhinishwa.'),
    failure: lang('Failed to approve.', 'Imeshindwa kuidhinisha.'),
    reload: purchaseOrders,
  });
}

/** The next steps are those of Procurement, in its order. */
function rowActions(row: AccountingDocument) {
  // An order that is not in the store leaves only the mail and delete entries, as the other steps
  // need its progress.
  const order = orderById(row.invoiceId);
  const placed = order && isPlaced(order) ? order : undefined;
  // A step that does not apply leaves a false or undefined entry in its place. A draft offers
  // approval; a placed order offers payment while a balance is due, receipt while goods are
  // awaited, and an invoice while lines can still be invoiced. Several of these can show at once.
  return [
    order?.status === 'draft' && { label: WORDS.approve(), run: () => approve(order) },
    placed &&
      poPayable(placed).balance > 0 && {
        label: lang('Pay', 'Lipa'),
        // The sheet loads on the click. When `forDialog` gives nothing back, the optional call
        // does nothing.
        run: async () =>
          (await forDialog(import('#features/purchase-orders/pay-sheet.tsx')))?.openPaySheet(
            placed,
            announceBooksChanged,
          ),
      },
    placed &&
      poRemainingLines(placed).length > 0 && {
        label: lang('Receive', 'Pokea'),
        // The order is passed along, so the form opens with its supplier and awaited lines filled
        // in.
        run: async () => void (await forDialog(import('./goods-received-dialog.tsx')))?.openNewGRNModal(placed),
      },
    placed &&
      poInvoiceableLines(placed).length > 0 && {
        label: lang('Record invoice', 'Andika ankara'),
        run: async () =>
          (await forDialog(import('#features/purchase-orders/invoice-sheet.tsx')))?.openInvoiceSheet(
            placed,
            announceBooksChanged,
          ),
      },
    !isCancelled(row) && { label: lang('Send Mail', 'Tuma Barua'), run: () => sendMail(row) },
    canRemove() && { label: WORDS.delete(), danger: true, run: () => deletePurchaseOrderAction(row) },
  ];
}

/**
 * The "received" filter covers part deliveries as well, since the rows carry one status for both.
 * Cancelled orders are filtered under their own value but labelled with the word used for voided
 * documents, in keeping with the rest of the page.
 */
export function View() {
  const title = lang('Purchase Orders', 'Oda za Manunuzi');
  return (
    <Screen
      id="tab-purchase-orders"
      title={title}
      mainAction={createAction('openNewPurchaseOrderModal')}
      moreActions={[
        {
          label: lang('Receive Goods', 'Pokea Bidhaa'),
          icon: PackageCheck,
          // Runs the action by its name in the folder's navigation, so the button and the
          // navigation open the same form.
          run: () => runPageAction('openNewGRNModal'),
        },
      ]}
    >
      <DocumentList
        label={title}
        source={orderRows}
        nouns={[lang('purchase order', 'oda ya manunuzi'), lang('purchase orders', 'oda za manunuzi')]}
        search={lang('Search purchase orders…', 'Tafuta oda za manunuzi…')}
        searchId="poSearchFilter"
        statuses={['draft', 'approved', 'sent', 'received', { value: 'cancelled', label: statusBadge('voided').label }]}
        isVoided={isCancelled}
        voidRequest={cancelOrder}
        trashRequest={trashOrder}
        trash={lang('the Trash of Procurement', 'kwenye Tupio la Manunuzi')}
        canRemove={canRemove()}
        columns={[
          referenceColumn(lang('PO #', 'Namba')),
          partyColumn(WORDS.supplier()),
          issueDateColumn(),
          dueDateColumn(lang('Delivery Date', 'Tarehe ya Kuletwa')),
          moneyColumn(),
          badgeColumn(WORDS.status(), orderBadge),
        ]}
        rowActions={rowActions}
        empty={lang(
          'No purchase orders yet. Create your first purchase order.',
          'Bado hakuna oda za manunuzi. Tengeneza oda yako ya kwanza.',
        )}
      />
    </Screen>
  );
}
