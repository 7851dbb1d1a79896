/*
 * Shows the suppliers screen: a searchable party list fed by the shared suppliers book, with a
 * main button that creates a supplier. Clicking a row and choosing View in its menu both lead to
 * viewVendor, and the other row actions come from supplierActions.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { createAction } from '../frame/create-action.ts';
import { bookActions } from '../import-export/book-actions.ts';
import { PartyList } from '../parties/party-list.tsx';
import { SUPPLIER_MESSAGES, supplierActions, viewVendor } from './supplier-actions.ts';

function rowActions(supplier: Vendor) {
  // Relies on supplierActions returning the message action first: message, edit, delete becomes
  // message, view, edit, delete. No leave callback is passed, as a row has no detail view to
  // close.
  const [message, ...changes] = supplierActions(supplier);
  return [message, { label: WORDS.view(), run: () => viewVendor(supplier) }, ...changes];
}

/**
 * The messageGroup is the same constant that the row's message action gets, so the list and its
 * rows must keep using one value.
 */
export function View() {
  const title = lang('Suppliers', 'Wasambazaji');
  return (
    <Screen
      id="tab-vendors"
      title={title}
      mainAction={createAction('openNewVendorModal')}
      moreActions={bookActions('vendors')}
    >
      <PartyList<Vendor>
        prefix="vendor"
        label={title}
        source={suppliers}
        rowKey={(supplier) => supplier.vendorId}
        search={lang('Search suppliers…', 'Tafuta wasambazaji…')}
        messageGroup={SUPPLIER_MESSAGES}
        bulkSmsHint={lang('Send SMS to vendors', 'Tuma SMS kwa wasambazaji')}
        columns={[
          textColumn(WORDS.name(), (supplier) => supplier.displayName, { strong: true }),
          textColumn(lang('Contact', 'Mhusika'), (supplier) => supplier.contactPerson),
        ]}
        onRowClick={viewVendor}
        rowActions={rowActions}
        empty={lang('No vendors yet. Add your first vendor.', 'Bado hakuna wasambazaji. Ongeza wa kwanza.')}
        unreachable={lang('Network error loading vendors.', 'Hitilafu ya mtandao katika kupakia wasambazaji.')}
        failed={lang('Could not load suppliers.', 'Imeshindwa kupakia wasambazaji.')}
      />
    </Screen>
  );
}
