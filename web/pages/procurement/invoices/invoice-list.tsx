/*
 * Lists the supplier bills and expenses of the company, with what was paid and what is still owed
 * on each. The rows come ready-made from the purchases source, where accounting documents are
 * already joined to their orders and settled, so the columns only pick fields and format them. A
 * click on a row and its Open action share one function, which chooses the dialog by whether the
 * row has an order.
 */
import { MINUTE_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { attachPurchaseInvoiceProof } from '#features/purchase-orders/proof-files.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openPurchaseInvoice, viewPurchaseOrder } from '../frame/openers.ts';
import { statusBadge } from '../frame/statuses.tsx';
import { openExpensePurchaseInvoice } from './document-dialog.tsx';
import { type InvoiceRow, purchaseInvoiceProofId } from './invoice-rows.ts';
import { purchases } from './purchase-data.ts';

/**
 * A row with an order is opened by the order's id, not by its bill, because one order may have
 * several invoices. An empty id counts as no order.
 */
function open({ purchaseOrderId, bill }: InvoiceRow) {
  return purchaseOrderId ? openPurchaseInvoice(purchaseOrderId) : openExpensePurchaseInvoice(bill);
}

/**
 * A bill may name an order number without an order being found for it. The number is then plain
 * text, as a link needs the id. The other way round, an id without a number still gives a link,
 * labelled with the word for open.
 */
function orderCell({ purchaseOrderId, poNumber }: InvoiceRow) {
  if (!purchaseOrderId) return poNumber || '—';
  return (
    <Button variant="link" onClick={() => viewPurchaseOrder(purchaseOrderId)}>
      {poNumber || WORDS.open()}
    </Button>
  );
}

export function View() {
  useFresh(purchases, MINUTE_MS);
  // Read row by row, since one list may hold several currencies. The paid and balance columns take
  // this alone, without a sort key: both amounts are worked out in the browser and are no fields
  // the server was asked to sort by.
  const money = { currency: (row: InvoiceRow) => row.bill.currencyCode };

  return (
    <Screen id="tab-invoices" title={lang('Purchase Invoices', 'Ankara za Manunuzi')}>
      <RecordList<InvoiceRow>
        source={purchases}
        rowKey={(row) => row.bill.invoiceId}
        failed={lang('Failed to load purchase invoices', 'Imeshindwa kupakia ankara za manunuzi')}
        empty={lang(
          "No purchase invoices yet. Receive the goods on a purchase order (GRN), then record the supplier's invoice against it.",
          'Bado hakuna ankara za manunuzi. Pokea bidhaa za oda (GRN), kisha andika ankara ya msambazaji kwa oda hiyo.',
        )}
        columns={[
          textColumn(WORDS.invoice(), (row) => row.bill.referenceNumber || row.bill.invoiceId, {
            strong: true,
            nowrap: true,
            sortKey: 'referenceNumber',
            detail: (row) => formatCalendarDate(row.bill.issueDate),
          }),
          textColumn(WORDS.supplier(), (row) => row.supplierName, { sortKey: 'customerName' }),
          { header: lang('Order', 'Oda'), value: (row) => row.poNumber, cell: orderCell, nowrap: true },
          amountColumn(WORDS.total(), (row) => row.total, { ...money, sortKey: 'totalAmount' }),
          amountColumn(lang('Paid', 'Imelipwa'), (row) => row.paid, money),
          amountColumn(WORDS.balance(), (row) => row.balance, money),
          badgeColumn(WORDS.status(), (row) => statusBadge(row.status)),
        ]}
        onRowClick={open}
        rowActions={(row) => [
          { label: WORDS.open(), run: () => open(row) },
          {
            label: lang('Attach proof', 'Ambatisha uthibitisho'),
            // The dialog for documents without an order reads its proofs by this same id, so a
            // file attached here shows there too. Change both together.
            run: () => attachPurchaseInvoiceProof(purchaseInvoiceProofId(row.bill)),
          },
        ]}
      />
    </Screen>
  );
}
