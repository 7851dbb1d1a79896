/*
 * Shows the sales orders in a searchable list that can be narrowed by status, with a button for
 * creating one. Each row can be edited, converted to an invoice, mailed or deleted, and every one
 * of these is handed to a helper from elsewhere. The editor's code is imported only when a row is
 * edited.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { deleteAction } from '../documents/delete-action.ts';
import { editCurrent } from '../documents/document-changes.ts';
import {
  issueDateColumn,
  moneyColumn,
  partyColumn,
  referenceColumn,
  statusColumn,
} from '../documents/document-columns.ts';
import { DocumentList } from '../documents/document-list.tsx';
import { documentsOfType } from '../documents/document-requests.ts';
import { listOfDocuments } from '../documents/listed-documents.ts';
import { mailAction } from '../documents/output-actions.ts';
import { createAction } from '../frame/create-action.ts';
import { convertSalesOrderToInvoice } from './order-invoicing.ts';

/**
 * Made once when the module loads, so each render of View hands the list the same source.
 */
const salesOrders = listOfDocuments(['sales_order']);

function rowActions(order: AccountingDocument) {
  return [
    {
      label: WORDS.edit(),
      // The editor gets the order that editCurrent passes in, which is why the callback uses its
      // own argument and not the row's order. If forDialog yields no module, nothing opens. The
      // void drops the promise of editSalesOrder, so the callback ends once the edit has started
      // and does not wait for the editor.
      run: () =>
        editCurrent(
          order,
          async (it) => void (await forDialog(import('./sales-order-editor.tsx')))?.editSalesOrder(it),
        ),
    },
    { label: lang('Convert to Invoice', 'Geuza kuwa Ankara'), run: () => convertSalesOrderToInvoice(order) },
    mailAction('sales_order', order),
    deleteAction(order, {
      question: lang('Delete this sales order?', 'Futa oda hii ya mauzo?'),
      success: lang('Sales order deleted.', 'Oda ya mauzo imefutwa.'),
    }),
  ];
}

/**
 * The titles and labels are looked up on each render rather than kept in constants, so they follow
 * the language in use at that moment.
 */
export function View() {
  const title = lang('Sales Orders', 'Oda za Mauzo');
  return (
    <Screen id="tab-sales-orders" title={title} mainAction={createAction('openNewSalesOrderModal')}>
      <DocumentList
        label={title}
        source={salesOrders}
        searched={documentsOfType('sales_order')}
        nouns={[lang('sales order', 'oda ya mauzo'), lang('sales orders', 'oda za mauzo')]}
        search={lang('Search sales orders…', 'Tafuta oda za mauzo…')}
        searchId="soSearchFilter"
        statuses={['draft', 'confirmed', 'fulfilled', 'cancelled', 'voided']}
        columns={[
          referenceColumn(lang('Order #', 'Namba')),
          partyColumn(),
          issueDateColumn(),
          moneyColumn(),
          statusColumn(),
        ]}
        rowActions={rowActions}
        empty={lang(
          'No sales orders yet. Create your first sales order.',
          'Bado hakuna oda za mauzo. Tengeneza oda yako ya kwanza.',
        )}
      />
    </Screen>
  );
}
