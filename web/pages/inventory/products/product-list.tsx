/*
 * Shows the product list with its search, filters, barcode box, row actions and bulk actions. Rows
 * come from the shared catalogue, while sold quantities are a separate request that depends on the
 * chosen place and sales period. The barcode and the period are signals of the view, so changing
 * either draws it again; a scan narrows the rows through `found`, beside the list's own filters.
 * Most dialogs are imported when an action first needs them, which keeps their code out of the
 * page's first load.
 */
import { useSignal } from '@preact/signals';
import { Download, FolderPlus, PackageMinus, Pencil, SlidersHorizontal, Trash2, Upload } from 'lucide-preact';
import { addDays, today } from '#contract/calendar-day.ts';
import { holdsStock } from '#contract/inventory/item-kind.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { runPageAction, sectionQuery } from '#core/page-navigation.ts';
import { sanitizeItemCategory } from '#features/add-item/item-categories.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import type { ActionGroup } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { statusFilter, type ListFilter } from '#ui/table/list-filters.ts';
import { RecordList } from '#ui/table/record-list.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { BranchFilter, hasPlaceChoice, isPlaceChosen } from '../catalog/branch-filter.tsx';
import {
  catalog,
  catalogSettings,
  categoryNames,
  inPlace,
  inventoryData,
  shownPlace,
} from '../catalog/inventory-data.ts';
import { STATUS_FILTERS, statusLook } from '../catalog/status-look.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { deleteItem } from './delete-item.ts';
import { productColumns } from './product-columns.tsx';
import { filterByBarcode, hasStatus } from './product-filters.ts';

/**
 * The view starts with 30, so that number must stay among these choices.
 */
const SALES_PERIOD_DAYS = [30, 90, 365];

/**
 * Fetched on first use; later calls get the same module, so calling this for each action costs
 * little.
 */
const bulkActions = () => import('./bulk-actions.tsx');

/**
 * Conditions that fail leave `false` in the list instead of an action. Adjusting depends on the
 * kind of item and disposing on the quantity: a stocked item with 0 on hand can be adjusted, but
 * there is nothing to dispose of.
 */
function rowActions(item: StockItem) {
  return [
    {
      label: WORDS.edit(),
      icon: Pencil,
      // `forDialog` can give undefined instead of the module, and then nothing opens. The other
      // dialogs here are guarded in the same way.
      run: async () => (await forDialog(import('../item-editor/item-editor.tsx')))?.editItem(item),
    },
    holdsStock(item) && {
      label: lang('Adjust Stock', 'Rekebisha Stoki'),
      icon: SlidersHorizontal,
      run: async () => (await forDialog(import('../stock/adjust-stock-dialog.tsx')))?.openAdjustStockModal(item),
    },
    item._qtyOnHand > 0 && {
      label: lang('Dispose or return', 'Tupa au rudisha'),
      icon: PackageMinus,
      run: async () => (await forDialog(import('../stock/dispose-dialog.tsx')))?.invOpenDisposeModal(item),
    },
    { label: WORDS.delete(), icon: Trash2, danger: true, run: () => deleteItem(item) },
  ];
}

/**
 * Speaks up only when the scan leads to exactly one product; no match and several matches are both
 * silent. An empty code must be stopped here, because every barcode contains the empty string and
 * so would match.
 */
function announceScan(code: string): void {
  const [only, ...others] = code ? filterByBarcode(catalog.data?.products ?? [], code) : [];
  if (only && others.length === 0) toast(lang(`Found: ${only.name}`, `Imepatikana: ${only.name}`));
}

function searchPlaceholder(): string {
  return catalogSettings.value.codeMode === 'part_number'
    ? lang('Search products by name, part number or category…', 'Tafuta bidhaa kwa jina, namba ya sehemu au kundi…')
    : lang('Search products by name, SKU or category…', 'Tafuta bidhaa kwa jina, namba au kundi…');
}

/**
 * The first status comes from the `status` in the section's query, and only if it is one of
 * `STATUS_FILTERS`; any other text leaves the filter unset. `peek` reads it without subscribing
 * the view to later changes. Matching goes through `hasStatus` because one item can fit several
 * choices: 3 left of an item that is low and near expiry fits Low Stock, In Stock and Expiring
 * Soon.
 */
function filters(): ListFilter<StockItem>[] {
  return [
    {
      label: WORDS.category(),
      all: lang('All Categories', 'Makundi Yote'),
      options: categoryNames.value.map((name) => ({ value: name, label: name })),
      // Compares the sanitised category, so the names offered as options must be in that same
      // form.
      value: (item) => sanitizeItemCategory(item.category),
    },
    {
      ...statusFilter(STATUS_FILTERS.map((value) => ({ value, label: statusLook(value).label }))),
      id: 'invStatusFilter',
      initial: STATUS_FILTERS.find((status) => status === sectionQuery.peek().get('status')),
      matches: hasStatus,
    },
  ];
}

/**
 * Export is offered only once the catalogue has loaded. It takes the whole of `all`, whatever the
 * list's search and filters show.
 */
function moreActions(): ActionGroup {
  const items = catalog.data?.all;
  return {
    label: lang('More', 'Zaidi'),
    actions: [
      { label: WORDS.import(), icon: Upload, run: () => runPageAction('openImportItemsModal') },
      items && {
        label: lang('Export CSV', 'Hamisha CSV'),
        icon: Download,
        run: async () => (await import('./stock-register.ts')).exportItemsCSV(items),
      },
      {
        label: lang('New Category', 'Kundi Jipya'),
        icon: FolderPlus,
        run: async () => (await bulkActions()).openNewCategoryPrompt(),
      },
    ],
  };
}

export const load = () => catalog.load();

/**
 * Reading the place and the period while drawing ties the sales request to them. The first day is
 * counted so that today is included: for 30 days on 30 June, 1 - 30 = -29 gives 1 June.
 */
export function View() {
  const barcode = useSignal('');
  const salesDays = useSignal(30);
  const { query, headers } = inPlace(shownPlace.value);
  const sales = inventoryData.useResource('GET /inventory/sold-quantities', {
    query: { ...query, warehouseId: shownPlace.value.warehouseId, from: addDays(today(), 1 - salesDays.value) },
    headers,
  });

  // While the catalogue is still loading the length is undefined, which is not 0, so the controls
  // show at once and go only when the list is known to be empty.
  const hasProducts = catalog.data?.products.length !== 0;
  const scanBox = (
    <SearchBox
      placeholder={lang('Scan a barcode…', 'Changanua msimbopau…')}
      value={barcode.value}
      onInput={(text) => (barcode.value = text)}
      onSearch={announceScan}
    />
  );
  // Left out on phones, where the period stays at whatever was last chosen, 30 days at first.
  const salesPeriod = !isPhoneLayout.value && (
    <FilterSelect
      label={lang('Sales period', 'Kipindi cha mauzo')}
      value={salesDays.value}
      onChange={(days) => (salesDays.value = days)}
      options={SALES_PERIOD_DAYS.map((days) => ({
        value: days,
        label: lang(`Sold in ${counted(days, 'day')}`, `Mauzo ya siku ${days}`),
      }))}
    />
  );

  // `found` is undefined when nothing is scanned and an empty array when a scan matches nothing,
  // and the two must stay distinct. A barcode of spaces alone counts as no scan.
  return (
    <Screen
      title={lang('Products', 'Bidhaa')}
      mainAction={{ label: lang('Add Item', 'Ongeza Bidhaa'), run: () => runPageAction('add-product') }}
      moreActions={[moreActions()]}
    >
      <RecordList
        id="realItemsList"
        source={partOf(catalog, ({ products }) => products)}
        rowKey={(item) => item.itemId}
        columns={productColumns(sales.data?.sold)}
        search={searchPlaceholder()}
        searchId="invSearchFilter"
        searchText={(item) => item._searchText}
        filters={filters()}
        controls={
          (hasProducts || hasPlaceChoice()) && (
            <>
              <BranchFilter />
              {hasProducts && (
                <>
                  {scanBox}
                  {salesPeriod}
                </>
              )}
            </>
          )
        }
        isNarrowed={isPlaceChosen() || Boolean(barcode.value.trim())}
        found={barcode.value.trim() ? filterByBarcode(catalog.data?.products ?? [], barcode.value) : undefined}
        filterKey={barcode.value}
        empty={lang(
          'No items yet. Add one, or import a spreadsheet.',
          'Bado hakuna bidhaa. Ongeza moja, au ingiza faili la Excel.',
        )}
        noMatch={lang('No items match your filter.', 'Hakuna bidhaa zinazolingana na kichujio chako.')}
        onRowClick={async (item) => (await forDialog(import('./item-detail.tsx')))?.openItemDetail(item)}
        rowActions={rowActions}
        selectAllLabel={lang('Select all filtered items', 'Chagua bidhaa zote zilizochujwa')}
        bulkLabel={({ length }) => lang(`${counted(length, 'item')} selected`, `Bidhaa ${length} zimechaguliwa`)}
        keepsTicks
        bulkActions={(items, untick) => [
          {
            label: lang('Change Category', 'Badilisha Kundi'),
            // Ticks are cleared only after a truthy result, so a selection survives a change that
            // didn't go through.
            run: async () => (await (await bulkActions()).invBulkChangeCategory(items)) && untick(),
          },
          {
            label: WORDS.delete(),
            danger: true,
            run: async () => (await (await bulkActions()).invBulkDeleteSelected(items)) && untick(),
          },
        ]}
      />
    </Screen>
  );
}
