import { useSignal } from '@preact/signals';
import { Download, FolderPlus, PackageMinus, Pencil, Plus, SlidersHorizontal, Trash2, Upload } from 'lucide-preact';
import { addDays, today } from '#contract/calendar-day.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { runPageAction, sectionQuery } from '#core/page-navigation.ts';
import { useResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { Button } from '#ui/button.tsx';
import { FilterSelect } from '#ui/filter-select.tsx';
import type { Field } from '#ui/form/field.ts';
import { partOf } from '#ui/loaded.tsx';
import { Menu } from '#ui/menu.tsx';
import { Screen } from '#ui/screen.tsx';
import { SearchBox } from '#ui/search-box.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { toast } from '#ui/toast.tsx';
import { BranchFilter } from '../catalog/branch-filter.tsx';
import { branchFilter, branchQuery, catalog, catalogSettings, categoryNames } from '../catalog/inventory-data.ts';
import { STATUS_FILTERS, statusLook } from '../catalog/status-look.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { openItemEditor } from '../item-editor/item-editor.tsx';
import { openAdjustStockModal } from '../stock/adjust-stock-dialog.tsx';
import { invOpenDisposeModal } from '../stock/dispose-dialog.tsx';
import { invBulkChangeCategory, invBulkDeleteSelected, openNewCategoryPrompt } from './bulk-actions.tsx';
import { deleteItem } from './delete-item.ts';
import { openItemDetail } from './item-detail.tsx';
import { productColumns } from './product-columns.tsx';
import { filterByBarcode, productFilter, type ProductFilters } from './product-filters.ts';
import { exportItemsCSV } from './stock-register.ts';

const SALES_PERIOD_DAYS = [30, 90, 365];

function rowActions(item: StockItem) {
  return [
    { label: lang('Edit', 'Hariri'), icon: Pencil, run: () => openItemEditor(item) },
    holdsStock(item) && {
      label: lang('Adjust Stock', 'Rekebisha Stoki'),
      icon: SlidersHorizontal,
      run: () => openAdjustStockModal(item),
    },
    item._qtyOnHand > 0 && {
      label: lang('Dispose or return', 'Tupa au rudisha'),
      icon: PackageMinus,
      run: () => invOpenDisposeModal(item),
    },
    { label: lang('Delete', 'Futa'), icon: Trash2, danger: true, run: () => deleteItem(item) },
  ];
}

function announceScan(code: string): void {
  const [only, ...others] = code ? filterByBarcode(catalog.data?.products ?? [], code) : [];
  if (only && others.length === 0) toast(lang(`Found: ${only.name}`, `Imepatikana: ${only.name}`));
}

function Filters({ filters }: { filters: Field<ProductFilters> }) {
  const { search, barcode, category, status } = filters.value;
  const change = (changes: Partial<ProductFilters>) => (filters.value = { ...filters.value, ...changes });
  const placeholder =
    catalogSettings.value.codeMode === 'part_number'
      ? lang('Search products by name, part number or category…', 'Tafuta bidhaa kwa jina, nambari ya sehemu au kundi…')
      : lang('Search products by name, SKU or category…', 'Tafuta bidhaa kwa jina, nambari au kundi…');

  return (
    <>
      <SearchBox
        id="invSearchFilter"
        placeholder={placeholder}
        value={search}
        onInput={(text) => change({ search: text })}
      />
      <SearchBox
        placeholder={lang('Scan a barcode…', 'Changanua msimbopau…')}
        value={barcode}
        onInput={(text) => change({ barcode: text })}
        onSearch={announceScan}
      />
      <FilterSelect
        label={lang('Category', 'Kundi')}
        value={category}
        onChange={(value) => change({ category: value })}
        options={[
          { value: '', label: lang('All Categories', 'Makundi Yote') },
          ...categoryNames.value.map((name) => ({ value: name, label: name })),
        ]}
      />
      <FilterSelect
        id="invStatusFilter"
        label={lang('Status', 'Hali')}
        value={status}
        onChange={(value) => change({ status: value })}
        options={[
          { value: '', label: lang('All Status', 'Hali Zote') },
          ...STATUS_FILTERS.map((value) => ({ value, label: statusLook(value).label })),
        ]}
      />
    </>
  );
}

function Actions() {
  const items = catalog.data?.all;
  return (
    <>
      <BranchFilter />
      <Menu
        label={lang('More', 'Zaidi')}
        actions={[
          { label: lang('Import', 'Ingiza'), icon: Upload, run: () => runPageAction('openImportItemsModal') },
          items && { label: lang('Export CSV', 'Hamisha CSV'), icon: Download, run: () => exportItemsCSV(items) },
          { label: lang('New Category', 'Kundi Jipya'), icon: FolderPlus, run: openNewCategoryPrompt },
        ]}
      />
      <Button variant="primary" icon={Plus} onClick={() => void openItemEditor()}>
        {lang('Add Product', 'Ongeza Bidhaa')}
      </Button>
    </>
  );
}

export function View() {
  const linkedStatus = STATUS_FILTERS.find((status) => status === sectionQuery.peek().get('status')) ?? '';
  const filters = useSignal<ProductFilters>({ search: '', barcode: '', category: '', status: linkedStatus });
  const salesDays = useSignal(30);
  const sales = useResource(
    () =>
      tenantApi.get<{ sold: Record<string, number> }>('/inventory/sold-quantities', {
        query: { ...branchQuery(), from: addDays(today(), 1 - salesDays.value) },
      }),
    [salesDays.value, branchFilter.value],
  );

  const salesPeriod = !isPhoneLayout.value && (
    <FilterSelect
      label={lang('Sales period', 'Kipindi cha mauzo')}
      value={salesDays.value}
      onChange={(days) => (salesDays.value = days)}
      options={SALES_PERIOD_DAYS.map((days) => ({
        value: days,
        label: lang(`Sold in ${days} days`, `Mauzo ya siku ${days}`),
      }))}
    />
  );

  return (
    <Screen title={lang('Products', 'Bidhaa')} controls={<Actions />}>
      <RecordList
        id="realItemsList"
        source={partOf(catalog, ({ products }) => products)}
        rowKey={(item) => item.itemId}
        columns={productColumns(sales.data?.sold)}
        search={false}
        controls={
          <>
            <Filters filters={filters} />
            {salesPeriod}
          </>
        }
        filter={productFilter(catalog.data?.products ?? [], filters.value)}
        filterKey={JSON.stringify(filters.value)}
        empty={lang(
          'No products yet. Add one, or import a spreadsheet.',
          'Bado hakuna bidhaa. Ongeza moja, au ingiza lahajedwali.',
        )}
        noMatch={lang('No items match your filter.', 'Hakuna bidhaa zinazolingana na kichujio chako.')}
        onRowClick={openItemDetail}
        rowActions={rowActions}
        selectAllLabel={lang('Select all filtered items', 'Chagua bidhaa zote zilizochujwa')}
        bulkLabel={({ length }) => lang(`${counted(length, 'item')} selected`, `Bidhaa ${length} zimechaguliwa`)}
        bulkActions={(items, untick) => [
          {
            label: lang('Change Category', 'Badilisha Kundi'),
            run: async () => (await invBulkChangeCategory(items)) && untick(),
          },
          {
            label: lang('Delete', 'Futa'),
            danger: true,
            run: async () => (await invBulkDeleteSelected(items)) && untick(),
          },
        ]}
      />
    </Screen>
  );
}
