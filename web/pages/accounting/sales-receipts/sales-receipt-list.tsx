/*
 * Lists paid invoices as sales receipts. A receipt is not stored apart: a row is the invoice
 * itself, opened in the invoice view or printed as a receipt. Where a sale has been filed with the
 * tax authority, the row also shows the fiscal number and the filed amount.
 */
import { Printer } from 'lucide-preact';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { paymentMethodLabel } from '../cash-accounts/cash-accounts.ts';
import { issueDateColumn, partyColumn } from '../documents/document-columns.ts';
import { DocumentList, documentSearchText } from '../documents/document-list.tsx';
import { documentsOfType } from '../documents/document-requests.ts';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { createAction } from '../frame/create-action.ts';
import { printReceipt } from '../printing/print-document.ts';

/**
 * The status is part of the source, so an invoice that is not fully paid is no receipt here.
 */
const paidSales = listOfDocuments(['invoice'], { status: 'paid' });

/** The invoice's, and the tax authority's once it is filed. */
const receiptNumbers = ({ referenceNumber, fiscalReceiptNumber }: AccountingDocument) =>
  dotted(referenceNumber, fiscalReceiptNumber);

/**
 * The value and the cell both go through receiptNumbers, so the column's plain value and what is
 * drawn start from the same text.
 */
function receiptColumn(): Column<AccountingDocument> {
  return {
    header: lang('Receipt #', 'Namba'),
    value: receiptNumbers,
    strong: true,
    nowrap: true,
    // The dash stands in only when receiptNumbers gives an empty text. The badge depends on the
    // fiscal number alone.
    cell: (sale) => (
      <>
        {receiptNumbers(sale) || '—'}{' '}
        {sale.fiscalReceiptNumber && (
          <Badge tone="success" title={lang('TRA fiscal receipt', 'Risiti ya TRA')}>
            TRA
          </Badge>
        )}
      </>
    ),
  };
}

/**
 * The invoice view is imported on first use. If forDialog gives no module back, the click does
 * nothing.
 */
async function view(sale: AccountingDocument) {
  (await forDialog(import('../invoices/invoice-detail.tsx')))?.showInvoice(sale);
}

/**
 * The search text is extended with the fiscal number, so a receipt can be found by either of the
 * numbers in its first column. A row click and the View action share one function and cannot drift
 * apart.
 */
export function View() {
  const title = lang('Sales Receipts', 'Risiti za Mauzo');
  return (
    <Screen id="tab-sales-receipts" title={title} mainAction={createAction('openNewSalesReceiptModal')}>
      <DocumentList
        label={title}
        source={paidSales}
        searched={documentsOfType('invoice')}
        nouns={[lang('sales receipt', 'risiti ya mauzo'), lang('sales receipts', 'risiti za mauzo')]}
        search={lang('Search sales receipts…', 'Tafuta risiti za mauzo…')}
        searchId="srSearchFilter"
        searchText={(sale) => [documentSearchText(sale), sale.fiscalReceiptNumber]}
        columns={[
          receiptColumn(),
          partyColumn(),
          issueDateColumn(),
          // What the tax authority has is in shillings.
          amountColumn(WORDS.amount(), ({ filedAs, totalAmount }) => (filedAs ?? { totalAmount }).totalAmount, {
            // Amount and currency must switch on the same condition, or a figure would appear
            // under the wrong currency. A sale of 100 USD filed as 260,000 shows 260,000 in the
            // base currency, and one that is not filed shows 100 USD.
            currency: (sale) => (sale.filedAs ? BASE_CURRENCY : sale.currencyCode),
            sortKey: 'totalAmount',
          }),
          textColumn(
            lang('Payment Method', 'Njia ya Malipo'),
            (sale) => paymentMethodLabel(sale.paymentMethod) || lang('N/A', 'Haipo'),
          ),
        ]}
        onRowClick={view}
        rowActions={(sale) => [
          { label: WORDS.view(), run: () => view(sale) },
          { label: WORDS.receipt(), icon: Printer, run: () => printReceipt(sale) },
        ]}
        empty={lang(
          'No sales receipts yet. Paid invoices will appear here.',
          'Bado hakuna risiti za mauzo. Ankara zilizolipwa zitaonekana hapa.',
        )}
      />
    </Screen>
  );
}
