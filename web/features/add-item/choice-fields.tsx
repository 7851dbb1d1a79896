/*
 * Holds the form fields of a new item that offer known choices and also accept new ones: category,
 * unit, vendor and warehouse. A category is plain text, remembered on the device after the item is
 * saved. The other three can be created from the typed text: a request is made, and its result
 * becomes an option for the field, or an error toast when it failed. Vendors and warehouses also
 * invalidate their loaded lists after a successful creation.
 */
import type { Vendor } from '#contract/accounting/party.ts';
import { isAdministrator } from '#contract/auth/role-access.ts';
import type { Warehouse } from '#contract/company/location.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyData, companyInQuery } from '#core/session/company-data.ts';
import { branches, warehouses } from '#core/session/locations.ts';
import { actingUserId, actor } from '#core/session/session-store.ts';
import { tenantJson } from '#core/storage/tenant-storage.ts';
import { addCustomUnit, getUnits } from '#features/accounting-lookups/units.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { suppliers } from '#features/suppliers/supplier-book.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Fields } from '#ui/form/field.ts';
import { type Option, toOptions } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import type { ItemValues } from './item-values.ts';

interface Props {
  fields: Fields<ItemValues>;
}

const MOST_ROWS = 15;
const rememberedCategories = tenantJson<string[]>('vexla-item-categories:');

/**
 * Turns the result of a creation into the option to select. On failure the user sees the reason
 * here and the field gets undefined, so callers need no error handling of their own.
 */
function createdOption<Saved>(result: Result<Saved>, optionOf: (saved: Saved) => Option): Option | undefined {
  if (result.ok) return optionOf(result.data);
  toast(failureText(result), 'error');
  return undefined;
}

export function rememberCategory(name: string): void {
  // An empty name is not stored, and a repeated one is kept once. Names are compared exactly, so
  // "Paint" and "paint" remain two entries.
  if (name) rememberedCategories.write([...new Set([...(rememberedCategories.read() ?? []), name])]);
}

export function CategoryField({ fields }: Props) {
  const inUse = (catalogue.data ?? []).map(({ category }) => category ?? '');
  // Joins the categories of catalogue items with the remembered ones. Items without a category
  // come in as empty strings and are filtered out here. The default sort puts capitals first:
  // "Zinc" comes before "apple".
  const known = [...new Set([...inUse, ...(rememberedCategories.read() ?? [])])].filter(Boolean).toSorted();
  const placeholder =
    known.length > 0
      ? lang('Type a category name', 'Andika jina la kundi')
      : lang('Type to create your first category', 'Andika kuunda kundi lako la kwanza');
  return (
    <SuggestField
      id="vxai-category"
      field={fields.category}
      label={WORDS.category()}
      options={toOptions(known)}
      placeholder={placeholder}
    />
  );
}

export function UnitField({ fields }: Props) {
  async function create(typed: string) {
    // Lower case makes typed text match the built-in codes. "KG" becomes "kg", which adds no
    // custom unit but still comes back as the option to select.
    const code = typed.toLowerCase();
    return createdOption(await addCustomUnit(code), () => ({ value: code, label: code }));
  }
  return (
    <SearchSelectField
      id="vxai-unit"
      field={fields.unitOfMeasure}
      label={lang('Unit', 'Kipimo')}
      options={getUnits()}
      create={create}
    />
  );
}

function vendorOption({ vendorId, displayName, companyName }: Vendor): Option {
  // The company name is a second line only when it says something more than the display name.
  return { value: vendorId, label: displayName, sub: companyName === displayName ? undefined : companyName };
}

const loadVendors = async () => mapResult(await suppliers.load(), (vendors) => vendors.map(vendorOption));

async function createVendor(displayName: string) {
  const body = { displayName, createdByUserId: actingUserId() };
  const result = await saveOnce(() => companyData.call('POST /accounting/vendors', { body }));
  // A failed save leaves the loaded list valid, since nothing was added to it.
  if (result.ok) suppliers.invalidate();
  return createdOption(result, (reply) => {
    // The reply may hold the vendor under `vendor` or be the vendor itself. If it names no display
    // name, the typed one is used.
    const { vendorId = '', displayName: stored = displayName } = reply.vendor ?? reply;
    return { value: vendorId, label: stored };
  });
}

export function VendorField({ fields }: Props) {
  async function addVendor() {
    const { openCreate } = await import('#features/suppliers/quick-supplier-dialog.tsx');
    const vendor = await openCreate();
    if (!vendor) return;
    // Id and name are set together, or the field would show one vendor while the item is saved
    // with another. Closing the dialog without a vendor leaves both untouched.
    fields.vendorId.value = vendor.vendorId;
    fields.vendorName.value = vendor.displayName;
  }

  return (
    <PickerField
      id="vxai-vendor"
      field={fields.vendorId}
      nameField={fields.vendorName}
      label={lang('Vendor', 'Msambazaji')}
      load={loadVendors}
      ofPeople
      limit={MOST_ROWS}
      allowFreeText
      create={createVendor}
      labelAction={
        <Button variant="link" onClick={addVendor}>
          {lang('+ Add New Vendor', '+ Ongeza Msambazaji')}
        </Button>
      }
    />
  );
}

const warehouseOption = ({ warehouseId, name }: Warehouse): Option => ({ value: warehouseId, label: name });

async function createWarehouse(name: string) {
  const known = await branches.load();
  // The new warehouse goes to the active branch, or else to the headquarters. If the branches fail
  // to load and none is active, the request is still sent, without a branch.
  const branchId = getActiveBranchId() || (known.ok ? known.data.find(({ isHq }) => isHq)?.branchId : undefined);
  const body = { name, kind: 'warehouse', branchId } as const;
  const result = await saveOnce(() => companyInQuery.call('POST /tenants/warehouses', { body }));
  if (result.ok) warehouses.invalidate();
  return createdOption(result, ({ warehouse }) => warehouseOption(warehouse));
}

export function WarehouseField({ fields }: Props) {
  // Only administrators get the create function and the placeholder that invites them to type a
  // new name. Others can just choose among the active warehouses.
  const mayCreate = isAdministrator(actor.value);
  return (
    <SearchSelectField
      id="vxai-warehouse"
      field={fields.warehouseId}
      label={lang('Warehouse', 'Ghala')}
      placeholder={mayCreate ? lang('Type warehouse name to create', 'Andika jina la ghala kuliunda') : undefined}
      options={(warehouses.data ?? []).filter(({ status }) => status === 'active').map(warehouseOption)}
      madeFrom={warehouses}
      limit={MOST_ROWS}
      clearable
      create={mayCreate ? createWarehouse : undefined}
      createLabel={(name) => lang(`+ Create warehouse "${name}"`, `+ Unda ghala "${name}"`)}
    />
  );
}
