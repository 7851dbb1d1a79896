/*
 * Draws the supplier screen: a searchable table of all suppliers with a button for adding one. The
 * rows come from the shared suppliers resource, the same one that the edit and delete actions
 * refresh, so this screen needs no reload of its own. A click on a row opens the detail dialog,
 * and the row menu leads to the actions for that supplier.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, type Column, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { personColumn } from '#ui/table/person-column.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openNewSupplierModal } from '../frame/openers.ts';
import { statusBadge } from '../frame/statuses.tsx';
import { deleteSupplier, editSupplier, sendSupplierMessage } from './supplier-actions.tsx';
import { viewSupplier } from './supplier-detail.tsx';

/**
 * A function and not a constant, so the headings are worded anew at each render instead of once
 * when the module loads. A supplier without a status gets the active badge, as in the detail
 * dialog.
 */
const columns = (): Column<Vendor>[] => [
  personColumn(WORDS.supplier(), supplierName),
  textColumn(lang('Contact Person', 'Mhusika'), (supplier) => supplier.contactPerson),
  phoneColumn((supplier) => supplier.phone),
  textColumn(WORDS.email(), (supplier) => supplier.email),
  badgeColumn(WORDS.status(), (supplier) => statusBadge(supplier.status ?? 'active')),
];

/**
 * Each entry closes over the supplier of its own row and calls it only when chosen. Viewing from
 * the menu opens the same dialog as a click on the row.
 */
function rowActions(supplier: Vendor): Action[] {
  return [
    { label: lang('Send SMS/Mail', 'Tuma SMS/Barua'), run: () => sendSupplierMessage(supplier) },
    { label: WORDS.view(), run: () => viewSupplier(supplier) },
    { label: WORDS.edit(), run: () => editSupplier(supplier) },
    { label: WORDS.delete(), danger: true, run: () => deleteSupplier(supplier) },
  ];
}

export function View() {
  // The count appears only once the list has loaded. An empty list is still truthy, so it gives "
  // (0)", while a list that isn't there yet adds nothing to the title.
  const count = suppliers.data ? ` (${suppliers.data.length})` : '';
  return (
    <Screen
      id="tab-vendors"
      title={lang('Approved Suppliers', 'Wasambazaji Walioidhinishwa') + count}
      mainAction={{ label: lang('Add Supplier', 'Ongeza Msambazaji'), run: openNewSupplierModal }}
    >
      <RecordList<Vendor>
        source={suppliers}
        rowKey={(supplier) => supplier.vendorId}
        search={lang('Search suppliers…', 'Tafuta wasambazaji…')}
        failed={lang('Failed to load vendors', 'Imeshindwa kupakia wasambazaji')}
        empty={lang(
          'No vendors yet. Click "+ Add Supplier" to create one.',
          'Bado hakuna wasambazaji. Bofya "+ Ongeza Msambazaji" kuongeza.',
        )}
        columns={columns()}
        onRowClick={viewSupplier}
        rowActions={rowActions}
      />
    </Screen>
  );
}
