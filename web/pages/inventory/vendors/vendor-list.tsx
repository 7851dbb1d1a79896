/*
 * Shows the vendors as a searchable list, with actions to add, edit, delete and export them. The
 * rows, the count in the title and the export all read the shared supplier book, which is also
 * what a delete reloads. Adding, editing and viewing are handed to the dialogs module, whose field
 * list also shapes the CSV columns.
 */
import { Download } from 'lucide-preact';
import type { Vendor } from '#contract/accounting/party.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { DETAIL_FIELDS, openVendorEditor, viewInvVendor } from './vendor-dialogs.tsx';

/**
 * A vendor without a status counts as active, the same rule the status filter uses. Any other
 * status keeps its own word in English but becomes "si hai" in Swahili: "blocked" reads "blocked"
 * or "si hai", with the warning tone either way.
 */
function statusLook(status = 'active'): BadgeLook {
  return status === 'active'
    ? { label: lang('active', 'hai'), tone: 'success' }
    : { label: lang(status, 'si hai'), tone: 'warning' };
}

/**
 * The headings use the English labels whatever the display language, so the file layout stays the
 * same for both.
 */
function exportInvVendorsCSV(all: readonly Vendor[]) {
  const header = ['Name', ...DETAIL_FIELDS.map(([, english]) => english), 'Status'];
  // Cells must follow the header's order: name, detail fields, status. Both rows and header map
  // the same field list, which keeps them lined up when a field is added.
  const rows = all.map((vendor) => [vendor.displayName, ...DETAIL_FIELDS.map(([name]) => vendor[name]), vendor.status]);
  return saveCsv('vendors-export.csv', [header, ...rows], 'quoted');
}

function deleteInvVendor(vendor: Vendor) {
  return runRequest({
    confirm: lang(
      `Delete vendor "${vendor.displayName}"? This cannot be undone.`,
      `Futa msambazaji "${vendor.displayName}"? Hatua hii haiwezi kutenduliwa.`,
    ),
    // The path's vendorId is read from the vendor itself, which is passed whole as the params.
    request: () => companyData.call('DELETE /accounting/vendors/:vendorId', { params: vendor, bare: true }),
    reload: suppliers,
  });
}

export function View() {
  // Until the vendors have loaded there is no count in the title and the export is disabled. An
  // empty list is still truthy, so it shows (0) and can be exported as a header row alone.
  const all = suppliers.data;

  return (
    <Screen
      title={lang('Vendors', 'Wasambazaji') + (all ? ` (${all.length})` : '')}
      mainAction={{ label: lang('Add Vendor', 'Ongeza'), run: () => void openVendorEditor() }}
      moreActions={[
        {
          label: lang('Export CSV', 'Hamisha CSV'),
          icon: Download,
          disabled: !all,
          // Exports all loaded vendors, including those hidden by the search box or the status
          // filter. The check also narrows the type for the call.
          run: () => all && exportInvVendorsCSV(all),
        },
      ]}
    >
      <RecordList<Vendor>
        source={suppliers}
        rowKey={(vendor) => vendor.vendorId}
        searchText={(vendor) => [vendor.displayName, vendor.companyName, vendor.email, vendor.phone]}
        filters={[
          {
            ...statusFilter([
              { value: 'active', label: lang('Active', 'Hai') },
              { value: 'inactive', label: lang('Inactive', 'Si hai') },
            ]),
            id: 'invVendorStatus',
            // Without this fallback a vendor with no status would match neither option, although
            // its badge says active.
            value: (vendor) => vendor.status ?? 'active',
          },
        ]}
        failed={lang('Failed to load vendors.', 'Imeshindwa kupakia wasambazaji.')}
        empty={lang(
          'No vendors yet. Click "+ Add Vendor" to create one.',
          'Bado hakuna wasambazaji. Bofya "+ Ongeza" kuongeza.',
        )}
        columns={[
          textColumn(WORDS.name(), (vendor) => vendor.displayName, { strong: true }),
          textColumn(lang('Contact', 'Mhusika'), (vendor) => vendor.contactPerson),
          textColumn(WORDS.email(), (vendor) => vendor.email),
          phoneColumn((vendor) => vendor.phone),
          badgeColumn(WORDS.status(), (vendor) => statusLook(vendor.status)),
        ]}
        onRowClick={viewInvVendor}
        rowActions={(vendor) => [
          { label: WORDS.edit(), run: () => void openVendorEditor(vendor) },
          { label: WORDS.delete(), danger: true, run: () => deleteInvVendor(vendor) },
        ]}
      />
    </Screen>
  );
}
