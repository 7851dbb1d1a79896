/*
 * Starts the inventory page by handing the shell one description of it: the sections, the actions,
 * the ways to open a record, the search and the phone's home screen. Views and dialogs are named
 * through dynamic imports inside functions, so their code is loaded when it is first needed and
 * not at start. Labels are mostly functions too, which lets the text be worked out when it is
 * shown. The wording for unsaved changes is set before the page starts.
 */
import {
  ArrowLeftRight,
  ChartColumn,
  ClipboardCheck,
  Gift,
  Handshake,
  LayoutDashboard,
  Package,
  PackagePlus,
  Scale,
  Settings,
  SlidersHorizontal,
  Tag,
  Upload,
  Warehouse,
} from 'lucide-preact';
import { currentRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { discardWording } from '#ui/overlay/unsaved-guard.ts';
import { INV_REPORTS, reportSectionId } from './reports/report-list.ts';

// Assigned as a function, so that lang picks the language when the question is asked and not when
// this module loads.
discardWording.value = () => ({
  title: lang('Unsaved Changes', 'Mabadiliko Hayajahifadhiwa'),
  message: lang(
    'You have unsaved changes. What would you like to do?',
    'Una mabadiliko ambayo hayajahifadhiwa. Ungependa kufanya nini?',
  ),
  cancelText: lang('Keep Editing', 'Endelea Kuhariri'),
});

startModulePage({
  module: 'inventory',
  sections: [
    {
      id: 'dashboard',
      group: WORDS.overview,
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'products',
      // Only the first section of a run names its group. Wholesale and Packages follow without
      // one, as do the later sections of Stock and Network, so the order of this list matters when
      // a section is moved or added.
      group: () => lang('Catalog', 'Katalogi'),
      label: () => lang('Products', 'Bidhaa'),
      icon: Package,
      aliases: ['items'],
      createAction: 'add-product',
      view: () => import('./products/product-list.tsx'),
      isMainList: true,
      firstReads: ['/inventory/items?tenantId=:tenant', '/inventory/stock-balances?tenantId=:tenant&branchId=:branch'],
    },
    {
      id: 'wholesale',
      label: () => lang('Wholesale', 'Jumla'),
      icon: Tag,
      view: () => import('./wholesale/wholesale.tsx'),
      firstReads: [
        '/inventory/catalog-settings?tenantId=:tenant',
        '/inventory/wholesale?tenantId=:tenant',
        '/inventory/items?tenantId=:tenant',
        '/inventory/stock-balances?tenantId=:tenant',
      ],
    },
    {
      id: 'packages',
      label: () => lang('Packages', 'Vifurushi'),
      icon: Gift,
      view: () => import('./packages/package-list.tsx'),
    },
    {
      id: 'movements',
      group: () => lang('Stock', 'Stoki'),
      label: () => lang('Stock Movements', 'Mabadiliko ya Stoki'),
      icon: ArrowLeftRight,
      createAction: 'openAdjustStockModal',
      // The createAction above must match a key of the actions object below, here
      // openAdjustStockModal; renaming one means renaming the other.
      view: () => import('./stock/movement-list.tsx'),
    },
    {
      id: 'stocktake',
      label: () => lang('Stock Takes', 'Hesabu za Stoki'),
      icon: ClipboardCheck,
      view: () => import('./stock-take/stock-take-list.tsx'),
    },
    {
      id: 'valuation',
      label: () => lang('Valuation', 'Uthamini'),
      icon: Scale,
      view: () => import('./valuation/valuation.tsx'),
    },
    {
      id: 'warehouses',
      group: () => lang('Network', 'Mtandao'),
      label: () => lang('Warehouses', 'Maghala'),
      icon: Warehouse,
      view: () => import('./locations/location-list.tsx'),
    },
    {
      id: 'vendors',
      label: () => lang('Vendors', 'Wasambazaji'),
      icon: Handshake,
      view: () => import('./vendors/vendor-list.tsx'),
    },
    {
      id: 'reports',
      group: () => lang('Analytics', 'Uchambuzi'),
      label: () => lang('Stock Reports', 'Ripoti za Stoki'),
      icon: ChartColumn,
      view: () => import('./reports/stock-reports.tsx'),
      children: INV_REPORTS.map(({ key, name, icon }) => ({
        id: reportSectionId(key),
        // One pattern serves both languages, as the English names end in ' Report' and the Swahili
        // ones begin with 'Ripoti ya '. 'Movement Report' becomes 'Movement', and a name with
        // neither part stays as it is.
        label: () => name().replace(/ Report$|^Ripoti ya /, ''),
        icon,
      })),
    },
    {
      id: 'settings',
      group: () => lang('Setup', 'Usanidi'),
      label: WORDS.settings,
      icon: Settings,
      view: () => import('./settings/catalog-settings-form.tsx'),
    },
  ],
  actions: {
    'add-product': {
      label: () => lang('Add Item', 'Ongeza Bidhaa'),
      icon: PackagePlus,
      linkable: true,
      // The editor's module is imported first and opened afterwards; with no argument passed, it
      // starts without an item.
      run: async () => (await import('./item-editor/item-editor.tsx')).openItemEditor(),
    },
    openAdjustStockModal: {
      label: () => lang('Adjust Stock', 'Rekebisha Stoki'),
      icon: SlidersHorizontal,
      linkable: true,
      run: async () => (await import('./stock/adjust-stock-dialog.tsx')).openLinkedAdjustment(),
    },
    openStockTake: {
      label: () => lang('New Stock Take', 'Hesabu Mpya ya Stoki'),
      icon: ClipboardCheck,
      linkable: true,
      run: async () => (await import('./stock-take/count-sheet.tsx')).openCountSheet(),
    },
    openImportItemsModal: {
      label: () => lang('Import Items', 'Ingiza Bidhaa'),
      icon: Upload,
      linkable: true,
      run: async () => (await import('./import/import-dialog.tsx')).openImportItemsModal(),
    },
  },
  recordOpeners: {
    // A report opens in its own section. When showSection answers false for that key, such as one
    // that is no longer listed, the general reports section opens instead.
    report: (key) => showSection(reportSectionId(key)) || showSection('reports'),
    // forDialog can answer with nothing, and the optional call then opens no dialog instead of
    // throwing.
    return: async (id) => (await forDialog(import('./stock/dispose-dialog.tsx')))?.openReturn(id),
    item: async (id) => (await forDialog(import('./products/product-search.ts')))?.openProduct(id),
  },
  // The search module is imported on the first query; later queries get the module that is already
  // loaded.
  searchRecords: async (query) => (await import('./products/product-search.ts')).searchProducts(query),
  phoneHome: {
    load: () => import('./dashboard/home-figures.ts'),
    rail: ['add-product', { action: 'openAdjustStockModal', noPlus: true }, 'openStockTake'],
  },
  published: () => import('./published.ts'),
  // Rates are loaded once the page is ready, so starting the page does not wait for them.
  onReady: () => currentRates.load(),
});
