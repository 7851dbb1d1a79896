import { useSignal } from '@preact/signals';
import { Download, Plus } from 'lucide-preact';
import type { Vendor } from '#contract/accounting/party.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import type { BadgeLook } from '#ui/badge.tsx';
import { Button } from '#ui/button.tsx';
import { FilterSelect } from '#ui/filter-select.tsx';
import { runRequest } from '#ui/run-request.ts';
import { Screen } from '#ui/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { DETAIL_FIELDS, openVendorEditor, vendorPath, viewInvVendor } from './vendor-dialogs.tsx';

const vendors = createResource(async () =>
  mapResult(await tenantApi.get<{ vendors?: Vendor[] }>('/accounting/vendors'), (reply) => reply.vendors ?? []),
);

function statusLook(status = 'active'): BadgeLook {
  return status === 'active'
    ? { label: lang('active', 'hai'), tone: 'success' }
    : { label: lang(status, 'si hai'), tone: 'warning' };
}

function exportInvVendorsCSV(all: readonly Vendor[]) {
  const header = ['Name', ...DETAIL_FIELDS.map(([, english]) => english), 'Status'];
  const rows = all.map((vendor) => [vendor.displayName, ...DETAIL_FIELDS.map(([name]) => vendor[name]), vendor.status]);
  return saveCsv('vendors-export.csv', [header, ...rows], 'quoted');
}

async function editVendor(vendor?: Vendor): Promise<void> {
  if (await openVendorEditor(vendor)) vendors.invalidate();
}

function deleteInvVendor(vendor: Vendor) {
  return runRequest({
    confirm: lang(
      `Delete vendor "${vendor.displayName}"? This cannot be undone.`,
      `Futa muuzaji "${vendor.displayName}"? Hatua hii haiwezi kutenduliwa.`,
    ),
    request: () => tenantApi.delete(vendorPath(vendor)),
    reload: vendors,
  });
}

export function View() {
  const status = useSignal('');
  const all = vendors.data;
  const actions = (
    <>
      <Button icon={Download} disabled={!all} onClick={() => all && exportInvVendorsCSV(all)}>
        {lang('Export CSV', 'Hamisha CSV')}
      </Button>
      <Button variant="primary" icon={Plus} onClick={() => void editVendor()}>
        {lang('Add Vendor', 'Ongeza Muuzaji')}
      </Button>
    </>
  );
  const statusFilter = (
    <FilterSelect
      id="invVendorStatus"
      label={lang('Status', 'Hali')}
      value={status.value}
      onChange={(value) => (status.value = value)}
      options={[
        { value: '', label: lang('All Status', 'Hali Zote') },
        { value: 'active', label: lang('Active', 'Hai') },
        { value: 'inactive', label: lang('Inactive', 'Si hai') },
      ]}
    />
  );

  return (
    <Screen title={lang('Vendors', 'Wauzaji') + (all ? ` (${all.length})` : '')} controls={actions}>
      <RecordList<Vendor>
        source={vendors}
        rowKey={(vendor) => vendor.vendorId}
        searchText={(vendor) => [vendor.displayName, vendor.companyName, vendor.email, vendor.phone]}
        controls={statusFilter}
        filter={(vendor) => !status.value || (vendor.status ?? 'active') === status.value}
        filterKey={status.value}
        failed={lang('Failed to load vendors.', 'Imeshindwa kupakia wauzaji.')}
        empty={lang(
          'No vendors yet. Click "+ Add Vendor" to create one.',
          'Bado hakuna wauzaji. Bofya "+ Ongeza Muuzaji" kuongeza.',
        )}
        columns={[
          textColumn(lang('Name', 'Jina'), (vendor) => vendor.displayName, { strong: true }),
          textColumn(lang('Contact', 'Mhusika'), (vendor) => vendor.contactPerson),
          textColumn(lang('Email', 'Barua pepe'), (vendor) => vendor.email, { phone: 'wide' }),
          textColumn(lang('Phone', 'Simu'), (vendor) => vendor.phone, { nowrap: true }),
          badgeColumn(lang('Status', 'Hali'), (vendor) => statusLook(vendor.status)),
        ]}
        onRowClick={viewInvVendor}
        rowActions={(vendor) => [
          { label: lang('Edit', 'Hariri'), run: () => editVendor(vendor) },
          { label: lang('Delete', 'Futa'), danger: true, run: () => deleteInvVendor(vendor) },
        ]}
      />
    </Screen>
  );
}
